import { expect, it, vi } from 'vitest'
import { showPart } from '@kit'
import type { Range } from '@/domain/period'
import type { DateKind } from '@/ui/picker/dateParts'
import RangeEntry from './RangeEntry.vue'

const june = { first: '2026-06-14', last: '2026-06-15' }

it.each<[what: string, given: Range, kind: DateKind, end: string, picked: string, changed: Range, independent?: true]>([
  [
    'moves the last day if the first one passes it',
    june,
    'date',
    '2026-06-14',
    '16',
    { first: '2026-06-16', last: '2026-06-16' },
  ],
  [
    'moves the first day if the last one passes it',
    june,
    'date',
    '2026-06-15',
    '13',
    { first: '2026-06-13', last: '2026-06-13' },
  ],
  [
    'keeps an open end',
    { ...june, last: '0000-00-00' },
    'date',
    '2026-06-14',
    '16',
    { first: '2026-06-16', last: '0000-00-00' },
  ],
  [
    'moves the start to 00:00 of the picked last day if that is before the start',
    { first: '2026-06-15 00:00', last: '2026-06-15 23:59' },
    'dateMinute',
    '2026-06-15 23:59',
    '14',
    { first: '2026-06-14 00:00', last: '2026-06-14 23:59' },
  ],
  [
    'moves the end to 23:59 of the picked first day if that is after the end',
    { first: '2026-06-15 00:00', last: '2026-06-15 23:59' },
    'dateMinute',
    '2026-06-15 00:00',
    '16',
    { first: '2026-06-16 00:00', last: '2026-06-16 23:59' },
  ],
  [
    'accepts a time span that passes midnight',
    { first: '20:00', last: '21:00' },
    'minute',
    '20:00',
    '22',
    { first: '22:00', last: '21:00' },
  ],
  [
    "keeps the last day if the ends don't follow each other",
    june,
    'date',
    '2026-06-14',
    '16',
    { first: '2026-06-16', last: '2026-06-15' },
    true,
  ],
])('%s', async (_, given, kind, end, picked, changed, independent) => {
  const app = await showPart(RangeEntry, { modelValue: given, kind, independent })
  await app.tap(end)
  await app.see('common.cancel')
  await app.tap(picked)
  await app.tap('common.confirm')
  expect(app.heard).toEqual([['update:modelValue', changed]])
})

it('shows today for an end that is not chosen, and moves it on at midnight', async () => {
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-06-14T12:00') })
  const app = await showPart(RangeEntry, { modelValue: { first: '', last: '' }, kind: 'date', fromToday: true })
  await app.see('2026-06-14')
  vi.setSystemTime(new Date('2026-06-15T08:00'))
  document.dispatchEvent(new Event('visibilitychange'))
  await app.tap('结束时间：2026-06-15')
  await app.see('common.cancel')
  await app.tap('16')
  await app.tap('common.confirm')
  expect(app.heard).toEqual([['update:modelValue', { first: '', last: '2026-06-16' }]])
})

it('doesn’t carry a cancelled choice over to the picker of the other end', async () => {
  const app = await showPart(RangeEntry, { modelValue: { first: '2026-06-01', last: '2026-06-01' }, kind: 'date' })
  await app.tap('开始时间：2026-06-01')
  await app.see('common.cancel')
  await app.tap('03')
  await app.tap('common.cancel')
  await app.tap('结束时间：2026-06-01')
  await app.see('common.cancel')
  await app.tap('common.confirm')
  expect(app.heard).toEqual([['update:modelValue', { first: '2026-06-01', last: '2026-06-01' }]])
})
