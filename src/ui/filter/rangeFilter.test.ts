/*
 * Picks a single day in a date range and checks which range results. Each case starts from a
 * filter with both ends or none, opens one end, chooses a day and confirms. The other end is then
 * kept, moved or filled in, depending on the order of the days and on today's date.
 */
import { expect, it, vi } from 'vitest'
import { showPart } from '@kit'
import type { RangeRow } from './filterRows'
import RangeFilter from './RangeFilter.vue'

const days = { from: '2020-01-14', to: '2020-01-15' } // today is 2020-01-20

// `bound` is the text to tap: the date of an end that is set, or the label of an empty one. In the
// first case the 14th becomes the 16th, which passes the 15th, so both ends become the 16th.
it.each<[what: string, kind: RangeRow['kind'], filter: object, bound: string, day: string, from: string, to: string]>([
  ['moves the last day if the first one passes it', 'date', days, days.from, '16', '2020-01-16', '2020-01-16'],
  ['moves the first day if the last one passes it', 'date', days, days.to, '13', '2020-01-13', '2020-01-13'],
  ['leaves the last day if the first one stays before it', 'date', days, days.from, '13', '2020-01-13', days.to],
  ['a first day alone means until today', 'date', {}, 'components.select.startTime', '18', '2020-01-18', '2020-01-20'],
  ['a future first day means that day', 'date', {}, 'components.select.startTime', '22', '2020-01-22', '2020-01-22'],
  ['a last day alone means that day', 'date', {}, 'components.select.endTime', '18', '2020-01-18', '2020-01-18'],
  ['a future last day means that day', 'date', {}, 'components.select.endTime', '22', '2020-01-22', '2020-01-22'],
  [
    'a first moment alone means until the end of today',
    'dateMinute',
    {},
    'components.select.startTime',
    '18',
    '2020-01-18 00:00',
    '2020-01-20 23:59',
  ],
  [
    'a last moment alone means from 00:00 until then',
    'dateMinute',
    {},
    'components.select.endTime',
    '18',
    '2020-01-18 00:00',
    '2020-01-18 23:59',
  ],
])('%s', async (_, kind, filter, bound, day, from, to) => {
  // Only `Date` is faked, so real timers still run while the test waits. At 15:30, an end of 23:59
  // can't be mistaken for the present moment.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2020-01-20T15:30') })
  const app = await showPart(RangeFilter, { row: { title: 'Day', kind, from: 'from', to: 'to' }, filter })
  await app.tap(bound)
  await app.see('common.cancel')
  await app.tap(day)
  await app.tap('common.confirm')
  // One `change` carries both ends, even if the user has picked just one.
  expect(app.heard).toEqual([['change', { from, to }]])
})
