import { expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { showPart } from '@kit'
import type { Point } from '@/domain/map'
import LocationMap from './LocationMap.vue'

const tiles = 'data:image/svg+xml,<svg xmlns="http://www.w3.org/2000/svg" id="{z}/{x}/{y}"/>'
const zooms = () =>
  new Set(
    [...document.querySelectorAll<HTMLImageElement>('.map img')].map(
      ({ src }) => /id="(\d+)/.exec(decodeURI(src))?.[1],
    ),
  )
const map = () => document.querySelector('.map-box')!

it('a tap puts the pin where the finger was, a drag only moves the map', async () => {
  const page: { tiles: string; point: Point; onPick(point: Point): void } = {
    tiles,
    point: { lng: 120, lat: 30 },
    onPick: point => (part.props.point = point),
  }
  const part = await showPart(LocationMap, page)
  expect(zooms()).toEqual(new Set(['16']))
  await part.tap('own.location.zoomIn')
  expect(zooms()).toEqual(new Set(['17']))

  await userEvent.click(map(), { position: { x: 100, y: 130 } })
  await part.settled()
  const [[, picked]] = part.heard as [[string, Point]]
  const pixel = 360 / (256 * 2 ** 17)
  expect(picked.lng).toBeCloseTo(120 - (map().clientWidth / 2 - 100) * pixel, 5)
  expect(picked.lat).toBeCloseTo(30, 5)

  const before = document.querySelector('.map-pin')!.getBoundingClientRect().x
  for (const [type, clientX] of [
    ['pointerdown', 200],
    ['pointermove', 260],
    ['pointerup', 260],
  ] as const)
    map().dispatchEvent(new PointerEvent(type, { clientX, clientY: 100, pointerId: 1 }))
  await part.settled()
  expect(document.querySelector('.map-pin')!.getBoundingClientRect().x).toBeCloseTo(before + 60, 0)
  expect(part.heard).toHaveLength(1)
})
