import { beforeEach, describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { anOrder } from '../../../../stand-in/records/sales'
import { billDays } from './billDays'

it.each([
  ['from the last day of February on 31 March', new Date(2026, 2, 31), false, '2026-02-28', '2026-03-30'],
  ['from the previous year', new Date(2026, 0, 15), false, '2025-12-15', '2026-01-14'],
  ['up to today with `withToday`', new Date(2026, 0, 15), true, '2025-12-15', '2026-01-15'],
  ['from the day of the first bill', new Date(2019, 11, 30), false, '2019-12-25', '2019-12-29'],
])('offers bills %s', (_, now, withToday, first, last) => expect(billDays({ withToday }, now)).toEqual({ first, last }))

describe('a bill', () => {
  beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date(2026, 4, 15, 9) }))
  const orders = [
    anOrder({ machine_id: 43, time: '2026-05-14 12:30:00', pay_money: 50, refund_money: 20 }),
    anOrder({ machine_id: 43, time: '2026-05-15 08:00:00', pay_money: 7, refund_money: 3 }),
  ]

  it("shows yesterday's totals and payments", async () => {
    const app = await openApp('profile/myWallet/myWalletBill', { orders })
    await app.see('2026-05-14 12:30:00')
    await app.see('结算金额 29.70 支付金额 50.00 手续费 0.30 退款金额 20.00')
    const cells = [...document.querySelectorAll('[role="cell"], [role="rowheader"]')].map(cell =>
      cell.textContent.trim(),
    )
    expect(cells.slice(-3)).toEqual(['50.00', '0.30', '20.00'])
    expect(app.shows('7.00')).toBe(false)
    expect(app.sent('/nomall/agent/agent_info')).toMatchObject({ info_type: '2', date: '20260514' })
  })
  it('shows today, and no commission, in region "tw"', async () => {
    const app = await openApp('/profile/myWallet/myWalletBill?pay_type=tw', { orders })
    await app.see('2026-05-15 08:00:00')
    await app.see('支付金额 7.00 退款金额 3.00')
    expect(app.sent('/nomall/agent/tw_info')).toMatchObject({ date: '2026-05-15' })
    expect(app.shows('pages.personal.commission')).toBe(false)
  })
  it('moves to the next day at midnight, unless the user has chosen a day', async () => {
    const app = await openApp('profile/myWallet/myWalletBill', { orders })
    async function sleepUntil(date: number) {
      vi.setSystemTime(new Date(2026, 4, date, 9))
      document.dispatchEvent(new Event('visibilitychange'))
      await app.settled()
    }
    await sleepUntil(16)
    await app.tap('2026年5月15日')
    await app.tap('common.confirm')
    await sleepUntil(17)
    expect(app.shows('2026年5月15日')).toBe(true)
  })
  it('hides the old figures if those of another day fail to load', async () => {
    const app = await openApp('profile/myWallet/myWalletBill', { orders })
    await app.see('29.70')
    const { lose } = app.hold('/nomall/agent/agent_info')
    await app.tap('2026年5月14日')
    await app.tap('13')
    await app.tap('common.confirm')
    await app.see('2026年5月13日')
    lose()
    await app.see('tips.loadFail')
    expect(app.shows('29.70')).toBe(false)
    await app.tap('own.list.retry')
    await app.see('tips.noData')
  })
})
