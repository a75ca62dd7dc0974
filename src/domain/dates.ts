const two = (part: number) => String(part).padStart(2, '0')

/** The first run of each letter (y M d h m s) becomes that part of the date, in local time. */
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

/** A day as it is stored and asked for; today when none is given. */
export const dayOf = (date = new Date()): string => formatDate(date, 'yyyy-MM-dd')

/** Stands for a day that sets no limit. */
export const openDay = '0000-00-00'

/** A day that is stored as eight digits, as people read it: "20240509" is "2024-05-09". Anything else stays as it is. */
export const shownDay = (stored: string): string => stored.replace(/^(\d{4})(\d{2})(\d{2})$/, '$1-$2-$3')

/**
 * The local day that a "yyyy-MM-dd" text names; a time behind it does not count. Undefined for a text that names none, such
 * as "0000-00-00", which stands for "no limit".
 */
export function localDay(text: string): Date | undefined {
  const [, year = 0, month = 0, day = 0] = (/^(\d{4})[-/](\d{1,2})[-/](\d{1,2})/.exec(text) ?? []).map(Number)
  const date = new Date(year, month - 1, day)
  return year && date.getMonth() === month - 1 && date.getDate() === day ? date : undefined
}

/** The Monday and the Sunday of the week that holds the date (today when none is given). */
export function getWeekStartAndEnd(text = ''): [string, string] {
  const date = localDay(text) ?? new Date()
  const weekday = date.getDay() || 7
  const dayOfWeek = (n: number) => dayOf(new Date(date.getFullYear(), date.getMonth(), date.getDate() - weekday + n))
  return [dayOfWeek(1), dayOfWeek(7)]
}
