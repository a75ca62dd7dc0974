import { expect, it } from 'vitest'
import { showPart } from '@kit'
import type { Range } from '@/domain/period'
import type { DateKind } from '@/ui/picker/dateParts'
import RangeEntry from './RangeEntry.vue'

const june = { first: '2026-06-14', last: '2026-06-15' }

it.each<[what: string, given: Range, kind: DateKind, end: string, turned: string, changed: Range]>([
  [
    'a later first day takes the last one along',
    june,
    'date',
    '2026-06-14',
    '16',
    { first: '2026-06-16', last: '2026-06-16' },
  ],
  [
    'an earlier last day takes the first one along',
    june,
    'date',
    '2026-06-15',
    '13',
    { first: '2026-06-13', last: '2026-06-13' },
  ],
  [
    'an open end stays open',
    { ...june, last: '0000-00-00' },
    'date',
    '2026-06-14',
    '16',
    { first: '2026-06-16', last: '0000-00-00' },
  ],
  [
    'work may go on past midnight',
    { first: '20:00', last: '21:00' },
    'minute',
    '20:00',
    '22',
    { first: '22:00', last: '21:00' },
  ],
])('%s', async (_, given, kind, end, turned, changed) => {
  const app = await showPart(RangeEntry, { modelValue: given, kind })
  await app.tap(end)
  await app.see('common.cancel')
  await app.tap(turned)
  await app.tap('common.confirm')
  expect(app.heard).toEqual([['update:modelValue', changed]])
})

it('after a choice was cancelled the other end opens at its own day', async () => {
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
