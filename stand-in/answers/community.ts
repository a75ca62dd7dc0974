import { sameId } from '../../src/domain/records'
import { ok, refuse, type Answers } from '../answer'
import { about, ordersOf } from './sales'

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
    if (!row) return refuse('订单不存在')
    const { order, line } = about(row, world)
    const [community] = world.communities
    return ok({
      ...order,
      discount_money: 0,
      orders_coupon_lessen: row.coupon_lessen,
      coin_money: 0,
      member_money: 0,
      orders_carriage: 0,
      network_title: community?.network_title,
      network_address: '滨江市中山路 188 号',
      orders_network_id: community?.network_id,
      manage_name: '王磊',
      manage_mobile: '13800138000',
      address: { address_name: order.name, address_mobile: order.mobile },
      delivery_status: 3,
      active_title: '',
      detail: [{ ...line, active_id: 0 }],
      profit: { share_title: world.shares[0]?.share_title, share_content: JSON.stringify([{ id: 12, rate: 20 }]) },
    })
  },
  '/nomall/network/networkInfo': ({ fields, world }) => {
    const community = world.communities.find(one => sameId(one.network_id, fields.network_id))
    return community ? ok(community) : refuse('社区不存在')
  },
}
