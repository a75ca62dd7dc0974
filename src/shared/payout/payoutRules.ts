import type { Amount } from '@/api/records'
import { minus, money2, times } from '@/domain/money'

/** The kinds of machines whose earnings can be paid out. `style` is the server's number. */
export const payoutKinds = [
  { style: 1, title: 'machine.weighingCabinet' },
  { style: 2, title: 'machine.shareCarMachine' },
] as const
export type PayoutStyle = (typeof payoutKinds)[number]['style']

/** The fee's rate in percent, and the amount left after the fee. `rate` is per mille. The fee is at least 0.01. */
export function payoutFee(amount: number, rate: Amount): { percent: number; received: number } {
  const fee = Math.max(0.01, Number(money2(times(times(amount, rate), 0.001))))
  return { percent: times(rate, 0.1), received: minus(amount, fee) }
}
