import { expect, it } from 'vitest'
import { pages, unlinkedPages } from './pages'

const sources = import.meta.glob<string>(['/src/**/*.{ts,vue}', '!**/*.test.ts', '!**/pages.ts'], {
  query: '?raw',
  import: 'default',
  eager: true,
})

// Code must not assemble addresses: a search has to find them.
it('finds the address of each page in the code, except the `unlinkedPages`', () => {
  const code = Object.values(sources).join('\n')
  const isNamed = (address: string) => new RegExp(`${address}(?![\\w/])`).test(code)
  expect(Object.keys(pages).filter(address => !(address in unlinkedPages || isNamed(address)))).toEqual([])
})
