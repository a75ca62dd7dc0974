/*
 * Answers requests about communities, their goods plans and their orders. An order's details are
 * put together on request: `orderDetails` turns a sale into machine, order and line, the machine
 * leads to the community, and the profit shares are looked up by community and by place. The
 * answers that edit or shelve goods confirm without changing anything.
 */
import { sameId } from '../../src/domain/records'
import { ok, refuse, type Answers } from '../answer'
import { restOf } from '../records/account'
import { orderDetails, ordersOf, savingsOf } from './sales'

/** Communities are neighbourhoods with a shop of their own. The server calls them `network`. */
export const communityAnswers: Answers = {
  '/nomall/goods/integralPlanDetail': ({ world }) =>
    ok({
      goods: world.goods.slice(0, 3).map(goods => ({
        goods_id: goods.master_id,
        integral: 100,
        goods_stock: 20,
        cost_price: goods.master_cost_price,
      })),
      list: world.communities.slice(0, 1),
    }),
  '/nomall/goods/integralPlanEdit': () => ok(),
  '/nomall/goods/putawayNG': () => ok(),
  '/nomall/goods/putawayNIG': () => ok(),
  '/freshmall/My/networkOrderDetail'({ fields, world }) {
    const row = ordersOf(world).find(order => sameId(order.id, fields.orders_id))
    if (!row) return refuse('This order doesn’t exist')
    const { machine, order, line } = orderDetails(row, world)
    // A machine without a matching community falls back to the first one. If there are no
    // communities at all, the fields taken from it stay undefined.
    const community = world.communities.find(one => one.network_id === machine.network_id) ?? world.communities[0]
    /** The profit share of a community (`type` 1) or a place (2). */
    const share = (type: number, of: number | undefined) => {
      const configs = world.shares.filter(one => one.type === type)
      // A community or place without a share of its own uses the first one of that type.
      const config = configs.find(one => one.of === of) ?? configs[0]
      // The entry with id 0 holds what `restOf` calculates and goes before the listed receivers.
      // `share_content` is a JSON text, but without any configuration both fields are undefined.
      const content = config && [{ id: 0, rate: restOf(config) }, ...config.detail]
      return { share_title: config?.share_title, share_content: JSON.stringify(content) }
    }
    // The fields below the spread replace those of `order`. `orders_pay_type` is 1 for even ids
    // and 2 for odd ones. `refund` is missing, not 0, if nothing was refunded.
    return ok({
      ...order,
      orders_type: 1,
      orders_pay_type: 1 + (row.id % 2),
      ...(row.refund_money && { refund: { refund_refund_money: row.refund_money } }),
      discount_money: 0,
      orders_coupon_lessen: row.coupon_lessen,
      active_discount: row.active_lessen,
      coin_money: 0,
      member_money: savingsOf(row).asMember,
      orders_carriage: 0,
      network_title: community?.network_title,
      network_address: '188 Harbor Road, Riverside',
      orders_network_id: community?.network_id,
      manage_name: 'Martin Wang',
      manage_mobile: '13800138000',
      address: { address_name: order.name, address_mobile: order.mobile },
      delivery_status: row.result === 2 ? 4 : 3,
      active_title: order.order_active_title,
      detail: [
        {
          goods_cover: line.goods_cover,
          goods_title: line.goods_title,
          goods_num: line.goods_num,
          goods_price: line.goods_price,
          new_cost_price: line.cost_price,
          new_promo_price: line.promo_price,
          new_member_price: line.member_price,
          active_id: row.active_id,
        },
      ],
      profit: share(1, community?.network_id),
      commission: share(2, machine.machine_place_id),
    })
  },
  '/nomall/network/networkInfo': ({ fields, world }) => {
    const community = world.communities.find(one => sameId(one.network_id, fields.network_id))
    return community ? ok(community) : refuse('This community doesn’t exist')
  },
}
