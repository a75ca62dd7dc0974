import { expect, it } from 'vitest'
import { keepFile } from './pictures'
import { makeWorld } from './world'

it('of too many uploads the oldest go', async () => {
  const world = makeWorld()
  const old = (length: number) => ({ type: 'image/png', data: 'A'.repeat(length) })
  world.files = { '/pictures/1.png': old(30_000_000), '/pictures/2.png': old(9_999_997) }
  const path = await keepFile(new File(['new'], 'a.png', { type: 'image/png' }), world)
  expect(Object.keys(world.files)).toEqual(['/pictures/2.png', path])
})
