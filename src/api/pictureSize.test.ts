import { expect, it, vi } from 'vitest'
import { _saveImg } from './pictureSize'

it.each([
  ['adds the size of a picture', async () => new Response('12345'), 5],
  ['ignores a missing picture', async () => new Response('not found', { status: 404 }), undefined],
  ['ignores a failed request', () => Promise.reject(new TypeError('lost')), undefined],
])('%s', async (_, fetch, size) => {
  vi.stubGlobal('fetch', fetch)
  const picture: { url: string; size?: number } = { url: '/a.jpg' }
  await _saveImg(picture)
  expect(picture.size).toBe(size)
})
