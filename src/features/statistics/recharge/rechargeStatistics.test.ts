import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'

it('shows 0 for a period without recharges', async () => {
  const app = await openApp('managementItem_1/rechargeStatistics/rechargeStatistics', { recharges: [] })
  await app.see('充值营收金额 0.00')
  await app.see('会员充值金额 0.00')
  await app.see('tips.noData')
})

it('shows each amount below its title: in total, and by recharge plan', async () => {
  const sums = { recharge_number: 9, recharge_pay_number: 8, total_pay_money: 400, total_recharge_money: 440 }
  const plan = { ...sums, recharge_money: 50, recharge_free: 55 }
  const app = await openApp('managementItem_1/rechargeStatistics/rechargeStatistics', {
    replies: {
      '/new_admin/recharge_order/total': () => ({
        state: 1,
        data: { list: { ...sums, offline_cash_change: 3, total_goods_number: 7 } },
      }),
      '/new_admin/recharge_order/static': ({ fields }) => ({
        state: 1,
        data: { list: [{ ...plan, recharge_title: `Plan ${fields.page}` }], count: 2 },
      }),
    },
  })
  await app.see('充值营收金额 400.00')
  await app.see('总订单数 9 支付订单数 8 线下现金找零 3.00 支付订单总件数 7 会员充值金额 440.00')
  await app.see('方案名称 营收金额 充值金额 总订单数 支付订单数 累计营收金额 累计充值金额')
  const amounts = '50.00 55.00 9 8 400.00 440.00'
  await expect.poll(() => app.rows()).toEqual([`Plan 1 ${amounts}`, `Plan 2 ${amounts}`])
})

describe('the older page for recharges', () => {
  const page = 'managementItem_1/refundCoinStatistics/refundCoinStatistics'
  const path = '/nomall/tongji/get_recharge'
  const never = '0000-00-00 00:00:00'
  const figures = { orders_money: '1234.56', count: 3, pay_count: 2, success_p: 66.6, zhengzl: -4.5 }

  it('sends the name of a period, or its times after a tap on GO', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-15T12:00') })
    const app = await openApp(page, { replies: { [path]: () => figures } })
    expect(app.sent(path)).toMatchObject({ type: 'today', start_time: never, end_time: never, page: '1', tab: '0' })
    await app.see('充值营收金额 1235 总订单数 3 支付订单数 2 订单转化率 67% 增长率 -5%')
    await app.tap('GO')
    expect(app.sent(path)).toMatchObject({
      type: 'other',
      start_time: '2024-03-15 00:00:00',
      end_time: '2024-03-15 23:59:59',
    })
    await app.tap('own.refundCoinStatistics.allTime')
    expect(app.sent(path)).toMatchObject({ type: 'all', start_time: never, end_time: never })
    await app.see('增长率 —')
    expect(app.shows('GO')).toBe(false)
  })

  it('shows neither "%%" nor "-0%"', async () => {
    const app = await openApp(page, {
      replies: { [path]: () => ({ ...figures, success_p: '66.67%', zhengzl: '-0.3' }) },
    })
    await app.see('订单转化率 66.67% 增长率 0%')
  })

  it.each([null, '', undefined])('shows a dash for a missing growth rate (%o)', async zhengzl => {
    const app = await openApp(page, { replies: { [path]: () => ({ ...figures, zhengzl }) } })
    await app.see('增长率 –')
  })

  it('shows no "0%" if the figures fail to load', async () => {
    const app = await openApp(page, { replies: { [path]: () => new Response('{}', { status: 500 }) } })
    await app.see('own.list.retry')
    expect(app.shows('0%')).toBe(false)
  })
})
