import { expect, it } from 'vitest'
import { filesInMemory, keepFile } from './files'
import { createStandIn } from './standIn'
import { makeWorld } from './world'

it('drops the oldest uploads beyond 1 GB', async () => {
  const [world, store] = [makeWorld(), filesInMemory()]
  world.files = {
    '/pictures/1.png': { type: 'image/png', size: 600_000_001 },
    '/pictures/2.png': { type: 'image/png', size: 399_999_997 },
  }
  const path = await keepFile(new File(['new'], 'a.png', { type: 'image/png' }), { world, store })
  expect(Object.keys(world.files)).toEqual(['/pictures/2.png', path])
})

it.each([
  [undefined, 200, '0123456789', null],
  ['bytes=0-', 206, '0123456789', 'bytes 0-9/10'],
  ['bytes=0-1', 206, '01', 'bytes 0-1/10'],
  ['bytes=7-99', 206, '789', 'bytes 7-9/10'],
  ['bytes=-3', 206, '789', 'bytes 7-9/10'],
  ['bytes=10-', 416, '', 'bytes */10'],
])('replies to a video request with range %s: status %i, text "%s"', async (Range, status, text, range) => {
  const [world, store] = [makeWorld(), filesInMemory()]
  const path = await keepFile(new File(['0123456789'], 'a.mp4', { type: 'video/mp4' }), { world, store })
  const headers = { ...(Range && { Range }) }
  const reply = await createStandIn(world, {}, store).handle(new Request(`http://stand-in${path}`, { headers }))
  expect([reply.status, await reply.text(), reply.headers.get('Content-Range')]).toEqual([status, text, range])
})
