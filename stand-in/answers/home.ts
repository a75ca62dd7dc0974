/*
 * Answers with order totals in proportion to the requested days, and accepts binding codes of nine
 * digits.
 */
import { list, ok, refuse, type Answers } from '../answer'

export const homeAnswers: Answers = {
  '/new_admin/order/total'({ fields }) {
    // Counts both end days: 1st to 3rd gives 3.
    const days =
      1 + (Date.parse(fields.end_time!.slice(0, 10)) - Date.parse(fields.begin_time!.slice(0, 10))) / 86_400_000
    return list({ pay_money: 1284.5 * days, pay_orders: 96 * days, profit: 512.3 * days })
  },
  '/nomall/cardc/machine_check': () => refuse('没有即将到期的设备'),
  '/nomall/template/machine_bind': ({ fields }) => (/^\d{9}$/.test(fields.code ?? '') ? ok() : refuse('设备不存在')),
}
