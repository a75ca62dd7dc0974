import { dayOf, getWeekStartAndEnd, openDay } from './dates'

/** Two moments, or two days, as texts that sort by time. */
export interface Range {
  first: string
  last: string
}

/** What is counted over: "yyyy-MM-dd hh:mm" in local time, the last minute in full. */
export interface Period extends Range {
  /** "other" stands for a range that the user set. */
  name: NamedPeriod | 'other'
}
export type NamedPeriod = 'today' | 'yesterday' | 'week' | 'month' | 'all'

/** The period that a name stands for now. All time has no bounds. */
export function periodOf(name: NamedPeriod, now = new Date()): Period {
  if (name === 'all') return { name, first: '', last: '' }
  const day = (month: number, date: number) => dayOf(new Date(now.getFullYear(), month, date))
  const month = now.getMonth()
  const today = day(month, now.getDate())
  const yesterday = day(month, now.getDate() - 1)
  const days: Record<typeof name, [first: string, last: string]> = {
    today: [today, today],
    yesterday: [yesterday, yesterday],
    week: getWeekStartAndEnd(today),
    month: [day(month, 1), day(month + 1, 0)],
  }
  const [first, last] = days[name]
  return { name, first: `${first} 00:00`, last: `${last} 23:59` }
}

/** What the period means by now: "today" moves on at midnight, the user's own range stays. */
export const byNow = (period: Period, now = new Date()): Period =>
  period.name === 'other' ? period : periodOf(period.name, now)

/** Whether one end, set to this moment, passes the other, which then goes along. What is open or not chosen is never passed. */
export const passes = (end: keyof Range, moment: string, other: string): boolean =>
  other !== '' && other !== openDay && (end === 'first' ? moment > other : moment < other)

/** The ends of a range that change when one is set: the other goes along when it is passed, to where that day begins or ends. */
export function changedEnds(range: Range, end: keyof Range, moment: string): Partial<Range> {
  const [other, bound] = end === 'first' ? (['last', ' 23:59'] as const) : (['first', ' 00:00'] as const)
  return { [end]: moment, ...(passes(end, moment, range[other]) && { [other]: moment.replace(/ .*/, bound) }) }
}

const minute = 60_000
/** By the clock on the wall, so that a month in which the clocks change is not longer than another. */
const onTheWall = (moment: string) => Date.parse(`${moment.replace(' ', 'T')}Z`)
/** Whether a range is longer than the 31 days that the server counts at once. */
export const isTooLong = ({ first, last }: Range): boolean =>
  onTheWall(last) + minute - onTheWall(first) > 31 * 24 * 60 * minute

/** The bounds to the second. */
const bounds = ({ first, last }: Range) => [`${first}:00`, `${last}:59`] as const

/** How the newer operations take a period. */
export function rangeForm(range: Range): { begin_time: string; end_time: string } {
  const [begin_time, end_time] = bounds(range)
  return { begin_time, end_time }
}

/** How the older ones take it: by a name or a number, and the times only of a period that has none. */
const older =
  <Type extends string | number>(types: Partial<Record<Period['name'], Type>>, other: Type, noTime: string) =>
  (period: Period): { type: Type; start_time: string; end_time: string } => {
    const type = types[period.name]
    const [start_time, end_time] = type === undefined ? bounds(period) : [noTime, noTime]
    return { type: type ?? other, start_time, end_time }
  }
export const typedForm = older(
  { today: 'today', week: 'week', month: 'month', all: 'all' },
  'other',
  '0000-00-00 00:00:00',
)
export const numberedForm = older({ today: 1, week: 2, month: 3, all: 0 }, 4, '')
