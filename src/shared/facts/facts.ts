import { labelOf } from '@/language'

type Label = Parameters<typeof labelOf>[0]

/** Labels whose values are names. These can be very long, so `LabelValue` cuts them off. */
const names: readonly Label[] = [
  'consumptionRecord.memberNickname',
  'own.comOrdersDetail.communityName',
  'own.comOrdersDetail.managerName',
  'own.shareProfitSta.shareName',
  'own.vipDetail.memberLevel',
  'pages.goods.goodsName',
  'pages.machine.groupName',
  'pages.machine.machineName',
  'pages.machine.place',
  'pages.market.coupon',
  'pages.market.memberNickname',
  'pages.market.placeName',
  'pages.order.activity',
  'pages.order.idOrNickname',
  'pages.order.packageName',
  'pages.order.participateInActivities',
  'pages.order.promotionMemberNickname',
  'pages.order.userName',
  'pages.personal.nickname',
  'pages.refund.rechargePlan',
  'promotionRecord.inviterMemberNickname',
  'promotionRecord.promoterMemberNickname',
]

/** Labels and values for `LabelValue`. Omits rows that are false. */
export const facts = (...rows: (false | readonly [label: Label, value: unknown])[]) =>
  rows.flatMap(row =>
    row
      ? {
          label: labelOf(row[0]),
          value: String(row[1] ?? ''),
          main: row[0] === 'pages.order.payMoney',
          short: names.includes(row[0]),
        }
      : [],
  )
