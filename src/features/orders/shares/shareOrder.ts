/*
 * Turns two kinds of order into the one shape that the page of a shared order shows. `ofCommunity`
 * reads a community shop's order as the server sends it, while `ofMachine` takes an `Order`
 * already read by `readOrder` and splits it into sales and rides. Both build their rows with
 * `facts` and fill the same `ShareOrder`, and `goodsFacts` gives the goods of both kinds of sale
 * the same rows. Parts that an order can't supply, such as a ride's profit and share, are left
 * out.
 */
import type { CommunityOrder } from '@/api/community'
import type { Amount, Id } from '@/api/records'
import { parsed } from '@/api/request'
import { minus, plus, calculateIfKnown } from '@/domain/money'
import { goodsTotal, shippedCount } from '@/domain/orders'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { agent } from '@/session/agent'
import { knownPrice, price } from '@/shared/currency'
import { facts } from '@/shared/facts/facts'
import { priceFacts, shippedOf } from '@/shared/orders/lineFacts'
import { machineFacts, rentalFacts, totalFee } from '@/shared/orders/orderFacts'
import type { Order } from '@/shared/orders/readOrder'
import { grantedRefund } from '../refunds/refundRules'

type Facts = ReturnType<typeof facts>

/** An order as `ShareOrderPage` shows it. */
export interface ShareOrder {
  paid: Amount
  /**
   * What was refunded on a community's order, or what `grantedRefund` yields for a machine's
   * order.
   */
  refund: Amount
  /** If missing, the page takes it from its address. */
  profit?: Amount
  /** How `paid` was calculated. */
  payment: Facts
  information: Facts
  /** The share's name, and the rate of the signed-in account in percent. */
  share?: { title: string; rate?: Amount }
  goods: { cover: string; rows: Facts }[]
}

/** The rate of the signed-in account, from the JSON of a share. */
function rateOf(content: string): Amount {
  // For `[{"id":12,"rate":10},{"id":7,"rate":90}]` and account 7 the result is 90. Content that
  // isn't a list, a list without this account and an entry without a rate all give 0.
  const entries = parsed(content)
  if (!Array.isArray(entries)) return 0
  const own = (entries as { id?: Id; rate?: Amount }[]).find(({ id }) => sameId(id, agent.agent_info.account_id))
  return own?.rate ?? 0
}

/**
 * A missing quantity is shown as 0, but `shippedOf` receives it unchanged.
 */
const goodsFacts = (goods: Parameters<typeof priceFacts>[0], ordered: Amount | undefined, shipped: number) => [
  ...priceFacts(goods),
  ...facts(['pages.market.goodsNum', ordered || 0], ['pages.market.shipmentStatus', shippedOf(shipped, ordered)]),
]

function payWayOf({ orders_type, orders_pay_type }: CommunityOrder) {
  const ways = { 1: 'payTypes.wechatPay', 2: 'payTypes.balancePay' } as const
  // The codes apply to orders of type 1 only. Another type gives `false` and an unlisted code
  // gives `undefined`, and both end in the text for other payments.
  const way = Number(orders_type) === 1 && ways[Number(orders_pay_type) as keyof typeof ways]
  return t(way || 'own.comOrdersDetail.otherPay')
}

