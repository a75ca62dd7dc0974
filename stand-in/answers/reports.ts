// Tables to download: each link leads to what was asked for.
import { periodOf, rangeForm } from '../../src/domain/period'
import { list, ok, type Answers, type Ask } from '../answer'
import { revenueByDay, rechargesByPlan, salesByGoods, temperatures } from './figures'
import { couponCodes } from './marketing'
import { report } from './sales'

/** What a report holds, by its name. */
const reports = { revenueByDay, salesByGoods, rechargesByPlan, temperatures, couponCodes }
/** The link to a report leads to what was asked for. */
const linkTo = (name: keyof typeof reports, fields: Ask['fields']) => {
  const asked = Object.entries(fields).filter(([field, value]) => value && !/^(agent_id|account_|os$)/.test(field))
  return `${report}?${new URLSearchParams([['report', name], ...asked])}`
}
const exported =
  (name: keyof typeof reports): Answers[string] =>
  ({ fields }) =>
    ok({ url: linkTo(name, fields) })
/** A month's report; the month comes as 202405. */
const exportedMonth: Answers[string] = ({ origin, fields: { date = '', ...fields } }) => {
  const month = rangeForm(periodOf('month', new Date(Number(date.slice(0, 4)), Number(date.slice(4)) - 1)))
  return list(origin + linkTo('revenueByDay', { ...fields, ...month }))
}
const asTable = (rows: object[]) =>
  [Object.keys(rows[0] ?? {}), ...rows.map(row => Object.values(row) as unknown[])]
    .map(cells => cells.map(cell => `"${String(cell).replaceAll('"', '""')}"`).join())
    .join('\n')

export const reportAnswers: Answers = {
  [report]: ask => {
    const { report: name = '' } = ask.fields
    const rows = name in reports ? reports[name as keyof typeof reports](ask) : revenueByDay(ask)
    return new Response(`\uFEFF${asTable(rows)}`, { headers: { 'Content-Type': 'text/csv; charset=utf-8' } })
  },

  '/new_admin/order/export': exported('revenueByDay'),
  '/new_admin/good/export': exported('salesByGoods'),
  '/new_admin/recharge_order/export': exported('rechargesByPlan'),
  '/new_admin/machine/temp_export': exported('temperatures'),
  '/new_admin/coupon/load': exported('couponCodes'),
  '/nomall/tongji/exports': exportedMonth,
  '/nomall/tongji/networkExports': exportedMonth,
  '/nomall/tongji/networkProfitExports': exportedMonth,
}
