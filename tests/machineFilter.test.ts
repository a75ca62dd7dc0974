import { describe, expect, it } from 'vitest'
import { defineComponent, h } from 'vue'
import { openApp } from '@kit'
import { pageLoaders } from '@/app/pages'
import { cancelRequest } from '@/session/store'
import { aClerk, aGroup, aMachine, aPlace } from '../stand-in/records/machines'
import DrawerDetailTwo from '@/shared/machineFilter/DrawerDetailTwo.vue'
import { useMachineFilter } from '@/shared/machineFilter/useMachineFilter'

const address = 'managementItem_2/replenish/machine'
let filter: ReturnType<typeof useMachineFilter>

/** Stands for any page that lists machines. */
const Page = defineComponent({
  setup() {
    filter = useMachineFilter({ selectLimit: 2 })
    return () => [
      h('button', { type: 'button', onClick: filter.handleIsShowDrawer }, 'open filter'),
      ...filter.equip_list.value.map(machine =>
        h('p', { key: machine.machine_id }, `${machine.machine_title} @ ${machine.place_title}`),
      ),
      h(DrawerDetailTwo, filter.drawer.value),
    ]
  },
})
pageLoaders[address] = async () => ({ default: Page })

const fleet = {
  machines: [
    aMachine({ machine_id: 12, machine_title: 'Hall', machine_code: 'A12', machine_place_id: 5, machine_group_id: 1 }),
    aMachine({ machine_id: 15, machine_title: 'Gate', machine_code: 'A15', machine_place_id: 6, machine_off_state: 1 }),
    aMachine({
      machine_id: 125,
      machine_title: 'Lobby',
      machine_code: 'B125',
      machine_has_type: 8,
      machine_has_dev: 2144,
    }),
  ],
  places: [aPlace({ place_id: 5, place_title: 'North' }), aPlace({ place_id: 6, place_title: 'South' })],
  groups: [aGroup({ group_id: 1, group_title: 'First' })],
  clerks: [aClerk({ staff_id: 31, staff_name: 'Li', machine_id: '12,15' })],
}
const titles = () => filter.equip_list.value.map(machine => machine.machine_title)

it('looks', async () => {
  const { page } = await import('vitest/browser')
  const app = await openApp(address, fleet)
  await app.see('Hall @ North')
  await app.tap('open filter')
  await app.see('own.filter')
  await page.screenshot({ path: '/tmp/mf-1.png' })
  await app.tap('components.select.deviceType')
  await page.screenshot({ path: '/tmp/mf-2.png' })
  await app.tap('machine.coffeeMachine')
  await page.screenshot({ path: '/tmp/mf-3.png' })
  expect(titles()).toHaveLength(3)
  ;(void cancelRequest, describe)
})
