import { expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { aMachine } from '../../../stand-in/records/machines'

it.each<[PagePath, paths: string[], report: string]>([
  [
    'managementItem_1/revenueStatistics/revenueStatistics',
    ['/new_admin/order/total', '/new_admin/order/static'],
    '/new_admin/order/export',
  ],
  [
    'managementItem_1/rechargeStatistics/rechargeStatistics',
    ['/new_admin/recharge_order/total', '/new_admin/recharge_order/static'],
    '/new_admin/recharge_order/export',
  ],
  ['managementItem_1/goodsStatistics/goodsStatistics', ['/new_admin/good/static'], '/new_admin/good/export'],
])('%s asks for the chosen machine, group, family and week, also in its report', async (page, paths, report) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-01T12:00') })
  const app = await openApp(page, {
    machines: [aMachine({ machine_id: 5, machine_code: '860005', machine_title: 'Hall', machine_group_id: 2 })],
  })
  await app.tap('components.select.thisWeek')
  await app.tap('own.filter')
  for (const [row, ...options] of [
    ['components.select.deviceID', page.includes('goods') ? '860005' : '860005 (Hall)'],
    ['components.select.deviceGroup', 'West side'],
    ['components.select.deviceType', 'machine.milkTeaMachine'],
  ] as const) {
    for (const text of [row, ...options]) await app.tap(text)
    await app.tap('common.confirm')
  }
  await app.tap('common.confirm')
  const asked = {
    begin_time: '2024-02-26 00:00:00',
    end_time: '2024-03-03 23:59:59',
    machine_id: '5',
    machine_group: '2',
    machine_type: '5',
  }
  for (const path of paths) expect(app.sent(path)).toMatchObject(asked)
  await app.tap('common.downloadReport')
  expect(app.sent(report)).toMatchObject(asked)
})
