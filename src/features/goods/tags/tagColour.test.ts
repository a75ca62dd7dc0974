/*
 * Checks that stored tag colours are read, repaired and written back, and when a tag's text needs
 * a dark background.
 */
import { expect, it } from 'vitest'
import { readTagColour, tagStyle, writeTagColour } from './tagColour'

// 300 and -1 are clamped to 255 and 0, a missing opacity becomes 1, and text that is no number
// becomes 0.
it.each([
  ['0,0,0,1', '#000000', 1, '0,0,0,1'],
  ['255,0,10,0.5', '#ff000a', 0.5, '255,0,10,0.5'],
  ['255, 300, -1', '#ffff00', 1, '255,255,0,1'],
  ['', '#000000', 1, '0,0,0,1'],
  ['red;background:url(x)', '#000000', 1, '0,0,0,1'],
])('reads "%s" as %s with opacity %s, and writes that as "%s"', (stored, hex, opacity, again) => {
  expect(readTagColour(stored)).toEqual({ hex, opacity })
  expect(writeTagColour({ hex, opacity })).toBe(again)
})

it.each([
  ['0,0,0,1', false],
  ['0,0,0,0.5', false],
  ['255,0,0,0.5', false],
  ['255,255,255,1', true],
  ['255,230,0,1', true],
])('shows text in %s on a dark background: %s', (colour, isDark) =>
  expect('background' in tagStyle(colour)).toBe(isDark),
)
