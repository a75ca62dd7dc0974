import { describe, expect, it } from 'vitest'
import { defineComponent, h, provide } from 'vue'
import { openApp, showPart } from '@kit'
import type { Answer } from '@/api/operation'
import { entries, entryKey } from '@/navigation/pageStack'
import { notice } from '@/ui/notice'
import { useSave, type Saving } from './useSave'

const saved: Answer<number> = { ok: true, value: 7, msg: '', body: {} }
const refused = (msg: string): Answer<number> => ({ ok: false, state: 0, msg, body: {} })
const lost = (how: 'failed' | 'aborted'): Answer<number> => ({ ...refused(''), lost: how })

/** A page that saves; the test gives the replies. */
async function page() {
  await openApp('profile/bank/bank')
  let saving!: ReturnType<typeof useSave>
  const Part = defineComponent(() => {
    saving = useSave()
    return () => null
  })
  const Page = defineComponent(() => {
    provide(entryKey, entries.at(-1)!)
    return () => h(Part)
  })
  const part = await showPart(Page, {})
  const replies: ((answer: Answer<number>) => void)[] = []
  const send = () => new Promise<Answer<number>>(resolve => replies.push(resolve))
  return {
    ...part,
    replies,
    save: (options: Partial<Saving<number>> = {}) => saving.save({ send, ...options }),
  }
}

it('says the first thing that speaks against it, and sends nothing', async () => {
  const { save, replies } = await page()
  expect(await save({ checks: [false, 'No name', 'No price'] })).toEqual({ done: false })
  expect([notice.value?.text, replies.length]).toEqual(['No name', 0])
})

it('two quick taps send one request', async () => {
  const { save, replies } = await page()
  const first = save({ indicator: 'mask', done: 'Saved' })
  expect(notice.value).toMatchObject({ kind: 'loading', mask: true })
  expect(await save()).toEqual({ done: false })
  replies[0]!(saved)
  expect(await first).toEqual({ done: true, value: 7 })
  expect([replies.length, notice.value?.text]).toEqual([1, 'Saved'])
})

it('a question that is answered with no leaves everything open', async () => {
  const { save, replies, tap } = await page()
  const first = save({ question: 'Delete it?' })
  await tap('common.cancel')
  expect([await first, replies.length]).toEqual([{ done: false }, 0])
  void save({ question: 'Delete it?' })
  await tap('common.confirm')
  expect(replies).toHaveLength(1)
})

describe('what did not succeed is never told as a success', () => {
  it.each([
    ["the server's words", refused('Too late'), undefined, 'Too late'],
    ['a server without words', refused(''), undefined, '操作失败'],
    ["the page's words", refused('Too late'), 'Not saved', 'Not saved'],
    ['a page that says nothing', refused('Too late'), '', undefined],
  ])('%s', async (_, answer, words, says) => {
    const { save, replies } = await page()
    const outcome = save({ indicator: true, done: 'Saved', ...(words !== undefined && { refused: words }) })
    replies[0]!(answer)
    expect([await outcome, notice.value?.text]).toEqual([{ done: false }, says])
  })
})

describe('without a reply it may have happened', () => {
  it.each([
    ['the app says so', undefined, '网络中断，操作可能已生效，请刷新后确认'],
    ['the page says it in words of its own', 'Perhaps', 'Perhaps'],
  ])('%s', async (_, unknown, says) => {
    const { save, replies } = await page()
    const outcome = save({ refused: 'Not saved', ...(unknown && { unknown }) })
    replies[0]!(lost('failed'))
    expect([await outcome, notice.value?.text]).toEqual([{ done: false, unknown: true }, says])
  })
})
