import { afterEach, expect, it, vi } from 'vitest'
import { adaptWindow, withUnits } from './units'

afterEach(() => vi.unstubAllGlobals())

it('design sizes follow the window, or its width alone', () => {
  vi.stubGlobal('innerWidth', 414)
  vi.stubGlobal('innerHeight', 896)
  expect(adaptWindow(200, 200)).toEqual({ w: 220, y: 268 })
  expect(adaptWindow(200, 200, true)).toEqual({ w: 220, y: 220 })
})

it('lengths in design units become lengths of the screen', () => {
  expect(withUnits('20rpx 0 -4.5rpx')).toBe('calc(var(--u) * 20) 0 calc(var(--u) * -4.5)')
})
