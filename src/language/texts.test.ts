import { expect, it } from 'vitest'
import { langOptions } from './options'

const files = import.meta.glob<string>('./{packs,own}/*.json', { eager: true, query: '?raw', import: 'default' })

/** Lists each key with the placeholders of its text, such as {name}. */
const outline = (node: object | string, key = ''): string[] =>
  typeof node === 'string'
    ? [[key, ...(node.match(/\{\w+\}/g) ?? []).sort()].join(' ')]
    : Object.entries(node).flatMap(([name, below]: [string, object | string]) => outline(below, `${key}.${name}`))

it('each language has a file in `own/` and one in `packs/`', () => {
  const wanted = langOptions.flatMap(({ key }) => [`./own/${key}.json`, `./packs/${key}.json`])
  expect(Object.keys(files).sort()).toEqual(wanted.sort())
})

// A phone stores the code of its language.
it('no language changes its code', () =>
  expect(langOptions.map(({ value, key }) => `${value} ${key}`)).toEqual(
    expect.arrayContaining(['1 zh', '2 en', '3 th', '4 fr', '5 fr_1', '6 ru', '7 ja', '8 es']),
  ))

it.each(Object.keys(files).filter(file => !file.endsWith('/zh.json')))(
  '%s has the same keys and placeholders as the Chinese file',
  file => {
    const textsOf = (file: string) => outline(JSON.parse(files[file]!) as object).sort()
    expect(textsOf(file)).toEqual(textsOf(file.replace(/\w+\.json/, 'zh.json')))
  },
)
