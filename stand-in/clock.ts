/** Formats a time as the server does, in local time. */
export const serverTime = (date: Date): string =>
  new Date(date.getTime() - date.getTimezoneOffset() * 60_000).toISOString().slice(0, 19).replace('T', ' ')
export const timeAgo = (minutes: number): string => serverTime(new Date(Date.now() - minutes * 60_000))
/**
 * With a `T` and no time zone, the text is parsed as local time, which is what `serverTime`
 * writes.
 */
export const after = (time: string, minutes: number): string =>
  serverTime(new Date(new Date(time.replace(' ', 'T')).getTime() + minutes * 60_000))

export function dayFromNow(days: number): string {
  const day = new Date()
  // `setDate` carries over the end of a month: 31 May plus 1 gives 1 June.
  day.setDate(day.getDate() + days)
  return serverTime(day).slice(0, 10)
}
export const never = '0000-00-00 00:00:00'
