import type { ListedMachine } from '@/api/machines'
import { machineFamilies } from '@/domain/machineFamilies'
import { nav } from '@/navigation/pageStack'
import { machineQuery } from './machineQuery'

const { milkTeaType, coffeeType } = machineFamilies

type Opened = Parameters<typeof machineQuery>[0] & Pick<ListedMachine, 'stamp_price'>

/** Opens the lanes of a machine: to change them, see their stock, or fill them. */
export function openLanes(machine: Opened, to: 'change' | 'seeStock' | 'fill' = 'change') {
  const query = machineQuery(machine)
  if (to === 'fill') return nav.open('managementItem_2/replenish/machineCargoWay', query)
  const family = Number(machine.machine_has_type)
  if (family === milkTeaType) return nav.open('managementItem_5/machineChannel/mikeTeaChannel', query)
  if (family === coffeeType)
    return nav.open('managementItem_5/machineChannel/coffeeChannel', { ...query, latte: machine.stamp_price })
  if (to === 'seeStock') return nav.open('managementItem_5/machineChannel/machineChannelStock', query)
  return nav.open('managementItem_5/machineChannel/machineChannel', query)
}
