/*
 * Opens the pages of sales, refunds, shared orders and recharges in a test app and checks the
 * texts they show. Most orders come from `anOrder`, which fills in a record from a few given
 * fields; where a test needs particular fields of the server's answer, it passes `replies` by
 * request path instead. Long expected texts join neighbouring labels and values, so they also fix
 * the order of the rows. Checks that a text is absent come after an awaited text of the same page,
 * since an empty page would pass them too.
 */
import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { refreshTopPage } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import { anOrder, type Order } from '../../../../stand-in/records/sales'

const sales = 'managementItem_1/revenueDetail/revenueDetail'
const refunds = 'managementItem_15/refundOrderDetail/refundOrderDetail'
/**
 * Serves two sources: with `machine_type` in the address the tests expect a machine's order or
 * ride, without it a community shop's order.
 */
const shared = 'managementItem_1/shareOrdersDetail/comOrdersDetail'
/**
 * The number that the order with id 1 gets. Tests wait for it to know that the order has loaded.
 */
const out = 'DD0000000001'
/** 3 of a drink that costs 3.50, or 3.15 under a promotion and 2.98 for members. */
const one = { id: 1, time: '2026-01-02 10:00:00', user_id: 5001, master_id: 1, num: 3 }

it.each([
  [1, 'pages.order.notShipped'],
  [4, 'pages.order.shipmenting'],
])('shows the same text for result %i on the pages of an order and of its refund', async (result, text) => {
  for (const address of ['managementItem_15/order/detail', refunds]) {
    // Made anew for each page, so both apps start from an order in the same condition.
    const orders = [anOrder({ ...one, machine_id: 43, result })]
    const app = await openApp(`/${address}?orders_id=1&type=1&orders_out=${out}` as PagePath, { orders })
    await app.see(out)
    await app.see(text)
  }
})

describe.each([sales, refunds])('%s shows the whole order of', address => {
  // These sit on top of a price of 20 and a payment of 12. The expected discount of 8.00 is the
  // difference of those two, not a sum of the values here.
  const discounts = { coupon_lessen: 5, active_id: 1, active_lessen: 1, discount: 8.5 }
  const refunded = { orders_state: 30, refund_money: 2, refund_time: '2026-01-02 11:00:00' }
  // Types without an entry are expected to show the text for paying by scanned code.
  const payWays: Record<number, string> = { 6: '支付宝支付', 9: 'Scan to pay' }
  // Opens the order and checks what all families have in common; the caller then checks what is
  // particular to one. The fields in `order` come last in the record, so they override the
  // defaults.
  const open = async (type: number, order: Partial<Order>) => {
    const app = await openApp(`/${address}?orders_id=1&type=${type}&orders_out=${out}&revenue_money=6` as PagePath, {
      orders: [anOrder({ ...one, money: 20, pay_money: 12, ...discounts, ...refunded, ...order })],
    })
    // The expected code and title come from the app's own machine, so `machine_id` must name one
    // that exists there.
    const machine = app.world.machines.find(({ machine_id }) => machine_id === order.machine_id)!
    // The sales page takes its revenue of 6.00 from `revenue_money` in the address, while the
    // refund page shows the 12.00 paid from the order. Only the refund page is expected to add the
    // time of the refund.
    for (const text of [
      address === sales ? '营收金额 6.00 利润 0.00 退款金额 2.00' : '支付金额 12.00 已退款金额 2.00',
      '优惠金额： 8.00 参与活动： Save 1 on any order 会员折扣： 8.5折 优惠券： Save 2 from 15',
      `订单号： ${out} 创建时间： 2026-01-02 10:00:00${address === sales ? '' : ' 退款时间： 2026-01-02 11:00:00'}`,
      `支付时间： 2026-01-02 10:00:00 支付方式： ${payWays[type] ?? '扫码支付'}`,
      `设备ID： ${machine.machine_code} 设备名称： ${machine.machine_title} 设备地址：`,
    ])
      await app.see(text)
    return app
  }

  // The last column: texts that differ between the families.
  it.each([
    [
      'a vending machine',
      1,
      { machine_id: 43 },
      [
        '消费税： 0.72',
        '商品名称： Cola 330 ml 促销活动',
        '设备地址： 188 Harbor Road, Riverside 场地名称： Central Station 分组名称： East side 订单状态： 出货成功 用户名称： Grace Chen',
        '出货成功 3/3',
      ],
    ],
    ['a juice machine', 4, { machine_id: 224, result: 3, failed: 1 }, ['订单状态： 出货失败', '出货成功 2/3']],
    [
      'a milk-tea machine',
      5,
      { machine_id: 118, add_price: 1 },
      ['Tapioca pearls(单价：1.00)', 'pages.machine.moreIce', 'pages.machine.moreSweet'],
    ],
    [
      'a weighing cabinet',
      6,
      { machine_id: 301 },
      ['场地名称： Science Park 分组名称： Business park', '商品数量： 1500 g', '出货成功 1500/1500'],
    ],
    ['a hamburger machine', 16, { machine_id: 427 }, ['出货成功 3/3']],
  ])('%s', async (_, type, order, tells) => {
    const app = await open(type, order)
    // A weighing cabinet sells by weight and its prices are per 500 g, so the quantity 3 appears
    // as 1500 g.
    const unit = type === 6 ? '/500g' : ''
    await app.see(`成本价： 1.93${unit} 零售价： 3.50${unit} 折扣价： 3.15${unit} 会员价： 2.98${unit} 商品数量：`)
    for (const text of ['商品名称： Cola 330 ml', ...tells]) await app.see(text)
  })
  it("a children's car", async () => {
    // 25 minutes from 10:00 end at 10:25. The first 10 cost 0.50 each, which is 5.00, and the
    // other 15 cost 0.30 each, which is 4.50, so the total fee is 9.50.
    const app = await open(9, { machine_id: 385, use_time: 25 })
    for (const text of [
      '租借时间： 2026-01-02 10:00:00 归还时间： 2026-01-02 10:25:00 使用时长： 25分钟',
      '前10分钟(0.50元/分钟)： 5.00 其余时长(0.30元/分钟)： 4.50 总费用： 9.50',
      '优惠券抵扣： 5.00 活动优惠： -1.00 会员优惠： 2.00 总优惠： -8.00 实付金额： 12.00',
      '场地名称： Galaxy Cinema 分组名称： Downtown 用户名称： Grace Chen 用户电话： 13700000000',
      '商品名称： Mall kids’ car',
    ])
      await app.see(text)
    // A ride ships nothing, so neither page may show a shipment status.
    expect(app.shows('pages.market.shipmentStatus')).toBe(false)
    // One check for both pages: the sales page must show the ride's states, and the refund page
    // must not.
    expect(app.shows('订单状态： 租借完成 支付状态： 已退款')).toBe(address === sales)
  })
})

