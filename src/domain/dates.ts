const two = (part: number) => String(part).padStart(2, '0')

/** Formats a date in local time, by a pattern such as 'yyyy-MM-dd hh:mm:ss'. A single letter adds no leading zero. */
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

/** A day as "yyyy-MM-dd". Default: today. */
export const dayOf = (date = new Date()): string => formatDate(date, 'yyyy-MM-dd')

/** Stored as a period's first or last day if the period is open at that end. */
export const openDay = '0000-00-00'

/** Adds the dashes to a day that is stored as "20240509". */
export const shownDay = (stored: string): string => stored.replace(/^(\d{4})(\d{2})(\d{2})$/, '$1-$2-$3')

/** Parses the day at the start of a text: "yyyy-MM-dd" or "yyyy/M/d". Undefined if that doesn't exist. */
export function localDay(text: string): Date | undefined {
  const [, year = 0, month = 0, day = 0] = (/^(\d{4})[-/](\d{1,2})[-/](\d{1,2})/.exec(text) ?? []).map(Number)
  const date = new Date(year, month - 1, day)
  return year && date.getMonth() === month - 1 && date.getDate() === day ? date : undefined
}

/** The Monday and Sunday of a day's week. Default: this week. */
export function getWeekStartAndEnd(day = ''): [string, string] {
  const date = localDay(day) ?? new Date()
  const weekday = date.getDay() || 7
  const dayOfWeek = (n: number) => dayOf(new Date(date.getFullYear(), date.getMonth(), date.getDate() - weekday + n))
  return [dayOfWeek(1), dayOfWeek(7)]
}
