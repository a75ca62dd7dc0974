import { sameId } from '../../src/domain/records'
import { list, ok, page, refuse, type Answers, type Ask } from '../answer'
import { timeAgo } from '../clock'
import { paged } from '../general'
import { isPaid, type Order } from '../records/sales'
import { about, ordersOf, within } from './sales'

const orderOf = ({ fields, world }: Ask) =>
  ordersOf(world).find(one => sameId(one.id, fields.orders_id ?? fields.order_id) || one.out === fields.orders_out)
const gone = () => refuse('订单不存在')
/** Whether somebody waits for an answer about a refund. */
const isAsked = (order: Order) => [21, 22].includes(order.orders_state)

/** Finds the order and lets something happen to it. */
const change =
  (to: (order: Order, ask: Ask) => Partial<Order>): Answers[string] =>
  ask => {
    const order = orderOf(ask)
    if (!order) return gone()
    Object.assign(order, to(order, ask))
    return ok()
  }
const refund = change((order, { fields }) => {
  const refund_money = Number(fields.orders_refund_money ?? fields.refund_money) || order.pay_money
  return { refund_money, orders_state: 30, refund_time: timeAgo(0), profit: 0 }
})

/** The order with its machine and its goods; a body without the envelope. */
const detail: Answers[string] = ask => {
  const order = orderOf(ask)
  if (!order) return new Response('{}', { status: 404 })
  const { machine, order: order_info, line } = about(order, ask.world)
  return { order_info, machine_info: machine, goods_list: machine.machine_has_type === 4 ? line : [line] }
}

export const orderAnswers: Answers = {
  '/new_admin/order/list': paged('orders', {
    keep: (order, ask) =>
      within(order, ask) &&
      (!Number(ask.fields.success_state) || (order.result === 2) === (ask.fields.success_state === '1')),
    view: order => ({ ...order, orders_time: order.time, orders_out: order.out, opay_method: order.pay_method }),
  }),
  '/new_admin/recharge_order/list': paged('recharges', {
    keep: within,
    view: (row, { members }) => ({ ...row, nickname: members.find(one => one.user_id === row.user_id)?.name ?? '' }),
  }),
  '/new_admin/order/info'(ask) {
    const order = orderOf(ask)
    if (!order) return gone()
    const { machine, order: info, line } = about(order, ask.world)
    return list({
      ...order,
      pay_time: order.time,
      orders_refund_time: order.refund_time,
      active_name: '无',
      active_lessen: 0,
      tax_money: 0,
      machine_code: machine.machine_code,
      machine_name: machine.machine_title,
      machine_address: machine.machine_address,
      user_login_id: order.user_id,
      user_login_nickname: info.name,
      detail: [
        {
          name: line.goods_title,
          pic: line.goods_cover,
          active_is_good: 0,
          channel_name: line.detail_name,
          cost_price: line.cost_price,
          price: line.goods_price,
          is_cup: machine.machine_has_type === 8 ? 1 : 0,
          stamp_price: 0,
          cap_price: 0,
          num: order.num,
          success_num: order.result === 2 ? order.num : 0,
        },
      ],
    })
  },
  '/nomall/car/order_detail'(ask) {
    const order = orderOf(ask)
    if (!order) return gone()
    const { machine, order: info, line } = about(order, ask.world)
    return list({
      ...machine,
      ...info,
      ...line,
      channel_name: '01',
      ask: !isPaid(order.orders_state) ? 2 : order.orders_state === 30 ? 4 : 3,
      orders_submit_time: order.time,
      confirm_time: order.time,
      use_time: 25,
      before_time: 10,
      before_money: 0.5,
      after_money: 0.3,
      top_money: 30,
      money1: 5,
      money2: 4.5,
      discount: 10,
      discount_money: 0,
      coupon_discount: order.coupon_lessen,
      activityDiscount: 0,
      VIPDiscount: 0,
      allDiscount: order.coupon_lessen,
      network_title: '',
      refund: { refund_refund_money: order.refund_money },
    })
  },
  '/freshmall/My/getOrdersDetail'(ask) {
    const order = orderOf(ask)
    if (!order) return gone()
    const { machine, order: info, line } = about(order, ask.world)
    return ok({
      ...info,
      discount: 10,
      machine,
      goods: [
        {
          detail_goods_cover: line.goods_cover,
          detail_goods_title: line.goods_title,
          detail_new_cost_price: line.cost_price,
          detail_goods_price: line.goods_price,
          detail_new_promo_price: line.promo_price,
          detail_new_member_price: line.member_price,
          detail_goods_num: 350,
          detail_channel_name: '01',
        },
      ],
    })
  },

  '/nomall/refund/get_order_list_test'(ask) {
    const { state, wd = '', star_time, end_time, result } = ask.fields
    const times = { ...(star_time && { begin_time: star_time }), ...(end_time && { end_time }) }
    const rows = ordersOf(ask.world).filter(
      order =>
        (!Number(state) || isAsked(order)) &&
        (!result || sameId(order.result, result)) &&
        order.out.includes(wd) &&
        within(order, { ...ask, fields: times }),
    )
    const asked = rows.filter(isAsked).length
    return {
      list: page(rows, ask).map(order => {
        const { machine, order: info } = about(order, ask.world)
        const { machine_code, machine_title, place_title } = machine
        return { ...info, machine_code, machine_title, place_title }
      }),
      count: { count: rows.length, refund_count: Number(ask.fields.page ?? 1) > 1 ? 0 : asked },
    }
  },
  '/nomall/refund/get_order_detail': detail,
  '/nomall/refund/refund': refund,
  '/nomall/refund/refuse_refund': change(() => ({ orders_state: 23 })),
  '/nomall/car/orderRefund': refund,
  '/nomall/car/userCancel': change(() => ({ orders_state: 30 })),
  '/nomall/car/accomplishAgentOrder': change(({ money }) => ({ orders_state: 20, pay_money: money })),
  '/nomall/refund/get_refund_set'({ fields, world }) {
    if (fields.refund_set === undefined) return { refund_set: world.refundLimit }
    world.refundLimit = Number(fields.refund_set)
    return ok()
  },
  '/freshmall/Userorder/noPayOrder': ({ world }) =>
    ok(
      world.unpaid.map(one => {
        const { machine, order } = about(one, world)
        return { ...machine, ...order }
      }),
    ),
  '/freshmall/userorder/saveOrder'({ fields, world }) {
    world.unpaid = world.unpaid.filter(one => !sameId(one.id, fields.orders_id))
    return ok()
  },
}
