/*
 * Checks formatting, week bounds and parsing of dates, all in local time.
 */
import { describe, expect, it } from 'vitest'
import { formatDate, getWeekStartAndEnd, localDay } from './dates'

describe('formatDate', () => {
  it.each([
    ['yyyy-MM-dd hh:mm', '2024-05-09 08:05'],
    ['yy/M/d h:m:s', '24/5/9 8:5:3'],
    ['yyyy-MM-dd 00:00', '2024-05-09 00:00'],
    ['1.2', '1.2'],
  ])('formats 9 May 2024, 08:05:03, by "%s" as "%s"', (pattern, text) =>
    expect(formatDate(new Date(2024, 4, 9, 8, 5, 3), pattern)).toBe(text),
  )
})

describe("getWeekStartAndEnd returns the week's Monday and Sunday", () => {
  // getDay() is 0 on a Sunday, which counts as 7 here. Otherwise 12 May would lead to Monday the
  // 13th instead of the 6th.
  it.each([
    ['for a Sunday', '2024-05-12', '2024-05-06', '2024-05-12'],
    ['for a Monday', '2024-05-06', '2024-05-06', '2024-05-12'],
    ['at the turn of a year', '2025-01-01', '2024-12-30', '2025-01-05'],
    ['for a day with a time', '2024-03-01 23:59:59', '2024-02-26', '2024-03-03'],
  ])('%s', (_, day, monday, sunday) => expect(getWeekStartAndEnd(day)).toEqual([monday, sunday]))
})

// Date turns 29 February 2023 into 1 March, so localDay compares month and day afterwards and
// returns undefined.
it.each([
  ['2024-02-29', 29],
  ['2024/3/1 23:59:59', 1],
  ['0000-00-00', undefined],
  ['0000-00-00 00:00:00', undefined],
  ['2023-02-29', undefined],
  ['', undefined],
])('the day of the month that localDay finds in "%s" is %s', (text, day) => expect(localDay(text)?.getDate()).toBe(day))
