import { describe, expect, it } from 'vitest'
import { defineComponent } from 'vue'
import { showPart } from '@kit'
import type { Answer } from '@/api/operation'
import { usePagedList } from './usePagedList'

const rows = (...value: string[]): Answer<string[]> => ({ ok: true, value, msg: '', body: undefined })
const refused: Answer<string[]> = { ok: false, state: 0, msg: '', body: {} }
const lost: Answer<string[]> = { ...refused, lost: 'failed' }

/** A list whose replies the test gives; `asked` holds the pages that were asked for. */
async function listWith(options: Partial<Parameters<typeof usePagedList<string>>[0]> = {}) {
  const asked: number[] = []
  const replies: ((answer: Answer<string[]>) => void)[] = []
  let list!: ReturnType<typeof usePagedList<string>>
  const Part = defineComponent(() => {
    list = usePagedList<string>({
      load: page => {
        asked.push(page)
        return new Promise(resolve => replies.push(resolve))
      },
      endsOn: 2,
      ...options,
    })
    return () => null
  })
  const { settled } = await showPart(Part, {})
  const reply = async (at: number, answer: Answer<string[]>) => {
    replies[at]!(answer)
    await settled()
  }
  return { list, asked, reply }
}

it('asks for page after page until one is short', async () => {
  const { list, asked, reply } = await listWith()
  void list.reload()
  list.more() // the first page is still on its way
  await reply(0, rows('a', 'b'))
  list.more()
  list.more()
  await reply(1, rows('c'))
  list.more()
  expect(list.rows.value).toEqual(['a', 'b', 'c'])
  expect(asked).toEqual([1, 2])
  expect(list.finished.value).toBe(true)
})

describe('what ends a list', () => {
  it.each([
    { endsOn: 'empty', value: rows('a'), ends: false },
    { endsOn: 'empty', value: rows(), ends: true },
    { endsOn: 'count', value: { ...rows(), value: { rows: ['a'], count: 2 } }, ends: false },
    { endsOn: 'count', value: { ...rows(), value: { rows: ['a', 'b'], count: 2 } }, ends: true },
    { endsOn: 'count', value: refused, ends: true },
  ] as const)('$endsOn: $ends', async ({ endsOn, value, ends }) => {
    const { list, reply } = await listWith({ endsOn })
    void list.reload()
    await reply(0, value as Answer<string[]>)
    expect(list.finished.value).toBe(ends)
  })
})

it('the reply to an earlier question is dropped', async () => {
  const { list, reply } = await listWith()
  void list.reload()
  void list.reload()
  await reply(1, rows('new'))
  await reply(0, rows('old'))
  expect(list.rows.value).toEqual(['new'])
})

it('when no reply comes the rows stay, and the same page is asked for again', async () => {
  const { list, asked, reply } = await listWith()
  void list.reload()
  await reply(0, rows('a', 'b'))
  list.more()
  await reply(1, lost)
  expect(list.loading.value).toBe(false)
  expect(list.rows.value).toEqual(['a', 'b'])
  list.more()
  expect(asked).toEqual([1, 2, 2])
})

it('after a reload without a reply the list starts anew, whatever it still shows', async () => {
  const { list, asked, reply } = await listWith()
  void list.reload()
  await reply(0, rows('a', 'b'))
  void list.reload() // for other rows
  await reply(1, lost)
  list.more()
  await reply(2, rows('y', 'z'))
  expect(asked).toEqual([1, 1, 1])
  expect(list.rows.value).toEqual(['y', 'z'])
})

it('pulling down reloads after a moment and drops what was on its way', async () => {
  const { list, asked, reply } = await listWith()
  void list.reload()
  await reply(0, rows('a', 'b'))
  list.more()
  list.pull()
  await reply(1, rows('c'))
  expect(list.rows.value).toEqual(['a', 'b'])
  await expect.poll(() => asked).toEqual([1, 2, 1])
  await reply(2, rows('z'))
  expect(list.rows.value).toEqual(['z'])
  expect(list.refresh.value).toBe(false)
})
