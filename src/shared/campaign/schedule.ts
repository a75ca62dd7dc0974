import { dayOf, openDay } from '@/domain/dates'
import { typedNumber } from '@/domain/numbers'
import type { TextKey } from '@/language'
import { byKind, byMeaning, byMembers, inParts } from '@/shared/page/merges'

const allDay = { first: '00:00:00', last: '23:59:59' }

/** The weekdays in the order in which they are sent; the first stands for all others. */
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

/** First and last of days or times. While there is no limit, they wait for the user to want one. A day that is '' is today. */
export interface Span {
  limited: boolean
  first: string
  last: string
}
/** When something runs, as a form holds it. */
export interface Schedule {
  days: Span
  times: Span
  weekdays: readonly Weekday[]
}
/** The same as the server keeps it, which has a name of its own for each kind of record. */
export interface StoredSchedule {
  firstDay: string
  lastDay: string
  /** "08:30:00", or only hours and minutes. */
  start: string
  end: string
  /** Weekdays, joined by commas. */
  cycle: string
}

/** Limited to today, whenever that is, until the user picks other days. */
export const freeDays: Span = { limited: false, first: '', last: '' }
/** Runs always. */
export const freeSchedule = (): Schedule => ({
  days: freeDays,
  times: { limited: false, first: '00:00', last: '00:00' },
  weekdays: [everyDay],
})

const isOpenDay = (day: string | null | undefined) => !day || day === openDay
/** The server may send anything. */
const isDay = (text: unknown) => /^\d{4}-\d\d-\d\d/.test(String(text))
const isTime = (text: unknown) => /^\d\d:\d\d/.test(String(text))
/** What a form can't show was not read: saving it would put something else in its place. */
function assertAll(is: (text: unknown) => boolean, ...texts: string[]): void {
  const odd = texts.find(text => text && !is(text))
  if (odd !== undefined) throw new TypeError(`${odd} is no day or time`)
}

/** Without either day there is no limit; a single one that is missing stays open. */
export function readDays(first: string, last: string): Span {
  assertAll(isDay, first, last)
  return isOpenDay(first) && isOpenDay(last)
    ? freeDays
    : { limited: true, first: first || openDay, last: last || openDay }
}
export const storedDays = ({ limited, first, last }: Span): [first: string, last: string] =>
  limited ? [first || dayOf(), last || dayOf()] : [openDay, openDay]
/** Whether the last day comes before the first. */
export function areDaysTurned(span: Span): boolean {
  const [first, last] = storedDays(span)
  return last !== openDay && first > last
}

const isAllDay = ({ start, end }: Pick<StoredSchedule, 'start' | 'end'>) =>
  (!start && !end) || (start === allDay.first && end === allDay.last)
/** Hours and minutes of a stored time. */
const minute = (time: string) => (time || '00:00').slice(0, 5)
/** The same for a form, where seconds stay: what runs until 23:59:59 would else end a minute before the day does. */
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

/** After a box was turned: "every day" stands alone. */
export function turnWeekday(chosen: readonly Weekday[], day: Weekday): readonly Weekday[] {
  if (chosen.includes(day)) return chosen.filter(other => other !== day)
  return day === everyDay ? [everyDay] : [...chosen, day]
}
/** While every day is chosen, none can be chosen beside it. */
export const isWeekdayLocked = (chosen: readonly Weekday[], day: Weekday): boolean =>
  day !== everyDay && chosen.includes(everyDay)

/** What speaks against a schedule: the key of its text, and the row that it is about. */
export function scheduleFault({ days, times, weekdays: chosen }: Schedule) {
  if (areDaysTurned(days)) return { at: 'days', text: 'pages.advertisement.dateTip' } as const
  if (times.limited && times.first >= times.last) return { at: 'times', text: 'own.laterTime' } as const
  return chosen.length ? undefined : ({ at: 'weekdays', text: 'pages.market.dateTimeTip' } as const)
}

/** Each weekday by itself, unless one of the two has turned "every day". */
const mergedWeekdays = byKind<Schedule['weekdays']>(days => days.includes(everyDay), byMembers)
export const mergedSpan = byMeaning<Span>(({ limited, first, last }) => limited && [first, last])
/** For the `useForm` of what runs on machines: when it runs is days, times and weekdays. */
export const campaignMerges = {
  schedule: inParts<Schedule>({ days: mergedSpan, times: mergedSpan, weekdays: mergedWeekdays }),
  machines: byMembers,
}

/** The priority of a stored record; 0 is one, too. */
export const readPriority = (stored: number | string | null): number => typedNumber(stored ?? '') ?? 1

/** When something runs, in the parts that a list says of it; "–" for what is no day or no time. */
export function runsWhen(stored: Omit<StoredSchedule, 'cycle'>) {
  const { firstDay, lastDay, start, end } = stored
  const day = (text: string) => (isOpenDay(text) || isDay(text) ? text || openDay : '–')
  const time = (text: string) => (!text || isTime(text) ? minute(text) : '–')
  return {
    days: isOpenDay(firstDay) && isOpenDay(lastDay) ? undefined : ([day(firstDay), day(lastDay)] as const),
    times: isAllDay(stored) ? undefined : ([time(start), time(end)] as const),
  }
}

/** The smallest priority that is not taken. */
export function firstFree(taken: readonly unknown[]): number {
  const used = new Set(taken.map(Number))
  let free = 1
  while (used.has(free)) free++
  return free
}
/** By these words the server refuses a priority that another one has. */
export const priorityTaken = '验证失败：优先级重复'
