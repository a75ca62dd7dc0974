/**
 * How many units an amount holds. Whole: cut. Otherwise cut to tenths, and up by a tenth only when at least nine
 * hundredths are cut off: 2.995 is 3.0, 2.98 is 2.9.
 */
export function mathTime(amount: number, unit: number, whole = false): number {
  if (!(unit > 0)) return 0
  // 1.19 × 10 is 11.899999999999999 in binary: nine decimals are more than any amount has.
  const tenths = Number(((amount / unit) * 10).toFixed(9))
  if (whole) return Math.trunc(Number((tenths / 10).toFixed(9)))
  const cut = Math.trunc(tenths)
  return (Number((tenths - cut).toFixed(9)) >= 0.9 ? cut + 1 : cut) / 10
}

/** What a lane of a new lane template holds, by machine family. */
export const get_machine_template_capacity = (family: unknown): number =>
  new Map<unknown, number>([
    [10, 1],
    [15, 1],
    [18, 1],
    [16, 3],
  ]).get(family) ?? 5

/**
 * The number that a user typed or the server sent, with a point or a comma; undefined when it is none. "1,000" may be a thousand
 * or one: nobody guesses.
 */
export function typedNumber(text: unknown): number | undefined {
  if (typeof text === 'number') return Number.isFinite(text) ? text : undefined
  const plain = String(text).trim()
  if (/^[-+]?[1-9]\d{0,2},\d{3}$/.test(plain) || !/^[-+]?(\d+([.,]\d*)?|[.,]\d+)$/.test(plain)) return undefined
  return Number(plain.replace(',', '.'))
}

/** An amount, a text or a moment that the server sent, to be shown: what is missing is a dash, not a 0, "null" or "0000-00-00". */
export const figure = (value: unknown): string =>
  value === null || value === undefined || Number.isNaN(value) || /^(0000-00-00.*)?$/.test(String(value))
    ? '–'
    : String(value)

/** Numbers as people write many of them: "01–08, 12". Those that follow one another are named by the first and the last. */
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
