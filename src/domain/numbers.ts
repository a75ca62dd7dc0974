/**
 * Divides an amount by a unit, and cuts the result to tenths, or to a whole number if `whole`. But a 9 in the hundredths rounds
 * tenths up: 2.99 becomes 3, 2.98 becomes 2.9.
 */
export function mathTime(amount: number, unit: number, whole = false): number {
  if (!(unit > 0)) return 0
  // Rounds float errors away: 1.19 × 10 is 11.899999999999999.
  const tenths = Number(((amount / unit) * 10).toFixed(9))
  if (whole) return Math.trunc(Number((tenths / 10).toFixed(9)))
  const cut = Math.trunc(tenths)
  return (Number((tenths - cut).toFixed(9)) >= 0.9 ? cut + 1 : cut) / 10
}

/** The default capacity of a lane in a new lane template, by machine family. */
export const get_machine_template_capacity = (family: unknown): number =>
  new Map<unknown, number>([
    [10, 1],
    [15, 1],
    [18, 1],
    [16, 3],
  ]).get(family) ?? 5

/**
 * Parses a number that a user typed or the server sent, with a point or a comma. Undefined if invalid or ambiguous, such as
 * "1,000".
 */
export function typedNumber(text: unknown): number | undefined {
  if (typeof text === 'number') return Number.isFinite(text) ? text : undefined
  const plain = String(text).trim()
  if (/^[-+]?[1-9]\d{0,2},\d{3}$/.test(plain) || !/^[-+]?(\d+([.,]\d*)?|[.,]\d+)$/.test(plain)) return undefined
  return Number(plain.replace(',', '.'))
}

/** Lists numbers, and joins three or more successive ones to a range: "01–08, 12". */
export function inRuns(numbers: readonly string[]): string {
  const runs: string[][] = []
  for (const number of numbers) {
    const run = runs.at(-1)
    const last = run?.at(-1)
    const follows = last && /^\d+$/.test(last) && number === String(Number(last) + 1).padStart(last.length, '0')
    if (follows) run!.push(number)
    else runs.push([number])
  }
  return runs.flatMap(run => (run.length > 2 ? `${run[0]}–${run.at(-1)}` : run)).join(', ')
}
