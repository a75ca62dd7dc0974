/*
 * Checks the conversion between coordinates and fractions of the map, and the tiles that fill a
 * box.
 */
import { expect, it } from 'vitest'
import { tilesAround, toPoint, toSpot } from './map'

it.each([
  ['the middle of the map', { lng: 0, lat: 0 }, 1, [1, 1]],
  ['the upper left corner', { lng: -180, lat: 85.051129 }, 3, [0, 0]],
  ['Tokyo', { lng: 139.700679, lat: 35.65907 }, 18, [232798, 103246]],
])('converts %s to its tile and back', (_, point, zoom, tile) => {
  const { x, y } = toSpot(point)
  // The corner's latitude is rounded up and lies a hair above the map, so without the 1e-6 its row
  // would be -1.
  expect([x, y].map(part => Math.floor(part * 2 ** zoom + 1e-6))).toEqual(tile)
  expect(toPoint({ x, y })).toEqual(point)
})

it('wraps around from the right edge of the map to the left one', () =>
  expect(toPoint({ x: 1.25, y: 0.5 })).toEqual({ lng: -90, lat: 0 }))

// At zoom 1 the map is 512 pixels wide. A box around 256 starts at 156, which puts tile 0 at -156.
// Columns wrap around, rows don't.
it.each([
  [
    'in the middle of the map',
    { x: 0.5, y: 0.5 },
    1,
    ['1/0/0 at -156,-156', '1/1/0 at 100,-156', '1/0/1 at -156,100', '1/1/1 at 100,100'],
  ],
  ['at the left edge, with tiles from the right one', { x: 0, y: 0.25 }, 1, ['1/1/0 at -156,-28', '1/0/0 at 100,-28']],
  ['at the top, with nothing above', { x: 0.125, y: 0 }, 2, ['2/0/0 at -28,100']],
])('fills a box of 200 pixels with tiles %s', (_, middle, zoom, tiles) =>
  expect(
    tilesAround(middle, zoom, 200, 200, '{z}/{x}/{y}').map(({ url, left, top }) => `${url} at ${left},${top}`),
  ).toEqual(tiles),
)
