import { dayOf, getWeekStartAndEnd, openDay } from './dates'

/** Two moments or days, as texts that sort by time. */
export interface Range {
  first: string
  last: string
}

/** A period of statistics, including its last minute. Both ends are "yyyy-MM-dd hh:mm" in local time, or empty for "all". */
export interface Period extends Range {
  /** "other": a range that the user has set. */
  name: NamedPeriod | 'other'
}
export type NamedPeriod = 'today' | 'yesterday' | 'week' | 'month' | 'all'

/** The current period with this name. */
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

/** Updates a named period, since "today" changes at midnight. */
export const asOfNow = (period: Period, now = new Date()): Period =>
  period.name === 'other' ? period : periodOf(period.name, now)

/** Whether moving `end` to this moment would pass the `other` end. */
export const passesOtherEnd = (end: keyof Range, moment: string, other: string): boolean =>
  other !== '' && other !== openDay && (end === 'first' ? moment > other : moment < other)

/** The ends that change if the user moves `end` to `moment`. If `end` passes the other end, that one follows to the same day. */
export function changedEnds(range: Range, end: keyof Range, moment: string): Partial<Range> {
  const [other, bound] = end === 'first' ? (['last', ' 23:59'] as const) : (['first', ' 00:00'] as const)
  return { [end]: moment, ...(passesOtherEnd(end, moment, range[other]) && { [other]: moment.replace(/ .*/, bound) }) }
}

const minute = 60_000
/** Ignores daylight saving time, so that each day has 24 hours. */
const asUtc = (moment: string) => Date.parse(`${moment.replace(' ', 'T')}Z`)
/** Whether a range exceeds the server's limit of 31 days. */
export const isTooLong = ({ first, last }: Range): boolean =>
  asUtc(last) + minute - asUtc(first) > 31 * 24 * 60 * minute

const bounds = ({ first, last }: Range) => [`${first}:00`, `${last}:59`] as const

/** The fields of a period in newer server operations. */
export function rangeFields(range: Range): { begin_time: string; end_time: string } {
  const [begin_time, end_time] = bounds(range)
  return { begin_time, end_time }
}

/** The fields of a period in older server operations. A period without a type in `types` is sent as `other`, with its ends. */
const older =
  <Type extends string | number>(types: Partial<Record<Period['name'], Type>>, other: Type, noTime: string) =>
  (period: Period): { type: Type; start_time: string; end_time: string } => {
    const type = types[period.name]
    const [start_time, end_time] = type === undefined ? bounds(period) : [noTime, noTime]
    return { type: type ?? other, start_time, end_time }
  }
export const namedPeriodFields = older(
  { today: 'today', week: 'week', month: 'month', all: 'all' },
  'other',
  '0000-00-00 00:00:00',
)
export const numberedPeriodFields = older({ today: 1, week: 2, month: 3, all: 0 }, 4, '')
