import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { shareChoices } from './shareChoices'

const page = 'managementItem_1/shareProfitSta/shareProfitSta'
const place = '/nomall/tongji/get_yingshou'
const community = '/nomall/tongji/networkProfit'
const configs = '/nomall/account/config'
const never = '0000-00-00 00:00:00'

it.each([
  ['offers the main account the sum and every share', 0, 1, ['sum', 'A', 'B']],
  ['offers an account the shares that name it', 12, 2, ['B']],
  ['offers only the sum to an account that no share names', 13, 2, ['sum']],
])('%s', (_, account_id, account_level, titles) => {
  const shares = [
    { share_id: 1, share_title: 'A', detail: [{ id: 11 }] },
    { share_id: 2, share_title: 'B', detail: [{ id: 11 }, { id: '12' }] },
  ]
  const choices = shareChoices(shares, { id: 0, title: 'sum' }, { account_id, account_level })
  expect(choices.map(({ title }) => title)).toEqual(titles)
})

it('sends a period by name to the statistics of places, and by number to those of communities', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-15T12:00') })
  const app = await openApp(page)
  await app.see('成功订单数')
  expect(app.sent(place)).toMatchObject({ type: 'today', start_time: never, share_id: '0', is_commission: '1' })
  await app.tap('own.refundCoinStatistics.allTime')
  expect(app.sent(place)).toMatchObject({ type: 'all', end_time: never })
  await app.see('增长率 —') // no period precedes all time

  await app.tap('own.shareProfitSta.communityShare')
  expect(app.sent(community)).toMatchObject({ type: '0', start_time: '', end_time: '', share_id: '' })
  await app.miss('成功订单数')
  await app.tap('components.select.today')
  await app.tap('GO')
  expect(app.sent(community)).toMatchObject({
    type: '4',
    start_time: '2024-03-15 00:00:00',
    end_time: '2024-03-15 23:59:59',
  })
  expect(app.requests(configs)).toHaveLength(2)
})

it("shows each amount below its title, and tells a share's whole profit from the account's part", async () => {
  const ofPlaces = {
    pay_money: 30,
    orders_count: 9,
    order_pay: 8,
    success_p: 88.9,
    success_order: 7,
    success_average: 3.33,
    nr_pay_money: 28,
    refund_money: 2,
    zhengzl: 12,
    discount_money: 4,
    balance_pay: 6,
    orders_pro: 11,
    active_user: 5,
    orders_list: [{ m_share_id: 1, title: 'Mall', count: 5, num: 4, money: 20, profit_total: 8, profit: 2 }],
  }
  const ofCommunities = {
    revenue_money: 50,
    total_count: 19,
    pay_count: 18,
    order_conversion: 94.7,
    pay_money: 47,
    refund_money: 3,
    rose: -5,
    discount_money: 14,
    balance_money: 16,
    profit_money: 21,
    user_count: 15,
    nlist: [{ share_id: 4, share_title: 'Park', pay_count: 6, revenue: 40, total_profit_money: 18, profit_money: 9 }],
  }
  const app = await openApp(page, {
    replies: { [place]: () => ofPlaces, [community]: () => ({ state: 1, data: ofCommunities }) },
  })
  await app.see('营收金额 30.00')
  await app.see('总订单数 9 支付订单数 8 订单转化率 88.90% 成功订单数 7 单均金额 3.33 支付金额 28.00 退款金额 2.00')
  await app.see('增长率 12.00% 优惠金额 4.00 余额支付金额 6.00 利润 11.00 活跃用户数 5')
  await app.see('分润名称 订单数 成功订单数 营收 总利润 分润金额 Mall 5 4 20.00 8.00 2.00')
  await app.tap('common.all')
  await app.tap('University campus share')
  await app.tap('common.confirm')
  await app.tap('own.shareProfitSta.communityShare')
  expect(app.sent(community)).toMatchObject({ share_id: '' }) // all communities
  await app.see('营收金额 50.00')
  await app.see('总订单数 19 支付订单数 18 订单转化率 94.70% 支付金额 47.00 退款金额 3.00')
  await app.see('增长率 -5.00% 优惠金额 14.00 余额支付金额 16.00 利润 21.00 活跃用户数 15')
  await app.see('分润名称 订单数 营收 总利润 分润金额 Park 6 40.00 18.00 9.00')
})

it.each([
  ['places', 'placeShare', 'University campus share', '2', place, '/nomall/tongji/place_order'],
  ['communities', 'communityShare', 'Riverside Gardens', '4', community, '/nomall/tongji/profitDetail'],
] as const)('asks for the chosen share of %s, and offers its report', async (_, kind, share, id, path, orders) => {
  const app = await openApp(page)
  await app.tap(`own.shareProfitSta.${kind}`)
  await app.tap('common.all')
  await app.see('common.cancel') // the picker has loaded
  await app.tap(share)
  await app.tap('common.confirm')
  expect(app.sent(path)).toMatchObject({ share_id: id })
  await app.tap('menu.orderList')
  expect(app.sent(orders)).toMatchObject({ share_id: id })

  await app.tap('common.downloadReport')
  await app.tap('分润 全部')
  await app.tap(share)
  await app.tap('common.confirm')
  await app.tap('common.exportExcel')
  const reports = { placeShare: '/nomall/tongji/exports', communityShare: '/nomall/tongji/networkProfitExports' }
  expect(app.sent(reports[kind])).toMatchObject(
    kind === 'placeShare' ? { etype: '1', machine_place_id: id } : { share_id: id },
  )
})

