const two = (part: number) => String(part).padStart(2, '0')

/** Replaces the first run of each letter (y M d h m s) by that part of the date, in local time. */
export function formatDate(date: Date, pattern: string): string {
  const parts: [RegExp, number][] = [
    [/M+/, date.getMonth() + 1],
    [/d+/, date.getDate()],
    [/h+/, date.getHours()],
    [/m+/, date.getMinutes()],
    [/s+/, date.getSeconds()],
  ]
  return parts.reduce(
    (text, [run, part]) => text.replace(run, letters => (letters.length > 1 ? two(part) : String(part))),
    pattern.replace(/y+/, letters => String(date.getFullYear()).slice(-Math.min(letters.length, 4))),
  )
}

/** A day as the server stores it. Default: today. */
export const dayOf = (date = new Date()): string => formatDate(date, 'yyyy-MM-dd')

/** Stored in place of a day for "no limit". */
export const openDay = '0000-00-00'

/** Formats a stored day: "20240509" becomes "2024-05-09". Leaves other texts unchanged. */
export const shownDay = (stored: string): string => stored.replace(/^(\d{4})(\d{2})(\d{2})$/, '$1-$2-$3')

/** Parses the day of a "yyyy-MM-dd" text, which may include a time. Undefined if it isn't a day, such as "0000-00-00". */
export function localDay(text: string): Date | undefined {
  const [, year = 0, month = 0, day = 0] = (/^(\d{4})[-/](\d{1,2})[-/](\d{1,2})/.exec(text) ?? []).map(Number)
  const date = new Date(year, month - 1, day)
  return year && date.getMonth() === month - 1 && date.getDate() === day ? date : undefined
}

/** The Monday and Sunday of the date's week. Default: this week. */
export function getWeekStartAndEnd(text = ''): [string, string] {
  const date = localDay(text) ?? new Date()
  const weekday = date.getDay() || 7
  const dayOfWeek = (n: number) => dayOf(new Date(date.getFullYear(), date.getMonth(), date.getDate() - weekday + n))
  return [dayOfWeek(1), dayOfWeek(7)]
}
