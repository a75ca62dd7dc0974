/*
 * Mounts the map in a browser, drives it with clicks and finger gestures, and judges it mostly by
 * the page: tile addresses tell the zoom, and the pin's distance from the map's middle tells how
 * far the map has moved. The tiles are data addresses, so no tile server takes part. In the first
 * test each step builds on the zoom and pin position that the step before left.
 */
import { expect, it, onTestFinished } from 'vitest'
import { page as screen, userEvent } from 'vitest/browser'
import { h } from 'vue'
import { showPart, swipe, touch } from '@kit'
import type { Point } from '@/domain/map'
import BottomSheet from '@/ui/overlay/BottomSheet.vue'
import ListPicker from '@/ui/picker/ListPicker.vue'
import LocationMap from './LocationMap.vue'

const tiles = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" id="{z}/{x}/{y}"/>'
const zooms = () =>
  new Set(
    [...document.querySelectorAll<HTMLImageElement>('.map img')].map(
      ({ src }) => /id="(\d+)/.exec(decodeURI(src))?.[1],
    ),
  )
const map = () => document.querySelector('.map-box')!

/** How far the pin is to the right of the map's middle or, for 'y', below it, in px. */
const pin = (axis: 'x' | 'y' = 'x') => {
  const [one, all] = [document.querySelector('.map-pin')!, map()].map(element => {
    const { x, y, width, height } = element.getBoundingClientRect()
    return axis === 'x' ? x + width / 2 : y + height / 2
  })
  return one! - all!
}

it('places the pin on a tap, moves the map on a drag, and zooms it around the middle of two fingers', async () => {
  const page: { tiles: string; point: Point; onPick(point: Point): void } = {
    tiles,
    point: { lng: 120, lat: 30 },
    // Hands the pick back as a prop, as a page would. `part` is assigned by then, because a pick
    // needs a tap after mounting.
    onPick: point => (part.props.point = point),
  }
  const part = await showPart(LocationMap, page)
  expect(zooms()).toEqual(new Set(['16']))
  await part.tap('own.location.zoomIn')
  expect(zooms()).toEqual(new Set(['17']))

  await userEvent.click(map(), { position: { x: 100, y: 90 } })
  await part.settled()
  const [[, picked]] = part.heard as [[string, Point]]
  // Degrees of longitude per pixel: at zoom 17 the world is 256 * 2^17 pixels wide, so about
  // 0.0000107. Five decimals thus allow an error of about half a pixel.
  const pixel = 360 / (256 * 2 ** 17)
  expect(picked.lng).toBeCloseTo(120 - (map().clientWidth / 2 - 100) * pixel, 5)
  // Screen y grows downwards but latitude upwards, hence the plus. On a Mercator map a pixel spans
  // fewer degrees of latitude by the cosine of the latitude, here 30° or π/6.
  expect(picked.lat).toBeCloseTo(30 + (map().clientHeight / 2 - 90) * pixel * Math.cos(Math.PI / 6), 5)

  const [pinBefore, below] = [pin(), pin('y')]
  await swipe(map, [{ by: { x: 60, y: 25 } }])
  await part.settled()
  expect(pin()).toBeCloseTo(pinBefore + 60, 0)
  expect(pin('y')).toBeCloseTo(below + 25, 0)
  // The fingers close from 80 px apart to 40, which is one zoom level out, 17 to 16. Their middle
  // starts in the pin's column and moves 30 px right, so the pin goes from +60 to +90.
  await swipe(map, [
    { from: { x: pinBefore + 60, y: -40 }, by: { x: 30, y: 20 } },
    { from: { x: pinBefore + 60, y: 40 }, by: { x: 30, y: -20 } },
  ])
  await part.settled()
  expect(zooms()).toEqual(new Set(['16']))
  expect(pin()).toBeCloseTo(pinBefore + 90, 0)
  expect(part.heard).toHaveLength(1)
})

it('keeps the loaded tiles while the map moves', async () => {
  const part = await showPart(LocationMap, { tiles, point: { lng: 120, lat: 30 } })
  const shown = () => [...document.querySelectorAll('.map img')]
  const before = shown()
  await swipe(map, [{ by: { x: 5, y: 5 } }])
  await part.settled()
  // Compares the elements themselves: images rebuilt with the same address would not count.
  expect(shown().some(tile => before.includes(tile))).toBe(true)
})

it('retries a failed tile on the next touch', async () => {
  let failed = 0
  const count = () => void failed++
  // Error events of images don't bubble, so the window hears them only in the capture phase.
  addEventListener('error', count, { capture: true })
  onTestFinished(() => removeEventListener('error', count, { capture: true }))
  await showPart(LocationMap, { tiles: 'data:,{z}/{x}/{y}', point: { lng: 120, lat: 30 } })
  const shown = () => document.querySelectorAll('.map img').length
  // Yields false until a tile has failed, so a map that has no images yet doesn't pass for 0.
  await expect.poll(() => failed > 0 && shown()).toBe(0)
  const before = failed
  await touch(map)
  await expect.poll(() => failed > before && shown()).toBe(0)
})

it('keeps the pin in the middle when the phone is rotated', async () => {
  await showPart(LocationMap, { tiles, point: { lng: 120, lat: 30 } })
  await expect.poll(pin).toBeCloseTo(0, 0)
  await screen.viewport(667, 300)
  await expect.poll(pin).toBeCloseTo(0, 0)
})

it.each([
  ['map', '.map-box', BottomSheet, {}, { default: () => [h(LocationMap, { tiles }), h('p', 'Cola '.repeat(300))] }],
  ['wheel', '.wheel', ListPicker, { rows: ['Cola', 'Milk'] }, {}],
])('a %s leaves room for a finger to scroll its sheet', async (_, touched, part, given, slots) => {
  await screen.viewport(667, 200) // landscape, above the keyboard
  await showPart(part, { show: true, ...given }, slots)
  const [inner, sheet] = [touched, '.sheet'].map(name => document.querySelector(name)!.clientHeight)
  expect(inner).toBeLessThan(sheet! - 20)
})
