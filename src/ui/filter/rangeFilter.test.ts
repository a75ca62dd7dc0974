import { expect, it } from 'vitest'
import { showPart } from '@kit'
import RangeFilter from './RangeFilter.vue'

const row = { title: 'Day', kind: 'date', from: 'from', to: 'to' } as const

it.each([
  ['a first day beyond the last one takes it along', '2020-01-14', '16', { from: '2020-01-16', to: '2020-01-16' }],
  ['a last day before the first one takes it along', '2020-01-15', '13', { to: '2020-01-13', from: '2020-01-13' }],
  ['a first day before the last one moves alone', '2020-01-14', '13', { from: '2020-01-13' }],
])('%s', async (_, bound, day, changed) => {
  const app = await showPart(RangeFilter, { row, filter: { from: '2020-01-14', to: '2020-01-15' } })
  await app.tap(bound)
  await app.see('common.cancel')
  await app.tap(day)
  await app.tap('common.confirm')
  expect(app.heard).toEqual([['change', changed]])
})
