import { expect, it, vi } from 'vitest'
import { showPart } from '@kit'
import type { RangeRow } from './filterRows'
import RangeFilter from './RangeFilter.vue'

const days = { from: '2020-01-14', to: '2020-01-15' }

it.each<[what: string, kind: RangeRow['kind'], filter: object, bound: string, day: string, from: string, to: string]>([
  ['a first day beyond the last one takes it along', 'date', days, days.from, '16', '2020-01-16', '2020-01-16'],
  ['a last day before the first one takes it along', 'date', days, days.to, '13', '2020-01-13', '2020-01-13'],
  ['a first day before the last one moves alone', 'date', days, days.from, '13', '2020-01-13', days.to],
  ['a first day leads up to today', 'date', {}, 'components.select.startTime', '18', '2020-01-18', '2020-01-20'],
  ['one that lies ahead stands alone', 'date', {}, 'components.select.startTime', '22', '2020-01-22', '2020-01-22'],
  ['a last day is asked alone', 'date', {}, 'components.select.endTime', '18', '2020-01-18', '2020-01-18'],
  ['so is one that lies ahead', 'date', {}, 'components.select.endTime', '22', '2020-01-22', '2020-01-22'],
  [
    'what is asked to the minute begins with the day and ends with today',
    'dateMinute',
    {},
    'components.select.startTime',
    '18',
    '2020-01-18 00:00',
    '2020-01-20 23:59',
  ],
  [
    'a day before today is asked as a whole',
    'dateMinute',
    {},
    'components.select.endTime',
    '18',
    '2020-01-18 00:00',
    '2020-01-18 23:59',
  ],
])('%s', async (_, kind, filter, bound, day, from, to) => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2020-01-20T15:30') })
  const app = await showPart(RangeFilter, { row: { title: 'Day', kind, from: 'from', to: 'to' }, filter })
  await app.tap(bound)
  await app.see('common.cancel')
  await app.tap(day)
  await app.tap('common.confirm')
  expect(app.heard).toEqual([['change', { from, to }]])
})
