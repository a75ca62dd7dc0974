import { afterEach, expect, it, vi } from 'vitest'
import { statisticsMethods } from './statisticsMethods'

afterEach(() => void vi.useRealTimers())

it.each([
  ['today', '2024-05-26', 0, '2024-05-26', '2024-05-26'],
  ['seven days', '2024-05-26', 1, '2024-05-26', '2024-06-01'],
  ['seven days over New Year', '2024-12-30', 1, '2024-12-30', '2025-01-05'],
  ['this month, in a leap year', '2024-02-10', 2, '2024-02-01', '2024-02-29'],
  ['this month, in December', '2023-12-31', 2, '2023-12-01', '2023-12-31'],
])('%s', (_, today, period, first, last) => {
  vi.useFakeTimers({ now: new Date(`${today}T12:00`), toFake: ['Date'] })
  const { firstDate, lastDate, handleDataCount } = statisticsMethods()
  expect([firstDate.value, lastDate.value]).toEqual([today, today])
  handleDataCount(period)
  expect([firstDate.value, lastDate.value]).toEqual([first, last])
  handleDataCount(3)
  expect([firstDate.value, lastDate.value]).toEqual([first, last])
})