it('shows the profit share of a sale, if it has one', async () => {
  // A rate of 0 must still appear as 0%, so the page can't treat it as missing. The amounts come
  // from the address as they are: 0.90 is shown although the rate is 0.
  const query = 'orders_id=1&type=1&revenue_money=7&profit_money=4.5&rate=0&get=0.9'
  const app = await openApp(`/${sales}?${query}` as PagePath, { orders: [anOrder({ ...one, machine_id: 43 })] })
  await app.see('营收金额 7.00 利润 4.50 退款金额 0.00')
  await app.see('分润名称： Central Station share 总利润： 4.50 分润比例： 0% 分润金额： 0.90')
  // The same order without the share's values in the address must show no share at all.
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
  // The requested 6.50 is in the record in every state, so only the state decides whether the
  // pages may show it as refunded.
  const orders = [anOrder({ ...one, machine_id: 43, orders_state, asked_money: 6.5 })]
  const app = await openApp(`/${sales}?orders_id=1&type=1` as PagePath, { orders })
  for (const address of [sales, `${shared}?machine_type=1`]) {
    // The address of the shared page already has a query here, so the rest is joined with `&`
    // instead of `?`.
    await app.relaunch(`/${address}${address === sales ? '?' : '&'}orders_id=1&type=1` as PagePath)
    await app.see(out)
    expect(app.shows('6.50')).toBe(isGranted)
  }
})

it("shows a coffee's levels, the lane's number on the machine, and free cups only under a promotion that adds them", async () => {
  // The reply below reads this variable at each request, so changing it and refreshing the page
  // gives the same order another kind of promotion.
  let order_active_type = 3
  const app = await openApp(`/${refunds}?orders_id=1&type=8` as PagePath, {
    language: 'en',
    replies: {
      '/nomall/refund/get_order_detail': () => ({
        order_info: { orders_out: out, order_active_type, order_active_title: '无', coupon_title: '无' },
        machine_info: { machine_has_type: 8 },
        goods_list: [
          {
            detail_goods_num: 3,
            active_num: 2,
            detail_name: '7',
            detail_name_new: 'B7',
            detail_temp: 4,
            detail_sweet: 3,
          },
          { goods_title: 'Espresso', detail_goods_num: 1, detail_name: '8', detail_temp: null, detail_sweet: '' },
        ],
      }),
    },
  })
  // The server's '无' for a missing title must appear as 'None' in English.
  await app.see('Promotion: None VIP discount: None Coupons: None')
  // `detail_name_new` goes before `detail_name`, so the lane is B7 and not 7. The next coffee has
  // only the old name and shows 8.
  await app.see('Product quantity: 3 (free items: 2) Lane: B7 Temperature: Hot drink Sweetness: Without sugar')
  await app.see('Product quantity: 1 Lane: 8 Dispensing status') // its buyer chose no levels
  order_active_type = 1
  refreshTopPage()
  // `active_num` is still 2 in this reply, but promotion type 1 adds no free cups, so the quantity
  // stands alone.
  await app.see('Product quantity: 3 Lane: B7')
})

