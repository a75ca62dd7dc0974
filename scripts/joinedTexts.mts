import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

interface Texts {
  [name: string]: Texts | string
}

const joined = (pack: Texts, own: Texts): Texts => {
  const both = { ...pack }
  for (const [name, node] of Object.entries(own)) {
    const packed = both[name]
    both[name] = typeof node === 'object' && typeof packed === 'object' ? joined(packed, node) : node
  }
  return both
}

const eachOf = (texts: Texts | string, change: (node: Texts | string) => Texts | string): Texts | string =>
  typeof texts === 'string'
    ? texts
    : Object.fromEntries(Object.entries(texts).map(([name, node]) => [name, change(node)]))
/** Turns groups such as `pages.login` into JSON strings: the app parses only those that it shows. */
const inParts = (texts: Texts) =>
  eachOf(texts, group => eachOf(group, part => (typeof part === 'string' ? part : JSON.stringify(part))))

/** Merges our own texts into a language's pack. Ours win. */
export const joinedTexts = (): Plugin => ({
  name: 'joined-texts',
  enforce: 'pre',
  transform: {
    filter: { id: /\/src\/language\/packs\/\w+\.json$/ },
    handler(pack, id) {
      const own = id.replace('/packs/', '/own/')
      this.addWatchFile(own)
      const all = joined(JSON.parse(pack) as Texts, JSON.parse(readFileSync(own, 'utf8')) as Texts)
      return JSON.stringify(inParts(all))
    },
  },
})
