import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { anOrder } from '../../../../stand-in/records/sales'

const sales = 'managementItem_1/revenueDetail/revenueDetail'
const refunds = 'managementItem_15/refundOrderDetail/refundOrderDetail'
const shared = 'managementItem_1/shareOrdersDetail/comOrdersDetail'
const out = 'DD0000000001'
const one = { id: 1, time: '2026-01-02 10:00:00', user_id: 5001, master_id: 3, num: 2 }

it.each([
  [1, 'pages.order.notShipped'],
  [4, 'pages.order.shipmenting'],
])('shows the same text for result %i on the pages of an order and of its refund', async (result, text) => {
  for (const address of ['managementItem_15/order/detail', refunds]) {
    const orders = [anOrder({ ...one, machine_id: 43, result })]
    const app = await openApp(`/${address}?orders_id=1&type=1&orders_out=${out}` as PagePath, { orders })
    await app.see(out)
    await app.see(text)
  }
})

describe.each([sales, refunds])('%s shows the whole order of', address => {
  // The last column: texts besides the order's number, machine and goods.
  it.each([
    ['a vending machine', 1, 43, {}, ['出货成功 2/2', 'pages.order.orderStatus']],
    ['a juice machine', 4, 224, { result: 3, failed: 1 }, ['出货成功 1/2']],
    [
      'a milk-tea machine',
      5,
      118,
      { add_price: 1 },
      ['Tapioca pearls(单价：1.00)', 'pages.machine.moreIce', 'pages.machine.moreSweet'],
    ],
    ['a weighing cabinet', 6, 301, {}, ['1000 g', '5.00/500g', '出货成功 1000/1000']],
    ['a hamburger machine', 16, 427, {}, ['出货成功 2/2']],
  ])('%s', async (_, type, machine_id, order, tells) => {
    const app = await openApp(`/${address}?orders_id=1&type=${type}&orders_out=${out}` as PagePath, {
      orders: [anOrder({ ...one, machine_id, ...order })],
    })
    const { machine_title } = app.world.machines.find(machine => machine.machine_id === machine_id)!
    for (const text of [out, machine_title, 'Fresh milk', ...tells]) await app.see(text)
  })
  it("a children's car", async () => {
    const app = await openApp(`/${address}?orders_id=1&type=9&orders_out=${out}` as PagePath, {
      orders: [anOrder({ ...one, machine_id: 385, use_time: 25, money: 9.5, pay_money: 8.5 })],
    })
    const ride = ['25分钟', '前10分钟(0.50元/分钟)：', '2026-01-02 10:25:00', '总费用： 9.50', '实付金额： 8.50']
    for (const text of [out, '商品名称： Mall kids’ car', ...ride]) await app.see(text)
    expect(app.shows('pages.market.shipmentStatus')).toBe(false)
  })
})

it('shows the profit share of a sale, if it has one', async () => {
  const query = 'orders_id=1&type=1&revenue_money=7&profit_money=4.5&rate=0&get=0.9'
  const app = await openApp(`/${sales}?${query}` as PagePath, { orders: [anOrder({ ...one, machine_id: 43 })] })
  for (const text of ['own.shareProfitSta.profitShare', '4.50', '0%', '0.90']) await app.see(text)
  await app.relaunch(`/${sales}?orders_id=1&type=1` as PagePath)
  await app.see(out)
  expect(app.shows('own.shareProfitSta.profitShare')).toBe(false)
})

it.each([
  [21, false],
  [23, false],
  [24, true],
  [30, true],
])('shows the refund of an order in state %i: %s', async (orders_state, isGranted) => {
  const orders = [anOrder({ ...one, machine_id: 43, orders_state, asked_money: 6.5 })]
  const app = await openApp(`/${sales}?orders_id=1&type=1` as PagePath, { orders })
  for (const address of [sales, `${shared}?machine_type=1`]) {
    await app.relaunch(`/${address}${address === sales ? '?' : '&'}orders_id=1&type=1` as PagePath)
    await app.see(out)
    expect(app.shows('6.50')).toBe(isGranted)
  }
})