/** An order of a community's shop. `kind`: 1 with a profit share, 2 with a commission. */
export function ofCommunity(order: CommunityOrder, kind: number, communityNumber: string): ShareOrder {
  // An order without `detail` is treated as one without goods, so the sums and the list below need
  // no further test.
  const lines = order.detail ?? []
  const goodsMoney = goodsTotal(...lines.map(line => [line.goods_price, line.goods_num] as const))
  // A missing freight counts as 0. The total discount below is this full price minus the payment,
  // not the sum of the single discounts: 3 goods at 1.10 and a freight of 2.00 make 5.30, so a
  // payment of 5.00 leaves 0.30.
  const full = calculateIfKnown(plus, goodsMoney, order.orders_carriage || 0)
  // A `kind` other than 1 or 2, or an order without the matching record, gives `undefined`, and
  // the result then has no `share`.
  const config = { 1: order.profit, 2: order.commission }[kind]
  // The status belongs to the whole order, so its lines are delivered together: a line of 3 shows
  // 3 of 3 at status 4, and 0 of 3 at any other.
  const isDelivered = Number(order.delivery_status) === 4
  return {
    paid: order.orders_pay_money,
    refund: order.refund?.refund_refund_money ?? 0,
    payment: facts(
      ['pages.market.goodsNum', `x${plus(...lines.map(line => line.goods_num))}`],
      ['own.comOrdersDetail.goodsMoney', knownPrice(goodsMoney)],
      ['pages.order.discount', price(order.discount_money)],
      ['pages.order.couponDiscount', price(order.orders_coupon_lessen)],
      ['own.comOrdersDetail.coinDiscount', price(order.coin_money)],
      ['pages.order.activityDiscount', price(order.active_discount)],
      ['pages.order.VIPDiscount1', price(order.member_money)],
      ['pages.order.allDiscount', knownPrice(calculateIfKnown(minus, full, order.orders_pay_money))],
      ['own.comOrdersDetail.freight', price(order.orders_carriage)],
      ['pages.order.realPay', price(order.orders_pay_money)],
    ),
    information: facts(
      ['common.orderNum', order.orders_out],
      ['common.createdTime', order.orders_time],
      ['pages.order.payTime', order.orders_pay_time],
      ['pages.order.payWay', payWayOf(order)],
      ['own.comOrdersDetail.communityID', communityNumber],
      ['own.comOrdersDetail.communityName', order.network_title],
      ['pages.message.communityAddress', order.network_address],
      ['own.comOrdersDetail.managerName', order.manage_name],
      ['own.comOrdersDetail.managerPhone', order.manage_mobile],
      ['pages.order.userName', order.address?.address_name],
      ['pages.order.userPhone', order.address?.address_mobile],
    ),
    ...(config && { share: { title: config.share_title, rate: rateOf(config.share_content) } }),
    goods: lines.map(line => ({
      cover: line.goods_cover,
      rows: [
        ...goodsFacts(
          {
            goods_title: line.goods_title,
            cost_price: line.new_cost_price,
            goods_price: line.goods_price,
            promo_price: line.new_promo_price,
            member_price: line.new_member_price,
          },
          line.goods_num,
          isDelivered ? Number(line.goods_num) : 0,
        ),
        ...facts(Number(line.active_id) > 0 && ['pages.order.activity', order.active_title]),
      ],
    })),
  }
}

/** A sale or a ride at a machine. */
export function ofMachine(order: Order): ShareOrder {
  const { ride } = order
  // The first line of a ride is its car. An order without lines leaves `car` undefined, and the
  // code below then adds nothing to the machine's code.
  const [car] = order.lines
  const common = {
    paid: order.paid,
    refund: grantedRefund(order),
    information: [
      ...facts(
        ['common.orderNum', order.number],
        ['common.createdTime', order.createdAt],
        ['pages.order.payTime', order.paidAt],
        ['pages.order.payWay', order.payWay],
        ['pages.order.userName', order.buyer.name],
        ['pages.order.userPhone', order.buyer.phone],
      ),
      // One machine controls several cars, so the car's number follows the machine's code.
      ...machineFacts(
        ride ? { machine: { ...order.machine, code: `${order.machine.code}${car?.detail_name ?? ''}` } } : order,
      ),
    ],
  }
  // A sale sets `profit` to 0 and has no payment rows, whereas a ride omits `profit` and `share`
  // and lists how its fee was made up.
  if (!ride)
    return {
      ...common,
      profit: 0,
      payment: [],
      share: { title: order.shareTitle },
      goods: order.lines.map((line, at) => {
        // Each line carries the prices of all lines in one comma-separated text, so a line picks
        // the entry at its own position: from '3.5,4.25' the second line takes '4.25'. A missing
        // text or a list that is too short gives ''.
        const own = (prices: string | undefined) => String(prices ?? '').split(',')[at] ?? ''
        return {
          cover: line.goods_cover,
          rows: goodsFacts(
            {
              goods_title: line.goods_title,
              cost_price: own(line.detail_new_cost_price),
              goods_price: own(line.detail_new_one_price),
              promo_price: own(line.detail_new_promo_price),
              member_price: own(line.detail_new_member_price),
            },
            line.detail_goods_num,
            shippedCount(order.family, line),
          ),
        }
      }),
    }
  // The time of payment is passed to `rentalFacts` as a separate argument, next to the ride
  // itself.
  return {
    ...common,
    payment: [
      ...rentalFacts(ride, ride.orders_pay_time),
      ...facts(
        ['pages.personal.totalFee', totalFee(ride)],
        ['pages.order.discount', price(ride.discount_money)],
        ['pages.order.couponDiscount', price(ride.orders_coupon_lessen)],
        ['pages.order.activityDiscount', price(ride.active_discount)],
        ['pages.order.VIPDiscount1', price(ride.member_money)],
        ['pages.order.allDiscount', price(ride.allDiscount)],
        ['pages.order.realPay', price(ride.orders_pay_money)],
      ),
    ],
    goods: order.lines.map(line => ({
      cover: line.goods_cover,
      rows: facts(['pages.goods.goodsName', line.goods_title]),
    })),
  }
}
