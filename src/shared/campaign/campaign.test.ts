/*
 * Pins down how a campaign's schedule is read from the server's fields, edited, checked, merged,
 * put into words and sent back, and which priority and change of state are offered. The functions
 * are called directly, without a page. The schedules start from `always` or `freeSchedule()`,
 * which have no limits, and override only the fields that a case is about.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { setLocale } from '@/language'
import {
  campaignMerges,
  firstFree,
  freeSchedule,
  isWeekdayLocked,
  readSchedule,
  scheduleFault,
  storedDays,
  storedSchedule,
  toggleWeekday,
  type Schedule,
  type StoredSchedule,
  type Weekday,
} from './schedule'
import { nextState } from './states'
import { validity } from './validity'

/** A stored schedule without limits. Weekday 7 means every day, 0 is Sunday. */
const always = { firstDay: '0000-00-00', lastDay: '0000-00-00', start: '00:00:00', end: '23:59:59', cycle: '7' }
const summer = { firstDay: '2026-06-01', lastDay: '2026-08-31' }

// The third element holds the fields that come back in another form. `exactly` shortens 08:30:00
// to 08:30 but keeps 23:59:59, so the end of the day doesn't move. Weekdays are sent in the order
// of the `weekdays` list, where Sunday is last, so 0,1 becomes 1,0.
it.each<[string, Partial<StoredSchedule>, Partial<StoredSchedule>?]>([
  ['always', {}],
  ['some days', summer],
  ['mornings', { start: '08:30:00', end: '11:00:00' }, { start: '08:30', end: '11:00' }],
  ['from eight until the end of the day', { start: '08:00:00' }, { start: '08:00' }],
  ['Monday, Wednesday and Sunday', { cycle: '1,3,0' }],
  ['Sunday, stored before Monday', { cycle: '0,1' }, { cycle: '1,0' }],
  ['an open end', { ...summer, lastDay: '0000-00-00' }],
])('sends a stored schedule back with the same meaning: %s', (_, stored, sent = {}) => {
  expect(storedSchedule(readSchedule({ ...always, ...stored }))).toEqual({ ...always, ...stored, ...sent })
})

it('stores the current day if the user limits the days but picks none', () => {
  const { days } = readSchedule(always)
  // Only `Date` is faked, to fix what today is. The time names no zone, so it is taken as local
  // time.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2099-06-01T08:00') })
  expect(storedDays({ ...days, limited: true })).toEqual(['2099-06-01', '2099-06-01'])
})

// `as never` gets values of a wrong type past the type check. `assertAll` skips empty values, so
// the odd ones here are all truthy.
it.each([{ firstDay: 12345 as never }, { lastDay: 'soon' }, { end: true as never }])(
  'rejects an invalid day or time: %j',
  odd => expect(() => readSchedule({ ...always, ...odd })).toThrow(),
)

it('toggles weekdays, of which "every day" excludes all others', () => {
  const days = (...toggled: Weekday[]) => toggled.reduce<readonly Weekday[]>(toggleWeekday, [])
  // Selecting 7 replaces 1 and 5. Toggling 7 twice leaves nothing, so 0 then stands alone.
  expect([days('1', '5', '7'), days('7', '7', '0'), days('1', '1')]).toEqual([['7'], ['0'], []])
  // Day 7 itself is never locked, or the user couldn't deselect it again.
  expect([isWeekdayLocked(['7'], '1'), isWeekdayLocked(['7'], '7'), isWeekdayLocked(['1'], '2')]).toEqual([
    true,
    false,
    false,
  ])
})

it.each<[string, Record<'base' | 'mine' | 'theirs' | 'merged', Weekday[]>]>([
  [
    'each deselects one day and selects another',
    { base: ['1', '2'], mine: ['2', '6'], theirs: ['1', '0'], merged: ['0', '6'] },
  ],
  ['one selects "every day"', { base: ['1'], mine: ['1', '6'], theirs: ['7'], merged: ['7'] }],
  ['one replaces "every day" by a single day', { base: ['7'], mine: ['6'], theirs: ['7'], merged: ['6'] }],
  ['both replace "every day", and mine stays', { base: ['7'], mine: ['6'], theirs: ['1'], merged: ['6'] }],
])('merges the weekdays that two people have chosen: %s', (_, { base, mine, theirs, merged }) => {
  const on = (weekdays: Weekday[]) => ({ ...freeSchedule(), weekdays })
  expect(campaignMerges.schedule(on(mine), on(base), on(theirs), () => {})).toEqual(on(merged))
})

const span = (first: string, last: string) => ({ limited: true, first, last })
// Undefined means that the schedule is valid. First and last day may be equal, but equal times are
// an error. The open end needs its own exception, because "0000-00-00" sorts before any real day.
it.each<[string, Partial<Schedule>, string | undefined]>([
  ['a single day', { days: span('2026-06-01', '2026-06-01') }, undefined],
  ['an end before the start', { days: span('2026-06-02', '2026-06-01') }, 'days'],
  ['an open end', { days: span('2026-06-02', '0000-00-00') }, undefined],
  ['an empty time span', { times: span('08:00', '08:00') }, 'times'],
  ['a time span that ends before it starts', { times: span('22:00', '02:00') }, 'times'],
  ['no weekday', { weekdays: [] }, 'weekdays'],
])('reports the invalid row of a schedule, if any: %s', (_, changed, at) =>
  expect(scheduleFault({ ...freeSchedule(), ...changed })?.at).toBe(at),
)

describe('the line that says when a campaign runs', () => {
  beforeEach(() => setLocale('en'))
  // The last case has values of a wrong type. Where `readSchedule` throws, this line shows a dash
  // and keeps the parts that it can read.
  it.each<[Partial<StoredSchedule>, string]>([
    [{}, 'Permanent'],
    [{ start: '08:00:00', end: '18:00:00' }, 'Any date · 08:00 to 18:00'],
    [summer, '2026-06-01 to 2026-08-31'],
    [{ ...summer, start: '08:00:00', end: '18:00:00' }, '2026-06-01 to 2026-08-31 · 08:00 to 18:00'],
    [{ lastDay: summer.lastDay }, 'Until 2026-08-31'],
    [{ firstDay: summer.firstDay }, 'From 2026-06-01'],
    [{ ...summer, firstDay: 5 as never, start: true as never }, '– to 2026-08-31 · – to 23:59'],
  ])('shows %j as "%s"', (stored, line) =>
    expect(validity({ ...always, ...stored }).replaceAll('\u00a0', ' ')).toBe(line),
  )
})

// 3 fills the gap before 4, and the text "1" counts as the number 1.
it('gives a new campaign the smallest free priority', () =>
  expect([firstFree([1, 2, 4]), firstFree(['1']), firstFree([])]).toEqual([3, 2, 1]))

// The state may be a number or a text. 3, 0, 5 and undefined offer no change, which the four empty
// places of `Array(4)` stand for once they are spread.
it('offers to pause a running campaign, and to start one that is paused or not started', () =>
  // 1 not started, 2 running, 3 expired, 4 paused
  expect([1, 2, '4', 3, 0, 5, undefined].map(state => nextState(state)?.status)).toEqual([2, 4, 2, ...Array(4)]))