describe('the page of an order whose profit is shared', () => {
  const goods = { goods_num: 3, goods_price: '1.1', goods_title: '苏打水', goods_cover: '', active_id: 0 }
  const order = {
    orders_out: out,
    orders_type: 1,
    orders_pay_type: 2,
    orders_pay_money: 5,
    orders_carriage: 2,
    delivery_status: 4,
    detail: [goods],
    profit: { share_title: 'Riverside Gardens', share_content: '[{"id":12,"rate":10},{"id":0,"rate":90}]' },
    commission: { share_title: '团长', share_content: 'none' },
    orders_network_id: 1,
  }
  const replies = { '/freshmall/My/networkOrderDetail': () => ({ state: 1, msg: '', data: order }) }
  // Type 1: with a profit share, 2: with a commission.
  it.each([
    [1, ['3.30', '总优惠： 0.30', 'SQ0001', 'payTypes.balancePay', 'Riverside Gardens', '90%', '5.00', '出货成功 3/3']],
    [2, ['own.comOrdersDetail.commission', '团长', '0%']],
  ] as const)("shows a community shop's order: type %i", async (type, tells) => {
    const app = await openApp(`/${shared}?type=${type}&orders_id=1&profit=5&share=4.5` as PagePath, { replies })
    for (const text of tells) await app.see(text)
    expect(app.shows('pages.statistics.profit')).toBe(type === 1)
  })
  it('counts a missing fee as 0', async () => {
    const ride = { orders_out: out, goods_title: 'Mall kids’ car', money1: '5.00', money2: null, orders_pay_money: 4 }
    const app = await openApp(`/${shared}?type=1&machine_type=9&orders_out=${out}` as PagePath, {
      replies: {
        '/nomall/car/order_detail': () => ({ state: 1, data: { list: ride } }),
        '/freshmall/My/networkOrderDetail': () => ({
          state: 1,
          data: { ...order, orders_carriage: null, orders_pay_money: 3 },
        }),
      },
    })
    await app.see('总费用： 5.00')
    await app.relaunch(`/${shared}?type=1&orders_id=1` as PagePath)
    await app.see('总优惠： 0.30')
  })
  it("shows each line of a machine's order with its own price from a comma-separated list", async () => {
    const line = { detail_goods_num: 1, detail_out_result: 2, detail_new_one_price: '3.5,4.25' }
    const app = await openApp(`/${shared}?type=0&orders_id=1&machine_type=16&profit=5` as PagePath, {
      replies: {
        '/nomall/refund/get_order_detail': () => ({
          order_info: { orders_out: out },
          machine_info: { machine_has_type: 16 },
          goods_list: [
            { ...line, goods_title: '牛肉汉堡' },
            { ...line, goods_title: '薯条' },
          ],
        }),
      },
    })
    for (const text of ['牛肉汉堡', '零售价： 3.50', '薯条', '零售价： 4.25', '出货成功 1/1']) await app.see(text)
    expect(app.shows('own.shareProfitSta.profitShare')).toBe(false)
  })
  it('shows a ride', async () => {
    const app = await openApp(`/${shared}?type=1&machine_type=9&orders_out=${out}&rate=20` as PagePath, {
      orders: [anOrder({ ...one, machine_id: 385, money: 9.5, pay_money: 8.5 })],
    })
    for (const text of ['商品名称： Mall kids’ car', '86092138504', '20%', '总费用： 9.50', '总优惠： 1.00'])
      await app.see(text)
  })
})

it('shows the recharge plan, the amounts and the machine of a recharge', async () => {
  const app = await openApp('/managementItem_1/rechargeStaDetail/rechargeStaDetail?orders_id=1' as PagePath)
  for (const text of ['CZ0000000001', 'Pay 50, get 55', '50.00', '55.00', '860921043']) await app.see(text)
})
