import { dayOf } from '@/domain/dates'

/** The day of the first bill. */
const firstOfAll = '2019-12-25'

/** The days whose bills can be loaded: about a month, up to yesterday or, if `withToday`, today. */
export function billDays({ withToday }: { withToday: boolean }, now = new Date()): { first: string; last: string } {
  const [year, month, day] = [now.getFullYear(), now.getMonth(), now.getDate()]
  const lastOfMonthBefore = new Date(year, month, 0).getDate()
  const first = dayOf(new Date(year, month - 1, Math.min(day, lastOfMonthBefore)))
  return {
    first: first > firstOfAll ? first : firstOfAll,
    last: dayOf(new Date(year, month, day - (withToday ? 0 : 1))),
  }
}
