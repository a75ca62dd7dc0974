import { expect, it, vi } from 'vitest'
import { _saveImg } from './pictureSize'

it.each([
  ['a picture', async () => new Response('12345'), 5],
  ['a missing one', async () => new Response('not found', { status: 404 }), undefined],
  ['one that never comes', () => Promise.reject(new TypeError('lost')), undefined],
])('the size of %s', async (_, fetch, size) => {
  vi.stubGlobal('fetch', fetch)
  const picture: { url: string; size?: number } = { url: '/a.jpg' }
  await _saveImg(picture)
  expect(picture.size).toBe(size)
})
