// Communities: neighbourhoods with a shop that delivers.
import { aList } from './oddReplies'
import { data, post, put, read } from './operation'
import type { Amount, Id } from './records'

interface ProfitShare {
  share_title: string
  /** The JSON of a list with each account's `id` and its `rate` in percent. */
  share_content: string
}
export interface CommunityOrder {
  orders_out: string
  orders_time: string
  orders_pay_time: string
  orders_pay_money: Amount
  /**
   * If `orders_type` is 1, `orders_pay_type` tells how the order was paid: 1 through the messaging platform, 2 from the balance.
   */
  orders_type: number
  orders_pay_type: number
  discount_money: Amount
  orders_coupon_lessen: Amount
  coin_money: Amount
  active_discount: Amount
  member_money: Amount
  orders_carriage: Amount
  refund?: { refund_refund_money: Amount } | null
  network_title: string
  network_address: string
  orders_network_id: Id
  manage_name: string
  manage_mobile: string
  address?: { address_name: string; address_mobile: string } | null
  /** 4: delivered. */
  delivery_status: number
  active_title: string
  detail?: {
    goods_cover: string
    goods_title: string
    goods_num: number
    goods_price: Amount
    new_cost_price: Amount
    new_promo_price: Amount
    new_member_price: Amount
    /** 0: sold without a promotion. */
    active_id: Id
  }[]
  profit?: ProfitShare | null
  commission?: ProfitShare | null
}
export const courierOrderDetail = read(
  '/freshmall/My/networkOrderDetail',
  'orders_id',
  data<CommunityOrder>({ detail: aList }),
)
/** `network_out` is the community's number. */
export const getCommunityDetail = read(
  '/nomall/network/networkInfo',
  'agent_id network_id',
  data<{ network_out: string }>(),
)

// Unused from here on

// Communities, their goods, and goods for points.
/** Goods that members buy with points, and the communities that offer them. */
export interface IntegralPlan {
  goods: { goods_id: Id; integral: Amount; goods_stock: number; cost_price: Amount }[]
  list: { network_id: Id }[]
}
export const getIntegralPlanDetail = read(
  '/nomall/goods/integralPlanDetail',
  'plan_id',
  data<IntegralPlan>({ goods: aList, list: aList }),
)
/** `integral`, `goods_stock` and `goods_cost_price` each have one value per id in `goods_id`, joined by commas. */
export const editIntegralPlan = put(
  '/nomall/goods/integralPlanEdit',
  'plan_id agent_id title image= network_id goods_id integral goods_stock goods_cost_price type',
)
export const putCommunityGoods = post('/nomall/goods/putawayNG', 'agent_id network_id master_id')
export const putIntegralGoods = post('/nomall/goods/putawayNIG', 'agent_id network_id master_id integral')
export const getCommunityList = read('/nomall/network/network', 'agent_id page network_title pagesize')
export const changeCommunityMsg = post(
  '/nomall/network/networkSave',
  'agent_id network_id network_title network_address network_lat network_lng network_sort network_img manage_id delivery_type customer_id tips background source_id',
)
export const getCommunityGoods = read('/nomall/goods/networkGoods', 'agent_id network_id page pagesize')
export const changeCommunityGoods = post(
  '/nomall/goods/networkGoodsSave',
  'agent_id network_id network_goods_id goods_id goods_cost_price price goods_promotion_price goods_member_price goods_stock priority goods_limit',
)
export const delCommunityGoods = post('/nomall/goods/networkGoodsDelete', 'agent_id network_goods_id')
export const batchSetGoods = post('/nomall/goods/configNG', 'config')
export const getGoodsCommunity = read('/nomall/goods/getGoodsNetwork', 'master_id')
export const getIntegralGoods = read('/nomall/goods/networkIntegralGoods', 'agent_id network_id page pagesize')
export const changeIntegralGoods = post(
  '/nomall/goods/networkIntegralGoodsSave',
  'agent_id network_id ni_goods_id goods_id integral goods_stock goods_cost_price',
)
export const downIntegralGoods = post('/nomall/goods/networkIntegralGoodsDelete', 'agent_id ni_goods_id')
export const batchIntegralGoods = post('/nomall/goods/configNIG', 'config')
export const getIntegralPlan = read('/nomall/goods/integralPlan', 'agent_id type keyword=')
export const addIntegralPlan = post(
  '/nomall/goods/integralPlanCreate',
  'agent_id title image= network_id goods_id integral goods_stock goods_cost_price type',
)
export const deleteIntegralPlan = post('/nomall/goods/integralPlanDel', 'plan_id')

// A community's rules for points and coins, and its banner.
export const getIntegralRule = read('/nomall/network/getNetworkIntegral', 'network_id')
export const setIntegralRule = put(
  '/nomall/network/setNetworkIntegral',
  'network_id agent_id min_money presented_money presented_integral max_integral on_off',
)
export const getCoinRule = read('/nomall/network/getNetworkCoin', 'network_id')
export const setCoinRule = put(
  '/nomall/network/setNetworkCoin',
  'agent_id network_id on_off min_money presented_money presented_coin max_money use_min_money use_min_coin use_coin use_money use_max_money',
)
export const getBannerDetail = read('/nomall/network/banner', 'agent_id network_id')
export const saveBannerSetting = put(
  '/nomall/network/bannerSave',
  'agent_id network_id banner show_source_id show_img show_url show_url_type',
)

// Refunds, orders and couriers.
export const afterSalesOrders = read('/nomall/network/refundOrderList', 'agent_id type page search pagesize')
export const afterSalesDispose = post(
  '/nomall/network/refundDispose',
  'agent_id refund_id refund_type orders_refund_money dispose_mode',
)
export const changeDisposeOrders = post('/nomall/network/saveRefund', 'agent_id refund_id')
export const getUserOrders = read('/nomall/network/waitOrdersList', 'agent_id uid network_id page pagesize')
export const courierOrders = read(
  '/nomall/network/agentOrdersList',
  'agent_id orders_staff delivery_status page delivery_type allot staff_name allot_start allot_end search network_id pagesize type',
)
export const changeOrderStatus = put('/nomall/network/orderType', 'orders_id agent_id orders_staff delivery_status')
export const closeOrder = post('/nomall/network/closeOrder', 'agent_id orders_id')
export const setCourierStaff = put('/freshmall/networkOrder/orderDelivery', 'agent_id orders_id orders_staff')
/** `seach` is the server's spelling. */
export const getCourierList = read('/freshmall/networkorder/getStaff', 'agent_id seach page pagesize type')
export const getStaffDetail = read('/freshmall/networkorder/getStaffInfo', 'staff_id')
