import { afterEach, expect, it, vi } from 'vitest'
import { adaptWindow } from './units'

afterEach(() => vi.unstubAllGlobals())

it("scales a width and a height to the window, or both by the window's width", () => {
  vi.stubGlobal('innerWidth', 414)
  vi.stubGlobal('innerHeight', 896)
  expect(adaptWindow(200, 200)).toEqual({ w: 220, y: 268 })
  expect(adaptWindow(200, 200, true)).toEqual({ w: 220, y: 220 })
})
