import { updateMachineGoods } from '@/api/goods'
import { getGoodsMachine, getLatticeMachine, getMachine, type MachineRecord } from '@/api/machines'
import type { Answer } from '@/api/operation'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { onPageShow, useBack, usePageQuery } from '@/navigation/pageStack'
import { confirm_machine } from '@/shared/handOvers'
import { useMachineFilter } from '@/shared/machineFilter/useMachineFilter'
import { machineOwner } from '@/shared/machineFilter/useMachines'
import { useSave } from '@/shared/page/useSave'
import { toast } from '@/ui/notice'
import { assignments } from './assignments'

/**
 * Marks machines: to hand them back to the page that asked, to give them to a group, contact, place, clerk or community, or
 * to bring a goods record up to date on them. The address says which.
 */
export function useMachineSelect() {
  const query = usePageQuery()
  const back = useBack()
  const { save } = useSave()
  const limit = query.number('limit') ?? 0
  const goods_id = query.number('update_goods') ? query.number('goods_id') : undefined
  const clerksMachines = (query.text('staff_machine_ids') ?? '').split(',')
  const assignment = assignments(clerksMachines).find(({ field }) => query.number(field))
  const target = assignment ? query.number(assignment.field)! : 0
  const inCommunity = assignment?.field === 'community_id'
  const ofGoods = goods_id !== undefined && !inCommunity

  const shownFamilies = query.json<unknown[]>('fieldType')

  /** Whether the machines of this visit have come: without them nobody knows who belongs to the target. */
  let isRead = false
  async function load(): Promise<Answer<MachineRecord[]>> {
    const answer = await (inCommunity
      ? getLatticeMachine({ nid: target })
      : ofGoods
        ? getGoodsMachine({ goods_id })
        : getMachine(machineOwner()))
    isRead = answer.ok
    return answer
  }
  function prepare(machines: MachineRecord[]) {
    if (ofGoods) return machines
    const chosen = inCommunity
      ? []
      : (confirm_machine.read()?.map(machine => machine.machine_id) ?? query.json<unknown[]>('machine_ids') ?? [])
    const ids = new Set(chosen.map(String))
    return machines.map(machine => ({
      ...machine,
      checked: Boolean(assignment?.holds(machine, target)) || ids.has(String(machine.machine_id)),
    }))
  }
  onPageShow(() => void (isRead = false))
  const filter = useMachineFilter({ load, prepare, selectLimit: limit, codesOnly: inCommunity || ofGoods })

  async function confirm() {
    const machines = filter.equip_list_copy.value.filter(machine => machine.checked)
    const machine_id = machines.map(machine => machine.machine_id).join(',')

    if (assignment && goods_id === undefined) {
      if (!isRead) {
        void filter.reload()
        return toast(t('tips.loadFail'), { duration: 2000 })
      }
      await save({
        send: () => assignment.assign(target, machine_id || '-1', machines),
        done: t('pages.system.assignSuccess'),
        refused: t('pages.system.assignFail'),
        backAfter: 700,
      })
      return
    }
    if (!machines.length) return toast(t('pages.machine.selectMachineTip'), { duration: 2000 })
    if (goods_id === undefined) {
      confirm_machine.write(machines)
      return back()
    }
    await save({
      send: () =>
        updateMachineGoods({
          goods_id,
          machine_id,
          machine_type: machines.map(machine => machine.machine_has_type).join(','),
        }),
      done: t('tips.updateSuccess'),
      refused: { text: t('tips.updateError'), icon: 'error', duration: 1500 },
      backAfter: 700,
    })
  }

  return {
    filter,
    confirm,
    limit,
    /** What the rows name beside the machine. */
    names: assignment?.field,
    updates: goods_id !== undefined,
    isShown: (machine: MachineRecord) =>
      !shownFamilies?.length || shownFamilies.some(family => sameId(family, machine.machine_has_type)),
  }
}
