import type { Amount } from '@/api/records'
import { minus, money2, times } from '@/domain/money'

/** The kinds of machines whose earnings can be paid out, by the server's numbers. Each has its own balance. */
export const payoutKinds = [
  { style: 1, title: 'machine.weighingCabinet' },
  { style: 2, title: 'machine.shareCarMachine' },
] as const
export type PayoutStyle = (typeof payoutKinds)[number]['style']

/** The fee in percent, from a rate per mille, and the amount that remains. The least fee is 0.01. */
export function payoutFee(amount: number, rate: Amount): { percent: number; received: number } {
  const fee = Math.max(0.01, Number(money2(times(times(amount, rate), 0.001))))
  return { percent: times(rate, 0.1), received: minus(amount, fee) }
}
