import { expect, it } from 'vitest'

const files = import.meta.glob<object>('./{packs,own}/*.json', { eager: true, import: 'default' })

/** Every key with what the text leaves open, such as {name}. */
const outline = (node: object | string, key = ''): string[] =>
  typeof node === 'string'
    ? [[key, ...(node.match(/\{\w+\}/g) ?? []).sort()].join(' ')]
    : Object.entries(node).flatMap(([name, below]: [string, object | string]) => outline(below, `${key}.${name}`))

it.each(Object.keys(files).filter(file => !file.endsWith('/zh.json')))('%s has every text', file => {
  const chinese = files[file.replace(/\w+\.json/, 'zh.json')]!
  expect(outline(files[file]!).sort()).toEqual(outline(chinese).sort())
})
