import { expect, it } from 'vitest'
import { pages, unlinkedPages } from './pages'

const sources = import.meta.glob<string>(['/src/**/*.{ts,vue}', '!**/*.test.ts', '!**/pages.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

// An address is written out in whole where it is opened, so that it can be found.
it('something leads to every page but those that say so', () => {
  const code = Object.values(sources).join('\n')
  const isNamed = (address: string) => new RegExp(`${address}(?![\\w/])`).test(code)
  expect(Object.keys(pages).filter(address => !(address in unlinkedPages || isNamed(address)))).toEqual([])
})
