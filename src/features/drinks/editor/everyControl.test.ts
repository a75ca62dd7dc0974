import { it } from 'vitest'
import { allMachineDev } from '@/deployment/devices'
import { fleetRecords } from '../../../../stand-in/records/machines'
import { testEveryControl } from '../../../../tests/everyControl'

const { milkTeaIII, milkTeaVII, milkTeaVIII, milkTeaIX } = allMachineDev
/** Left out, since another model has the same editor. */
const alike: readonly number[] = [milkTeaIII, milkTeaVII, milkTeaVIII, milkTeaIX]
/** The stand-in's other machines of milk tea (5) and coffee (8). */
const mixing = fleetRecords().machines.filter(
  machine => [5, 8].includes(machine.machine_has_type) && !alike.includes(machine.machine_has_dev),
)

it.each(mixing)('saves and reloads every control of a drink: $machine_title', async machine => {
  const { machine_id, machine_has_type, machine_has_dev } = machine
  const query = new URLSearchParams({
    machine_code: machine.machine_code,
    machine_id: String(machine_id),
    machine_type: String(machine_has_type),
    machine_dev: String(machine_has_dev),
    collocate_id: String(machine_id * 1000), // the machine's first drink
  }).toString()
  await testEveryControl(
    `/managementItem_5/channelDetail/${machine_has_type === 5 ? 'mikeTeaDetail' : 'coffeeDetail'}?${query}`,
    { except: ['pages.goods.changeGoods', 'pages.machine.copyTemperatureConfig', 'pages.machine.copySweetnessConfig'] },
  )
})
