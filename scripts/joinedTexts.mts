import { readFileSync } from 'node:fs'
import type { Plugin } from 'vite'

interface Texts {
  [name: string]: Texts | string
}

const joined = (pack: Texts, own: Texts): Texts => {
  const both = { ...pack }
  for (const [name, node] of Object.entries(own)) {
    const below = both[name]
    both[name] = typeof node === 'object' && typeof below === 'object' ? joined(below, node) : node
  }
  return both
}

const eachOf = (texts: Texts | string, change: (node: Texts | string) => Texts | string): Texts | string =>
  typeof texts === 'string'
    ? texts
    : Object.fromEntries(Object.entries(texts).map(([name, node]) => [name, change(node)]))
/** `pages.login` and its like become texts of their own: a phone reads those that it shows, which opens the app sooner. */
const inParts = (texts: Texts) =>
  eachOf(texts, group => eachOf(group, part => (typeof part === 'string' ? part : JSON.stringify(part))))

/** Puts our own texts into a language's pack; where it has the same, ours holds. A phone loads one file and need not join them. */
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
