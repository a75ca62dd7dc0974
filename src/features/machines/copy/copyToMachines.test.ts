import { expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { aMachine } from '../../../../stand-in/records/machines'

const milkTea = { machine_has_type: 5, machine_has_dev: 475 }
const machines = [
  aMachine({ machine_id: 1, machine_code: 'A1', machine_title: 'Source', ...milkTea }),
  aMachine({ machine_id: 2, machine_code: 'A2', machine_title: 'Twin', ...milkTea }),
  aMachine({ machine_id: 3, machine_code: 'A3', machine_title: 'Other model', ...milkTea, machine_has_dev: 203 }),
  aMachine({ machine_id: 4, machine_code: 'A4', machine_title: 'Other family', ...milkTea, machine_has_type: 8 }),
  aMachine({ machine_id: 5, machine_code: 'A5', machine_title: 'Triplet', ...milkTea }),
]
const open = (copy_msg: object, setup: Setup = {}) =>
  openApp(
    `/managementItem_2/machineList/mikeTeaMachine?copy_msg=${encodeURIComponent(JSON.stringify(copy_msg))}` as PagePath,
    {
      machines,
      ...setup,
    },
  )
const source = { type: 5, machine_dev: '475' }

it("copies a machine's goods to others of the same model, never to itself", async () => {
  const app = await open({ ...source, machine_id: 1, goods_ids: [8, 9], channel_names: ['05', '06'], status: [1, 2] })
  await app.see('Twin')
  expect(['Source', 'Other model', 'Other family'].filter(app.shows)).toEqual([])
  await app.tap('common.confirm')
  await app.see('pages.machine.selectMachineTip')
  await app.tap('Twin')
  await app.tap('common.confirm')
  await app.see('是否粘贴至选中的1台设备')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.sent('/nomall/goods/collocation_copy')).toMatchObject({
    machine_id: '1',
    type: '5',
    goods_id: '8,9',
    channel_name: '05,06',
    status: '1,2',
    tar_machine_id: '2',
    is_copy: '0',
  })
})

it('copies nothing if no lane has goods', async () => {
  const app = await open({ ...source, machine_id: 1, goods_ids: [], channel_names: [], status: [] })
  await app.tap('Twin')
  await app.tap('common.confirm')
  await app.see('pages.machine.channelUnBindGoods')
})

it('copies a plan to several machines, and keeps them selected if the server refuses', async () => {
  const app = await open(
    { ...source, machine_id: 0, col_id: 44 },
    { replies: { '/new_admin/yun/plan_copy': () => ({ state: 0 }) } },
  )
  await app.tap('Source')
  await app.tap('Twin')
  await app.tap('common.confirm')
  await app.tap('common.confirm') // answers the question
  await app.see('tips.operateError')
  expect(app.sent('/new_admin/yun/plan_copy')).toMatchObject({ co_id: '44', tar_machine_id: '1,2' })
  await app.see('全选-已选 2/全部 3')
})

it("shows an empty list if no machine is of the source's model", async () => {
  const app = await open({ ...source, machine_id: 0, machine_dev: 999, col_id: 44 })
  await app.see('tips.noData')
})
