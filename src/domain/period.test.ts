import { describe, expect, it } from 'vitest'
import {
  isTooLong,
  numberedPeriodFields,
  passesOtherEnd,
  periodOf,
  rangeFields,
  asOfNow,
  namedPeriodFields,
  type Period,
} from './period'

const noon = (day: string) => new Date(`${day}T12:00`)

describe('a named period', () => {
  it.each([
    ['today', '2024-05-12', '2024-05-12 00:00', '2024-05-12 23:59'],
    ['yesterday', '2024-03-01', '2024-02-29 00:00', '2024-02-29 23:59'],
    ['yesterday', '2025-01-01', '2024-12-31 00:00', '2024-12-31 23:59'],
    ['week', '2024-05-12', '2024-05-06 00:00', '2024-05-12 23:59'],
    ['week', '2024-05-13', '2024-05-13 00:00', '2024-05-19 23:59'],
    ['week', '2024-12-31', '2024-12-30 00:00', '2025-01-05 23:59'],
    ['month', '2024-02-10', '2024-02-01 00:00', '2024-02-29 23:59'],
    ['month', '2024-04-30', '2024-04-01 00:00', '2024-04-30 23:59'],
    ['month', '2024-12-31', '2024-12-01 00:00', '2024-12-31 23:59'],
  ] as const)('%s on %s runs from %s to %s', (name, day, first, last) =>
    expect(periodOf(name, noon(day))).toEqual({ name, first, last }),
  )

  it("changes at midnight, unlike the user's own range", () => {
    const today = periodOf('today', noon('2024-05-12'))
    expect(asOfNow(today, noon('2024-05-13')).first).toBe('2024-05-13 00:00')
    const own: Period = { ...today, name: 'other' }
    expect(asOfNow(own, noon('2024-05-13'))).toEqual(own)
  })
})

it.each([
  ['first', '2024-05-10', '2024-05-10', false],
  ['first', '2024-05-11', '2024-05-10', true],
  ['last', '2024-05-10', '2024-05-10', false],
  ['last', '2024-05-09', '2024-05-10', true],
  ['last', '2024-05-09', '', false],
  ['first', '2024-05-11', '0000-00-00', false],
] as const)('the %s day of a range, moved to %s, passes the other end "%s": %s', (end, day, other, passed) =>
  expect(passesOtherEnd(end, day, other)).toBe(passed),
)

describe('the limit of 31 days', () => {
  it.each([
    ['allows a whole month', '2024-05-01 00:00', '2024-05-31 23:59', false],
    ['rejects a minute more', '2024-05-01 00:00', '2024-06-01 00:00', true],
    ['allows 31 days from noon', '2024-05-01 12:00', '2024-06-01 11:59', false],
    ['allows 31 days, even if clocks are set back in between', '2024-10-01 00:00', '2024-10-31 23:59', false],
    ['rejects a minute more, even if clocks are set forward in between', '2024-03-15 00:00', '2024-04-15 00:00', true],
    ['allows a single minute', '2024-05-01 00:00', '2024-05-01 00:00', false],
  ])('%s', (_, first, last, tooLong) => expect(isTooLong({ first, last })).toBe(tooLong))
})

describe('the fields of a period', () => {
  const own: Period = { name: 'other', first: '2024-05-09 08:30', last: '2024-05-10 09:00' }
  const times = ['2024-05-09 08:30:00', '2024-05-10 09:00:59'] as const
  const never = '0000-00-00 00:00:00'

  it('are its ends in newer operations', () => expect(Object.values(rangeFields(own))).toEqual(times))

  it.each([
    ['today', ['today', never, never], [1, '', '']],
    ['week', ['week', never, never], [2, '', '']],
    ['month', ['month', never, never], [3, '', '']],
    ['all', ['all', never, never], [0, '', '']],
    ['other', ['other', ...times], [4, ...times]],
    ['yesterday', ['other', ...times], [4, ...times]],
  ] as const)('are a type and two times in older operations (period "%s")', (name, typed, numbered) => {
    expect(Object.values(namedPeriodFields({ ...own, name }))).toEqual(typed)
    expect(Object.values(numberedPeriodFields({ ...own, name }))).toEqual(numbered)
  })
})