describe('the page of an order whose profit is shared', () => {
  // Numbers and a string are mixed on purpose of the check: `goods_price` is text, yet 3 times
  // '1.1' must come out as 3.30.
  const prices = { new_cost_price: 0.4, goods_price: '1.1', new_promo_price: 0.9, new_member_price: 0.8 }
  const goods = { goods_num: 3, ...prices, goods_title: '苏打水', goods_cover: '', active_id: 6 }
  // Five different amounts, so that two swapped rows would show. They add up to 1.50, while the
  // expected total discount is 0.30: goods for 3.30 plus a freight of 2.00, minus the 5.00 paid.
  const discounts = {
    discount_money: 0.1,
    orders_coupon_lessen: 0.2,
    coin_money: 0.3,
    active_discount: 0.4,
    member_money: 0.5,
  }
  // The two shares cover both results of reading a rate: the list holds an entry for the signed-in
  // account, with 90, and 'none' isn't JSON, so the commission shows 0%.
  const order = {
    orders_out: out,
    orders_type: 1,
    orders_pay_type: 2,
    orders_pay_money: 5,
    orders_carriage: 2,
    refund: { refund_refund_money: 1.5 },
    ...discounts,
    delivery_status: 4,
    active_title: 'Summer sale',
    detail: [goods],
    profit: { share_title: 'Riverside Gardens', share_content: '[{"id":12,"rate":10},{"id":0,"rate":90}]' },
    commission: { share_title: '团长', share_content: 'none' },
    orders_network_id: 1,
    orders_time: '2026-01-01 10:00:00',
    orders_pay_time: '2026-01-01 10:05:00',
    network_title: 'Riverside Gardens',
    network_address: '188 Harbor Road',
    manage_name: 'Martin Wang',
  }
  const replies = { '/freshmall/My/networkOrderDetail': () => ({ state: 1, msg: '', data: order }) }
  // Type 1: with a profit share, 2: with a commission.
  it.each([
    [
      1,
      [
        '支付金额 5.00 利润 7.00 退款金额 1.50 商品数量： x3 商品金额： 3.30 折扣优惠： 0.10 优惠券抵扣： 0.20',
        '金币抵扣： 0.30 活动优惠： 0.40 会员优惠： 0.50 总优惠： 0.30 运费： 2.00 实付金额： 5.00',
        '订单号： DD0000000001 创建时间： 2026-01-01 10:00:00 支付时间： 2026-01-01 10:05:00 支付方式： 余额支付',
        '社区ID： SQ0001 社区名称： Riverside Gardens 社区地址： 188 Harbor Road 负责人姓名： Martin Wang',
        '分润名称： Riverside Gardens 总利润： 7.00 分润比例： 90% 分润金额： 4.50',
        '商品名称： 苏打水 成本价： 0.40 零售价： 1.10 折扣价： 0.90 会员价： 0.80 商品数量： 3 出货状态： 出货成功 3/3 促销活动： Summer sale',
      ],
    ],
    [2, ['支付金额 5.00 退款金额 1.50', '佣金 分润名称： 团长 佣金比例： 0% 佣金金额： 4.50']],
  ] as const)("shows a community shop's order: type %i", async (type, tells) => {
    // `profit` and `share` come from the address and are expected as 7.00 and 4.50. With a
    // commission the share still appears, but the profit doesn't.
    const app = await openApp(`/${shared}?type=${type}&orders_id=1&profit=7&share=4.5` as PagePath, { replies })
    for (const text of tells) await app.see(text)
    expect(app.shows('pages.statistics.profit')).toBe(type === 1)
  })
  it('counts a missing fee as 0, and goods on their way as not delivered', async () => {
    const times = { orders_time: '2026-01-02 10:00:00', orders_pay_time: '2026-01-02 10:25:00' }
    // `money2` is null, so the total fee is 5.00 + 0 = 5.00.
    const fees = { money1: '5.00', money2: null, orders_pay_money: 4 }
    const ride = { orders_out: out, goods_title: 'Mall kids’ car', ...times, ...fees }
    const app = await openApp(`/${shared}?type=1&machine_type=9&orders_out=${out}` as PagePath, {
      replies: {
        '/nomall/car/order_detail': () => ({ state: 1, data: { list: ride } }),
        '/freshmall/My/networkOrderDetail': () => ({
          state: 1,
          data: {
            ...order,
            orders_carriage: null,
            orders_pay_money: 3,
            orders_type: 2,
            delivery_status: 3,
            detail: [{ ...goods, active_id: 0 }],
          },
        }),
      },
    })
    // The ride has no return time of its own, so the page shows the time of payment.
    await app.see('归还时间： 2026-01-02 10:25:00')
    await app.see('总费用： 5.00')
    await app.relaunch(`/${shared}?type=1&orders_id=1` as PagePath)
    // With the freight missing, the discount is the goods' 3.30 minus the 3.00 paid.
    await app.see('总优惠： 0.30')
    // The order still carries the promotion's title; the line's `active_id` of 0 is what hides it.
    expect(app.shows('Summer sale')).toBe(false) // sold without the promotion
    await app.see('own.comOrdersDetail.otherPay') // only type 1 has codes of payment methods
    // Status 3 is not yet delivered, so none of the 3 goods count as shipped.
    await app.see('出货成功 0/3')
  })
  it("shows each line of a machine's order with its own price from a comma-separated list", async () => {
    // Both goods get these same lists, as the server repeats them on each line, so only a line's
    // position can tell its prices apart.
    const line = {
      detail_name: '01',
      detail_goods_num: 1,
      detail_out_result: 2,
      detail_new_cost_price: '1,2',
      detail_new_one_price: '3.5,4.25',
      detail_new_promo_price: '3,4',
      detail_new_member_price: '2.5,3.75',
    }
    const app = await openApp(`/${shared}?type=0&orders_id=1&machine_type=16&profit=5` as PagePath, {
      replies: {
        '/nomall/refund/get_order_detail': () => ({
          order_info: { orders_out: out },
          machine_info: {
            machine_code: '860921427',
            machine_has_type: 16,
            machine_has_address: 2,
            machine_address: 'Reported by the machine',
            machine_street: 'Typed by the operator',
          },
          goods_list: [
            { ...line, goods_title: '牛肉汉堡' },
            { ...line, goods_title: '薯条' },
          ],
        }),
      },
    })
    // The burger takes the first entry of each list and the fries the second. The machine has no
    // title and shows a dash, and of its two addresses the operator's is expected.
    for (const text of [
      '商品名称： 牛肉汉堡 成本价： 1.00 零售价： 3.50 折扣价： 3.00 会员价： 2.50',
      '商品名称： 薯条 成本价： 2.00 零售价： 4.25 折扣价： 4.00 会员价： 3.75',
      '出货成功 1/1',
      '设备ID： 860921427 设备名称： – 设备地址： Typed by the operator',
    ])
      await app.see(text)
    // The address has a profit but no rate, and no profit share is expected.
    expect(app.shows('own.shareProfitSta.profitShare')).toBe(false)
  })
  it('shows a ride', async () => {
    // A ride's order supplies no share, so the expected 20% can only come from `rate` in the
    // address.
    const app = await openApp(`/${shared}?type=1&machine_type=9&orders_out=${out}&rate=20` as PagePath, {
      orders: [anOrder({ ...one, machine_id: 385, money: 9.5, pay_money: 7, coupon_lessen: 1.5 })],
    })
    for (const text of [
      '优惠券抵扣： 1.50 活动优惠： 2.50 会员优惠： 0.00 总优惠： 2.50 实付金额： 7.00',
      '总费用： 9.50 折扣优惠： 0.00',
      '设备ID： 86092138502', // the machine's code and the car's number
      '分润比例： 20%',
      '商品名称： Mall kids’ car',
    ])
      await app.see(text)
  })
})

it('shows the recharge plan, the amounts and the machine of a recharge', async () => {
  // No records are passed, so the recharge is one that the test app has by default. Its paid 50.00
  // and credited 55.00 differ, which would reveal a mix-up of the two.
  const app = await openApp('/managementItem_1/rechargeStaDetail/rechargeStaDetail?orders_id=1' as PagePath)
  await app.see('CZ0000000001')
  await app.see(
    '充值方案： Pay 50, get 55 支付金额： 50.00 到账金额： 55.00 设备ID： 860921043 设备名称： Central Station 1',
  )
  await app.see('用户名称： Grace Chen 用户电话： 13700000000')
})
