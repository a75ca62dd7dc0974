import { dayOf, openDay } from '@/domain/dates'
import { typedNumber } from '@/domain/numbers'
import type { TextKey } from '@/language'
import { byKind, byMeaning, byIds, inParts } from '@/shared/page/merges'

const allDay = { first: '00:00:00', last: '23:59:59' }

/** The weekdays, in the order in which they are sent. */
export const weekdays = [
  { value: '7', name: 'pages.advertisement.allWeek' },
  { value: '1', name: 'pages.advertisement.monday' },
  { value: '2', name: 'pages.advertisement.tuesday' },
  { value: '3', name: 'pages.advertisement.wednesday' },
  { value: '4', name: 'pages.advertisement.thursday' },
  { value: '5', name: 'pages.advertisement.friday' },
  { value: '6', name: 'pages.advertisement.saturday' },
  { value: '0', name: 'pages.advertisement.sunday' },
] as const satisfies readonly { value: string; name: TextKey }[]
export type Weekday = (typeof weekdays)[number]['value']
const everyDay = weekdays[0].value

/** The first and last day, or time of day. Both are kept while `limited` is off. An empty day means today. */
export interface Span {
  limited: boolean
  first: string
  last: string
}
/** A schedule in a form. */
export interface Schedule {
  days: Span
  times: Span
  weekdays: readonly Weekday[]
}
/** A stored schedule, with our names for its fields. The server's differ between promotions, ads and pushes. */
export interface StoredSchedule {
  /** "0000-00-00" leaves this end open. */
  firstDay: string
  lastDay: string
  /** "08:30:00", or only hours and minutes. */
  start: string
  end: string
  /** Weekdays, separated by commas. */
  cycle: string
}

/** Days without a limit. */
export const freeDays: Span = { limited: false, first: '', last: '' }
export const freeSchedule = (): Schedule => ({
  days: freeDays,
  times: { limited: false, first: '00:00', last: '00:00' },
  weekdays: [everyDay],
})

const isOpenDay = (day: string | null | undefined) => !day || day === openDay
const isDay = (text: unknown) => /^\d{4}-\d\d-\d\d/.test(String(text))
const isTime = (text: unknown) => /^\d\d:\d\d/.test(String(text))
/** Throws at texts that a form can't show, since a save would overwrite them. */
function assertAll(is: (text: unknown) => boolean, ...texts: string[]): void {
  const odd = texts.find(text => text && !is(text))
  if (odd !== undefined) throw new TypeError(`${odd} is no day or time`)
}

/** Reads stored days. A missing day leaves its end open. */
export function readDays(first: string, last: string): Span {
  assertAll(isDay, first, last)
  return isOpenDay(first) && isOpenDay(last)
    ? freeDays
    : { limited: true, first: first || openDay, last: last || openDay }
}
export const storedDays = ({ limited, first, last }: Span): [first: string, last: string] =>
  limited ? [first || dayOf(), last || dayOf()] : [openDay, openDay]
/** Whether the last day is before the first. */
export function endsBeforeStart(span: Span): boolean {
  const [first, last] = storedDays(span)
  return last !== openDay && first > last
}

const isAllDay = ({ start, end }: Pick<StoredSchedule, 'start' | 'end'>) =>
  (!start && !end) || (start === allDay.first && end === allDay.last)
const minute = (time: string) => (time || '00:00').slice(0, 5)
/** Cuts off the seconds if they are 00. With 23:59 instead of 23:59:59, a campaign would end a minute early. */
const exactly = (time: string) => (time?.endsWith(':00') ? minute(time) : time || minute(time))

export function readSchedule(stored: StoredSchedule): Schedule {
  assertAll(isTime, stored.start, stored.end)
  const chosen = String(stored.cycle ?? '').split(',')
  return {
    days: readDays(stored.firstDay, stored.lastDay),
    times: isAllDay(stored)
      ? freeSchedule().times
      : { limited: true, first: exactly(stored.start), last: exactly(stored.end) },
    weekdays: weekdays.flatMap(({ value }) => (chosen.includes(value) ? value : [])),
  }
}
export function storedSchedule({ days, times, weekdays: chosen }: Schedule): StoredSchedule {
  const [firstDay, lastDay] = storedDays(days)
  return {
    firstDay,
    lastDay,
    start: times.limited ? times.first : allDay.first,
    end: times.limited ? times.last : allDay.last,
    cycle: weekdays.flatMap(({ value }) => (chosen.includes(value) ? value : [])).join(','),
  }
}

/** Toggles a weekday. "Every day" excludes all others. */
export function toggleWeekday(chosen: readonly Weekday[], day: Weekday): readonly Weekday[] {
  if (chosen.includes(day)) return chosen.filter(other => other !== day)
  return day === everyDay ? [everyDay] : [...chosen, day]
}
/** Whether a day can't be selected because "every day" is. */
export const isWeekdayLocked = (chosen: readonly Weekday[], day: Weekday): boolean =>
  day !== everyDay && chosen.includes(everyDay)

/** The first error of a schedule, if any: its row, and the key of its message. */
export function scheduleFault({ days, times, weekdays: chosen }: Schedule) {
  if (endsBeforeStart(days)) return { at: 'days', text: 'pages.advertisement.dateTip' } as const
  if (times.limited && times.first >= times.last) return { at: 'times', text: 'own.laterTime' } as const
  return chosen.length ? undefined : ({ at: 'weekdays', text: 'pages.market.dateTimeTip' } as const)
}

/** Merges day by day, unless one of the two users has toggled "every day". */
const mergedWeekdays = byKind<Schedule['weekdays']>(days => days.includes(everyDay), byIds)
/** Merges both ends as one value. Without a limit they don't matter. */
export const mergedSpan = byMeaning<Span>(({ limited, first, last }) => limited && [first, last])
/** The merges for the `useForm` of a campaign. */
export const campaignMerges = {
  schedule: inParts<Schedule>({ days: mergedSpan, times: mergedSpan, weekdays: mergedWeekdays }),
  machines: byIds,
}

/** The priority of a stored record, by default 1. 0 is valid. */
export const readPriority = (stored: number | string | null): number => typedNumber(stored ?? '') ?? 1

/** When a campaign runs. `days` or `times` without a limit are undefined. */
export function runsWhen(stored: Omit<StoredSchedule, 'cycle'>) {
  const { firstDay, lastDay, start, end } = stored
  const day = (text: string) => (isOpenDay(text) || isDay(text) ? text || openDay : '–')
  const time = (text: string) => (!text || isTime(text) ? minute(text) : '–')
  return {
    days: isOpenDay(firstDay) && isOpenDay(lastDay) ? undefined : ([day(firstDay), day(lastDay)] as const),
    times: isAllDay(stored) ? undefined : ([time(start), time(end)] as const),
  }
}

/** The smallest free priority. */
export function firstFree(taken: readonly unknown[]): number {
  const used = new Set(taken.map(Number))
  let free = 1
  while (used.has(free)) free++
  return free
}
/** The server's message if another record has the same priority. */
export const priorityTaken = '验证失败：优先级重复'
