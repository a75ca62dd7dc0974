/*
 * Checks that `goodsUrlFun` cuts known servers off addresses, with http or https, and leaves other
 * addresses alone.
 */
import { expect, it, vi } from 'vitest'
import { goodsUrlFun } from './goodsUrl'

vi.mock('@/deployment', async real => ({
  ...(await real<object>()),
  imgUrl: 'https://img.example/files',
  baseUrl: 'https://img.example',
  taiwanUrl: 'http://bills.example',
}))

// In the second case both `imgUrl` and `baseUrl` match; cutting the shorter one would leave
// "/files/goods/1.png".
it.each([
  ['/goods/1.png', '/goods/1.png'],
  ['https://img.example/files/goods/1.png', '/goods/1.png'],
  ['http://img.example/goods/1.png', '/goods/1.png'],
  ['https://bills.example/goods/1.png', '/goods/1.png'],
  ['https://elsewhere.example/1.png', 'https://elsewhere.example/1.png'],
])('turns the picture address %s into %s', (address, path) => expect(goodsUrlFun(address)).toBe(path))
