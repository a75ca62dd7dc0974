import { it } from 'vitest'
import { allMachineDev } from '@/deployment/devices'
import { fleetRecords } from '../../../../stand-in/records/machines'
import { testEveryControl } from '../../../../tests/everyControl'

const { milkTeaIII, milkTeaVII, milkTeaVIII, milkTeaIX } = allMachineDev
/** Models left out here, since another model has the same editor. */
const alike: readonly number[] = [milkTeaIII, milkTeaVII, milkTeaVIII, milkTeaIX]
/** One machine of each other model of milk tea (5) and coffee (8). The first drink of machine 266 has the id 266000. */
const mixing = fleetRecords().machines.filter(
  machine => [5, 8].includes(machine.machine_has_type) && !alike.includes(machine.machine_has_dev),
)

it.each(mixing)('shows all saved settings when a drink is opened again: $machine_title', async machine => {
  const { machine_id, machine_has_type, machine_has_dev } = machine
  const query = new URLSearchParams({
    machine_code: machine.machine_code,
    machine_id: String(machine_id),
    machine_type: String(machine_has_type),
    machine_dev: String(machine_has_dev),
    collocate_id: String(machine_id * 1000),
  }).toString()
  await testEveryControl(
    `/managementItem_5/channelDetail/${machine_has_type === 5 ? 'mikeTeaDetail' : 'coffeeDetail'}?${query}`,
    { except: ['pages.goods.changeGoods', 'pages.machine.copyTemperatureConfig', 'pages.machine.copySweetnessConfig'] },
  )
})