it('loads the shares before any figures, also on a retry', async () => {
  const replies = { [configs]: () => new Response('<html>', { status: 502 }) as object }
  const app = await openApp(page, { replies, as: 'office' })
  await app.see('own.list.retry')
  expect(app.requests(place)).toEqual([])
  const shares = [
    { share_id: 4, share_title: "Nobody's", detail: null },
    { share_id: 5, share_title: 'Mine', detail: [{ id: 12 }] },
  ]
  replies[configs] = () => ({ state: 1, data: { list: shares } })
  await app.tap('own.list.retry')
  await app.see('Mine')
  expect(app.sent(place)).toMatchObject({ share_id: '5', account_id: '12' })
  await app.tap('menu.orderList')
  expect(app.sent('/nomall/tongji/place_order')).toMatchObject({ share_id: '5', account_id: '12' })
  await app.tap('own.shareProfitSta.communityShare')
  for (const path of [community, '/nomall/tongji/profitDetail'])
    expect(app.sent(path)).toMatchObject({ share_id: '5', account_id: '12' })
})

describe('an order', () => {
  const order = { orders_id: 9, orders_out: 'DD9', time: '2024-03-15 08:00:00', money: 20, profit_tptal: 8, profit: 2 }
  const older = { ...order, orders_id: 8, orders_out: 'DD8', time: '2024-03-14 08:00:00' }

  it("of a place opens with its profit and the account's part", async () => {
    const pages = [Array.from({ length: 5 }, () => older), [{ ...order, type: 5, rate: 25 }]]
    const app = await openApp(page, {
      replies: { '/nomall/tongji/place_order': ({ fields }) => ({ detail: pages[Number(fields.page) - 1] }) },
    })
    await app.tap('menu.orderList')
    await app.see('DD9')
    expect(app.rows(/DD\d+/)[0]).toBe('DD9') // the newest
    await app.tap('2024-03-15 08:00:00 DD9')
    await app.at('managementItem_1/revenueDetail/revenueDetail')
    expect(app.query()).toEqual({
      orders_id: '9',
      orders_out: 'DD9',
      type: '5',
      revenue_money: '20',
      profit_money: '8',
      rate: '25',
      get: '2',
    })
  })

  it("below the visible ones doesn't reload when the user pulls the list", async () => {
    const orders = '/nomall/tongji/place_order'
    const pageOf = (page: string) => Array.from({ length: 5 }, (_, at) => ({ ...order, orders_out: `DD${page}-${at}` }))
    const app = await openApp(page, {
      replies: { [orders]: ({ fields }) => ({ detail: Number(fields.page) > 9 ? [] : pageOf(String(fields.page)) }) },
    })
    await app.tap('menu.orderList')
    await app.scrollTo('DD9-4')
    app.list().scrollTo({ top: 0 })
    const [before, totals] = [app.requests(orders).length, app.requests(place).length]
    await app.drag()
    await expect.poll(() => app.requests(orders).length).toBeGreaterThan(before)
    await app.settled()
    expect(app.requests(place)).toHaveLength(totals + 1)
    expect(app.requests(orders).length - before).toBeLessThan(9)
  })

  it('shows even if the totals fail to load', async () => {
    const app = await openApp(page, {
      replies: {
        [place]: () => new Response('<html>', { status: 502 }),
        '/nomall/tongji/place_order': () => ({ detail: [{ ...order, type: '0' }] }),
      },
    })
    await app.tap('menu.orderList')
    await app.see('own.list.retry')
    await app.tap('2024-03-15 08:00:00 DD9')
    await app.at('managementItem_1/shareOrdersDetail/comOrdersDetail') // `type` 0: not from a machine
  })

  it("of a community opens with its profit and the account's part", async () => {
    const { orders_id, orders_out } = order
    const row = {
      orders_id,
      orders_out,
      orders_time: order.time,
      revenue_money: 20,
      total_profit_money: 8,
      profit_money: 2,
    }
    const others = Array.from({ length: 20 }, () => ({ ...row, orders_out: 'DD8' }))
    const app = await openApp(page, {
      replies: {
        '/nomall/tongji/profitDetail': ({ fields }) => ({ state: 1, data: fields.page === '1' ? others : [row] }),
      },
    })
    await app.tap('own.shareProfitSta.communityShare')
    await app.tap('menu.orderList')
    expect(app.sent('/nomall/tongji/profitDetail')).toMatchObject({ type: '1', start_time: '' })
    await app.scrollTo('DD9')
    await app.tap('2024-03-15 08:00:00 DD9')
    await app.at('managementItem_1/shareOrdersDetail/comOrdersDetail')
    expect(app.query()).toEqual({ type: '1', orders_id: '9', profit: '8', share: '2' })
  })
})
