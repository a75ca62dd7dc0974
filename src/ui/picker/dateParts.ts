const two = (part: number) => String(part).padStart(2, '0')

const parts = ['year', 'month', 'day', 'hour', 'minute', 'second'] as const
type Part = (typeof parts)[number]
/** A moment in local time, by its parts. */
export type Moment = Record<Part, number>

/** The parts that each kind of date picker shows. */
const shown = {
  year: ['year'],
  month: ['year', 'month'],
  date: ['year', 'month', 'day'],
  dateTime: parts,
  dateMinute: ['year', 'month', 'day', 'hour', 'minute'],
  time: ['hour', 'minute', 'second'],
  minute: ['hour', 'minute'],
  hour: ['hour'],
} satisfies Record<string, readonly Part[]>
export type DateKind = keyof typeof shown
export const partsOf = (kind: DateKind): readonly Part[] => shown[kind]

/** The separator before each part. */
const separators: Record<Part, string> = { year: '', month: '-', day: '-', hour: ' ', minute: ':', second: ':' }

/** The first and last selectable moment. */
export interface Limits {
  first: Moment
  last: Moment
}

/** The first and last number of a part's column. A limit only applies if `moment` equals it in all larger parts. */
export function boundsOf(part: Part, moment: Moment, { first, last }: Limits): [first: number, last: number] {
  const [least, most] = numbersOf(part, moment)
  const isAt = (limit: Moment) => parts.slice(0, parts.indexOf(part)).every(above => moment[above] === limit[above])
  return [isAt(first) ? first[part] : least, isAt(last) ? last[part] : most]
}
/** The possible numbers of a part. */
function numbersOf(part: Part, { year, month }: Moment): [first: number, last: number] {
  if (part === 'year') return [1000, 9999]
  if (part === 'month') return [1, 12]
  if (part === 'day') return [1, new Date(year, month, 0).getDate()]
  return [0, part === 'hour' ? 23 : 59]
}

/** Parses a date or time. Takes missing and impossible parts from the current time. May return February 31: see `withinMonth`. */
export function readMoment(text: string, kind: DateKind): Moment {
  const now = new Date()
  const moment: Moment = {
    year: now.getFullYear(),
    month: now.getMonth() + 1,
    day: now.getDate(),
    hour: now.getHours(),
    minute: now.getMinutes(),
    second: now.getSeconds(),
  }
  const [date = '', time = ''] = partsOf(kind).includes('year') ? text.split(' ') : ['', text]
  const given = [...date.split('-').concat('', '').slice(0, 3), ...time.split(':')]
  parts.forEach((part, i) => {
    const number = Number(given[i] || NaN)
    const [first, last] = part === 'day' ? [1, 31] : numbersOf(part, moment)
    if (Number.isInteger(number) && number >= first && number <= last) moment[part] = number
  })
  return moment
}

/** The default limits: from 1970 until ten years from now, but always including the given year. */
export function usualLimits({ year }: Moment): Limits {
  return {
    first: { year: Math.min(1970, year), month: 1, day: 1, hour: 0, minute: 0, second: 0 },
    last: { year: Math.max(new Date().getFullYear() + 10, year), month: 12, day: 31, hour: 23, minute: 59, second: 59 },
  }
}

/** The moment, or the nearer limit if it lies outside. */
export const withinLimits = (moment: Moment, { first, last }: Limits, kind: DateKind): Moment => {
  const text = writeMoment(moment, kind)
  if (text < writeMoment(first, kind)) return first
  return text > writeMoment(last, kind) ? last : moment
}

/** Replaces a day that the month lacks by the month's last day. */
export const withinMonth = (moment: Moment): Moment => ({
  ...moment,
  day: Math.min(moment.day, numbersOf('day', moment)[1]),
})

/** Formats a moment, as `readMoment` parses it. */
export const writeMoment = (moment: Moment, kind: DateKind): string =>
  partsOf(kind)
    .map((part, i) => (i ? separators[part] : '') + two(moment[part]))
    .join('')
