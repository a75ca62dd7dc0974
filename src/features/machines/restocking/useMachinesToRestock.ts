import type { MachineRecord } from '@/api/machines'
import { replenishMachine } from '@/api/restocking'
import { t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { cancelRequest } from '@/session/store'
import { confirm_material } from '@/shared/handOvers'
import { useMachineFilter } from '@/shared/machineFilter/useMachineFilter'
import { useRestock } from './useRestock'

/** Every machine of the account: a tap leads to its lanes, the marked ones are filled at once. */
export function useMachinesToRestock() {
  cancelRequest()
  const filter = useMachineFilter()
  onPageShow(() => confirm_material.remove())

  const open = ({ machine_code, machine_id, machine_has_type, machine_has_dev }: MachineRecord) =>
    nav.open('managementItem_2/replenish/machineCargoWay', {
      machine_code,
      machine_id,
      machine_type: machine_has_type,
      machine_dev: machine_has_dev,
    })

  const restock = useRestock()
  async function fill() {
    const machines = filter.equip_list_copy.value.filter(machine => machine.checked) // also those that the filter hides
    const isDone = await restock({
      button: 'pages.replenish.oneClickReplenishment',
      checks: [!machines.length && t('pages.machine.selectMachineTip')],
      send: () => replenishMachine({ machine_id: machines.map(machine => machine.machine_id).join(',') }),
    })
    if (isDone) void filter.reload()
  }
  return { filter, open, fill }
}
