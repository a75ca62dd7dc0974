// Reports to download. The link to a report holds its filter.
import { periodOf, rangeFields } from '../../src/domain/period'
import { list, ok, type Answers, type Context } from '../answer'
import { revenueByDay, rechargesByPlan, salesByGoods, temperatures } from './figures'
import { couponCodes } from './marketing'
import { reportPath } from './sales'
import { salesOfShares } from './shares'

/** A report's rows, and the titles of the fields that it shows. */
const table = <Row extends object>(rows: (context: Context) => Row[], columns: { [Field in keyof Row]?: string }) => ({
  titles: Object.values(columns),
  // Values are read in the key order of `columns`, which is also the order of `titles`, so each
  // value lands under its own title. A field that `columns` doesn't name stays out of the report.
  rows: (context: Context) => rows(context).map(row => Object.keys(columns).map(field => row[field as keyof Row])),
})
const shared = {
  time: 'Time',
  out: 'Order number',
  share_title: 'Profit share',
  pay_money: 'Revenue',
  profit: 'Total profit',
  part: 'Share of the profit',
}
/**
 * The keys are the names that `linkTo` writes into a link's `report` field. A link whose name
 * isn't a key here gets the report by day.
 */
const reports = {
  revenueByDay: table(revenueByDay, {
    pay_date: 'Date',
    pay_money: 'Revenue',
    pay_orders: 'Paid orders',
    success_goods_number: 'Units sold',
    member_pay_money: 'Member payments',
    expend_pay_money: 'Credit used',
    coupon_pay_money: 'Coupon deductions',
    online_refund_money: 'Refunds',
    profit: 'Profit',
    increase_member: 'New members',
    spread_member: 'Invited members',
  }),
  salesByGoods: table(salesByGoods, {
    goods_title: 'Product',
    pay_goods_number: 'Units ordered',
    pay_money: 'Revenue',
    profit: 'Profit',
  }),
  rechargesByPlan: table(rechargesByPlan, {
    recharge_title: 'Plan',
    recharge_money: 'Price',
    recharge_free: 'Credited',
    recharge_number: 'Orders',
    recharge_pay_number: 'Paid orders',
    total_pay_money: 'Revenue',
    total_recharge_money: 'Total credited',
  }),
  temperatures: table(temperatures, { machine_code: 'Machine', time: 'Time', temperature: 'Temperature in °C' }),
  couponCodes: table(couponCodes, { coupon: 'Coupon', code: 'Code' }),
  salesOfPlaces: table(salesOfShares(2), shared),
  salesOfCommunities: table(salesOfShares(1), shared),
}
const linkTo = (name: keyof typeof reports, fields: Context['fields']) => {
  // Empty values and zeros mean no filter, so they stay out of the link: `{ agent_id: '7',
  // machine_id: '0', begin_time: '2024-05-01' }` leaves only `begin_time`. `account_id` stays,
  // since the share reports need it to find the account's rate.
  const asked = Object.entries(fields).filter(
    ([field, value]) => value && value !== '0' && !/^(agent_id|account_level|os)$/.test(field),
  )
  return `${reportPath}?${new URLSearchParams([['report', name], ...asked])}`
}
const exported =
  (name: keyof typeof reports): Answers[string] =>
  ({ fields }) =>
    ok({ url: linkTo(name, fields) })
/** Exports a month's report. `date` is a month such as 202405. */
const exportedMonth =
  (name: keyof typeof reports): Answers[string] =>
  ({ origin, fields: { date = '', ...fields } }) => {
    // For 202405 the slices give 2024 and 05. `Date` counts months from 0, so 5 - 1 = 4 stands for
    // May.
    const month = rangeFields(periodOf('month', new Date(Number(date.slice(0, 4)), Number(date.slice(4)) - 1)))
    // `month` comes last so that its range wins over fields of the same name in the request.
    return list(origin + linkTo(name, { ...fields, ...month }))
  }

/** Quotes a cell. An apostrophe keeps spreadsheets from running a text as a formula. Negative amounts stay numbers. */
function cell(value: unknown): string {
  const text = String(value)
  // `-12.50` is a plain number and stays as it is, while `-2+3`, `=A1` and a text with spaces
  // before its `=` get the apostrophe.
  const isFormula = /^\s*([=+@]|-(?!\d+(\.\d+)?$))/.test(text)
  return `"${isFormula ? "'" : ''}${text.replaceAll('"', '""')}"`
}

export const reportAnswers: Answers = {
  [reportPath]: context => {
    const { report: name = '' } = context.fields
    // `hasOwn` ignores inherited names such as `constructor`, which a plain lookup would find.
    const { titles, rows } = reports[Object.hasOwn(reports, name) ? (name as keyof typeof reports) : 'revenueByDay']
    const lines = [titles, ...rows(context)].map(cells => cells.map(cell).join())
    // The byte order mark lets spreadsheets recognise UTF-8. Without it, some would garble
    // characters such as °.
    return new Response(`\uFEFF${lines.join('\n')}`, { headers: { 'Content-Type': 'text/csv; charset=utf-8' } })
  },

  '/new_admin/order/export': exported('revenueByDay'),
  '/new_admin/good/export': exported('salesByGoods'),
  '/new_admin/recharge_order/export': exported('rechargesByPlan'),
  '/new_admin/machine/temp_export': exported('temperatures'),
  '/new_admin/coupon/load': exported('couponCodes'),
  '/nomall/tongji/exports'(context) {
    if (context.fields.etype !== '1') return exportedMonth('revenueByDay')(context)
    // `machine_place_id` holds the id of a profit share here.
    const { machine_place_id: share_id = '', ...fields } = context.fields
    // Passed on as `share_id`, where `sharesIn` looks for it. Under its old name, `matchesFilter`
    // would read it as the id of a place.
    return exportedMonth('salesOfPlaces')({ ...context, fields: { ...fields, share_id } })
  },
  '/nomall/tongji/networkExports': exportedMonth('revenueByDay'),
  '/nomall/tongji/networkProfitExports': exportedMonth('salesOfCommunities'),
}
