import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { writeQuery } from '@/navigation/query'

const page = 'managementItem_1/downloadReport/downloadReport'
const exports = '/nomall/tongji/exports'
const open = (query: Parameters<typeof writeQuery>[0], setup = {}) => openApp(`/${page}?${writeQuery(query)}`, setup)
const on = (day: string) => vi.useFakeTimers({ toFake: ['Date'], now: new Date(`${day}T12:00`) })
const row = (ids: object, title = '分润') => ({ title, drawerPicker: ['全部', 'A', 'B'], ...ids })

it("exports a machine's temperatures of today, and shows the new day after midnight", async () => {
  on('2024-05-20')
  const app = await open({ reportType: 5, machine_code: '860921043' })
  await app.tap('common.exportExcel')
  await app.see('common.copy')
  expect(app.sent('/new_admin/machine/temp_export')).toMatchObject({
    begin_time: '2024-05-20 00:00',
    end_time: '2024-05-20 23:59',
    machine_code: '860921043',
  })
  await app.tap('common.cancel')
  on('2024-05-21')
  document.dispatchEvent(new Event('visibilitychange'))
  await app.see('2024-05-21 00:00')
})

describe("a month's report", () => {
  it.each([
    [1, '/nomall/tongji/networkExports', { network_id: '8' }],
    [2, '/nomall/tongji/networkProfitExports', { share_id: '8' }],
    [3, exports, { etype: '3', machine_place_id: '8' }],
    [4, exports, { etype: '1', machine_place_id: '8' }],
  ])('is exported for the selected community, place or share (kind %i)', async (reportType, path, fields) => {
    on('2024-05-20')
    const app = await open({ filter: { reportType, one: [row({ ids: ['', 7, 8] })] } })
    await app.see('2024年05月')
    await app.tap('components.select.month')
    await app.tap('2023')
    await app.tap('06')
    await app.tap('common.confirm')
    await app.tap('分润 全部')
    await app.tap('B')
    await app.tap('common.confirm')
    await app.tap('common.exportExcel')
    await app.see('common.copy')
    expect(app.sent(path)).toMatchObject({ date: '202306', ...fields })
  })

  it('of the revenue is exported for the selected machine, place, group, family and screen', async () => {
    const one = [row({ machine_ids: [5, 6] }), row({ place_ids: ['', 7, 8] }, '场地'), row({ group_ids: [9, 10] })]
    const app = await open({ filter: { reportType: '0', one } }, { as: 'office' })
    await app.tap('场地 全部')
    await app.tap('A')
    await app.tap('common.confirm')
    await app.tap('components.select.deviceType')
    await app.tap('machine.vendingMachine')
    await app.tap('machine.noScreen')
    await app.tap('common.confirm')
    await app.tap('common.exportExcel')
    await app.see('common.copy')
    expect(app.sent(exports)).toMatchObject({
      account_id: '12',
      etype: '0',
      machine_code: '5',
      machine_place_id: '7',
      machine_group_id: '9',
      machine_has_type: '1',
      is_screen: '2',
      machine_has_dev: '',
    })
  })

  it("shows its month in the user's language", async () => {
    on('2024-05-20')
    const app = await open({ filter: { reportType: 2, one: [row({ ids: [1] })] } }, { language: 'ru' })
    await app.see('май 2024 г.')
  })
})

it.each([
  ['an address without a query', {}],
  ['a temperature report without a machine', { reportType: 5 }],
  ['an unknown report', { filter: { reportType: 9, one: [row({ ids: [1] })] } }],
  ['a report without its choices', { filter: { reportType: 2 } }],
])('sends nothing for %s', async (_, query) => {
  const app = await open(query)
  const before = app.requests().length
  await app.tap('common.exportExcel')
  await app.see('tips.exportError')
  expect(app.requests()).toHaveLength(before)
})
