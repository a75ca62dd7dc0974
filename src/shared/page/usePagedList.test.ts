import { describe, expect, it } from 'vitest'
import { defineComponent, h } from 'vue'
import { showPart } from '@kit'
import type { Answer } from '@/api/operation'
import ScrollList from '@/ui/list/ScrollList.vue'
import { notice } from '@/ui/notice'
import { usePagedList, type PagedListOptions } from './usePagedList'

const rows = (...value: string[]): Answer<string[]> => ({ ok: true, value, msg: '', body: undefined })
const none: Answer<string[]> = { ok: false, state: 0, msg: '', body: {} }
const lost: Answer<string[]> = { ok: false, msg: '', body: {}, lost: 'failed' }

/**
 * A list with two rows a page. `reply(0, …)` answers its first request. `asked` has the page and the search text of each request,
 * such as "1tea".
 */
async function listWith(options: Partial<PagedListOptions<string, string>> = {}, { isShown = false } = {}) {
  const asked: string[] = []
  const replies: ((answer: Answer<string[]>) => void)[] = []
  let list!: ReturnType<typeof usePagedList<string>>
  const Part = defineComponent(() => {
    list = usePagedList<string>({
      load: (page, text) => {
        asked.push(`${page}${text}`)
        return new Promise(resolve => replies.push(resolve))
      },
      endsOn: 2,
      ...options,
    })
    return () =>
      isShown && h(ScrollList, { ...list.scroll.value, items: list.rows.value }, ({ item }: { item: string }) => item)
  })
  const part = await showPart(Part, {})
  const reply = async (at: number, answer: Answer<string[]>) => {
    replies[at]!(answer)
    await part.settled()
  }
  const more = () => list.scroll.value.onMore()
  const type = (text: string) => list.search.value['onUpdate:modelValue'](text)
  return { ...part, list, asked, reply, more, type, state: () => list.scroll.value }
}

it('loads page after page until one has fewer rows than the others', async () => {
  const { list, asked, reply, more, state } = await listWith()
  void list.reload()
  expect(state().status).toBe('loading')
  more() // the first page is still in flight
  await reply(0, rows('a', 'b'))
  more()
  more()
  await reply(1, rows('c'))
  more()
  expect(list.rows.value).toEqual(['a', 'b', 'c'])
  expect(asked).toEqual(['1', '2'])
  expect(state()).toMatchObject({ status: 'ready', loading: false, finished: true })
})

describe('whether a list has ended', () => {
  it.each([
    { endsOn: 'empty', after: 'a page with a row', value: rows('a'), ends: false },
    { endsOn: 'empty', after: 'an empty page', value: rows(), ends: true },
    { endsOn: 'count', after: 'one row of two', value: { ...rows(), value: { rows: ['a'], count: 2 } }, ends: false },
    { endsOn: 'count', after: 'both rows', value: { ...rows(), value: { rows: ['a', 'b'], count: 2 } }, ends: true },
    { endsOn: 'count', after: 'state 0', value: none, ends: true },
  ] as const)('with `endsOn: $endsOn`, after $after: $ends', async ({ endsOn, value, ends }) => {
    const { list, reply, state } = await listWith({ endsOn })
    void list.reload()
    await reply(0, value as Answer<string[]>)
    expect(state().finished).toBe(ends)
  })
})

it('with `loadsAll`, loads the whole list, even if requests for pages beyond its end fail', async () => {
  const { list, reply, state } = await listWith({ loadsAll: true })
  void list.reload()
  await reply(0, rows('a', 'b'))
  for (const [at, answer] of [rows('c'), lost, none, lost].entries()) await reply(1 + at, answer)
  expect([list.rows.value, state().finished, state().stopped]).toEqual([['a', 'b', 'c'], true, false])
})

it('shows a row once if it arrives on two pages, and ends the list if pages repeat', async () => {
  const { list, asked, reply, more } = await listWith({ endsOn: 'empty', idOf: row => row[0]! })
  void list.reload()
  await reply(0, rows('c', 'b'))
  more()
  await reply(1, rows('b, sold meanwhile', 'a'))
  expect(list.rows.value).toEqual(['c', 'b', 'a'])
  for (let page = 3; page <= 9; page++) {
    more()
    await reply(Math.min(page, asked.length) - 1, rows('c', 'b'))
  }
  expect(asked).toHaveLength(8) // the last six had no new row
})

it('keeps equal rows without ids, and ends the list at a page that repeats an earlier one', async () => {
  const { list, asked, reply, more, state } = await listWith()
  void list.reload()
  await reply(0, rows('10.00', '10.00'))
  more()
  await reply(1, rows('5.00', '10.00'))
  more()
  await reply(2, rows('10.00', '10.00'))
  more()
  expect([list.rows.value, state().finished, asked]).toEqual([
    ['10.00', '10.00', '5.00', '10.00'],
    true,
    ['1', '2', '3'],
  ])
})

describe('a page that fails to load shows as failed, and can be retried', () => {
  it.each([
    ['no reply', lost],
    ['a refusal', { ...none, state: 2 }],
  ])('after %s, whether it is the first or a further page', async (_, answer) => {
    const { list, asked, reply, more, state } = await listWith()
    void list.reload()
    await reply(0, answer)
    expect([state().status, state().finished]).toEqual(['failed', false])
    state().onRetry()
    await reply(1, rows('a', 'b'))
    more()
    await reply(2, answer)
    more() // scrolling doesn't retry
    expect([list.rows.value, state().stopped]).toEqual([['a', 'b'], true])
    state().onRetry()
    await reply(3, rows('c'))
    expect([list.rows.value, asked]).toEqual([
      ['a', 'b', 'c'],
      ['1', '1', '2', '2'],
    ])
  })
})

it('empties the list on a new search, and shows only the reply to the latest one', async () => {
  const { list, asked, reply, type, state } = await listWith()
  void list.reload()
  await reply(0, rows('old', 'older'))
  type('new')
  expect(list.rows.value).toEqual(['old', 'older']) // typing alone doesn't search
  list.search.value.onSearch()
  expect([list.rows.value, state().status, state().narrowed]).toEqual([[], 'loading', true])
  type('newest')
  list.search.value.onSearch()
  await reply(2, rows('z'))
  await reply(1, rows('y'))
  expect([list.rows.value, asked]).toEqual([['z'], ['1', '1new', '1newest']])
})

it('reloads the list for another tab', async () => {
  const { list, asked, reply } = await listWith({ ask: (text, tab) => `${text}#${tab}` })
  void list.reload()
  await reply(0, rows('a', 'b'))
  list.tab.value = 1
  expect([list.rows.value, asked]).toEqual([[], ['1#0', '1#1']])
})

it('applies a newly typed search text to a reload, but not to a further page', async () => {
  const { list, asked, reply, more, type } = await listWith()
  void list.reload()
  await reply(0, rows('a', 'b'))
  type('tea')
  more()
  await reply(1, rows('c'))
  void list.reload()
  expect(asked).toEqual(['1', '2', '1tea'])
})

describe('a reload of several pages', () => {
  /** Five pages of two rows each. A row's first letter is its id. */
  const loaded = ['ab', 'cd', 'ef', 'gh', 'ij']
  /** A list that has loaded these pages, and is reloading them. `changed`: after a change by the user. */
  async function reloading(changed = false) {
    const all = await listWith({ idOf: row => row[0]! })
    void all.list.reload()
    for (const [at, page] of loaded.entries()) {
      all.more()
      await all.reply(at, rows(...page))
    }
    all.asked.length = 0
    void all.list.reload({ changed })
    return { ...all, reply: (at: number, answer: Answer<string[]>) => all.reply(5 + at, answer) }
  }
  it('keeps the old rows of each page until its new ones arrive', async () => {
    const { list, asked, reply, state } = await reloading()
    for (const [at, page] of ['ac', 'de', 'fg', 'hi'].entries()) await reply(at, rows(...page)) // a colleague has deleted b
    expect([list.rows.value.join(''), state().finished]).toEqual(['acdefghij', false])
    await reply(4, rows('j2'))
    expect([list.rows.value.join(''), state().finished, asked]).toEqual(['acdefghij2', true, ['1', '2', '3', '4', '5']])
  })
  it.each([
    ['keeps the old rows', false, 0, 'abcdefghij', 'ready'],
    ['removes the old rows after a change', true, 0, '', 'failed'],
    ['keeps the old rows after a change, if the page is far from the visible rows', true, 4, 'abcdefghij', 'ready'],
  ])('if a page fails to load, %s', async (_, changed, lostAt, left, status) => {
    const { list, asked, reply, state } = await reloading(changed)
    for (let at = 0; at < asked.length; at++) await reply(at, at === lostAt ? lost : rows(...loaded[at]!))
    expect([list.rows.value.join(''), state().status, state().stopped]).toEqual([left, status, true])
    const before = asked.length
    state().onRetry()
    expect(asked[before]).toBe(`${lostAt + 1}`)
  })
  it('has ended only after the last page, or a retry would seem to have failed', async () => {
    const { list, reply } = await reloading()
    let isEnded = false
    void list.reload().then(() => (isEnded = true))
    for (const at of [0, 1, 2, 3]) await reply(4 + at, rows(...loaded[at]!))
    expect(isEnded).toBe(false)
    await reply(8, rows('i', 'j'))
    expect(isEnded).toBe(true)
  })
  it('loads a further page before it reloads the rest, if the user scrolls on', async () => {
    const { list, asked, reply, more, state } = await reloading()
    more()
    more()
    for (let at = 0; at < 4; at++) await reply(at, rows(...loaded[at]!))
    expect([asked, state().loading]).toEqual([['1', '2', '3', '4', '6', '5'], true])
    await reply(4, lost)
    await reply(5, rows('i', 'j'))
    expect([state().loading, state().stopped]).toEqual([false, true])
    state().onRetry()
    await reply(6, rows('k'))
    expect([asked.at(-1), list.rows.value.join(''), state().finished]).toEqual(['6', 'abcdefghijk', true])
  })
  it('shows a further page while the reload is still in flight', async () => {
    const { list, asked, reply, more } = await reloading()
    more()
    expect(asked).toEqual(['1', '2', '3', '4', '6'])
    await reply(4, rows('k'))
    expect([list.rows.value.join(''), asked.length]).toEqual(['abcdefghijk', 5])
  })
  it('shows each row once if the server returns the same rows for every page', async () => {
    const { list, reply, more, state } = await listWith()
    void list.reload()
    await reply(0, rows('a', 'b'))
    void list.reload()
    more()
    await reply(1, rows('a', 'b'))
    await reply(2, rows('a', 'b'))
    expect([list.rows.value, state().finished]).toEqual([['a', 'b'], true])
  })
})

describe('a reload of a long list', () => {
  const size = 100
  /** The row '5.40' is row 40 of page 5. */
  const page = (number: number) => Array.from({ length: size }, (_, row) => `${number}.${row}`)
  const places = () =>
    [...document.querySelectorAll('.scroll-row')].map(row => [row.textContent, row.getBoundingClientRect().top])
  /** Loads so many pages, and scrolls to this row. */
  async function scrolledTo(row: string, pages: number) {
    const all = await listWith({ endsOn: size, idOf: row => row.split(' ')[0]! }, { isShown: true })
    void all.list.reload()
    for (let number = 1; number <= pages; number++) {
      all.more()
      await all.reply(number - 1, rows(...page(number)))
    }
    const view = document.querySelector('.scroll-list')!
    const [number, place] = row.split('.').map(Number)
    await expect
      .poll(() => {
        view.scrollTop = (view.scrollHeight / pages) * (number! - 1 + place! / size) - 100
        return all.shows(row)
      })
      .toBe(true)
    const seen = places().find(([text]) => text === row)!
    all.asked.length = 0
    return { ...all, seen, reply: (at: number, answer: Answer<string[]>) => all.reply(pages + at, answer) }
  }
  it('loads the pages around the visible rows first, then a further page, then the rest', async () => {
    const { list, asked, reply, more } = await scrolledTo('5.40', 7)
    void list.reload()
    expect(asked).toEqual(['3', '4', '5', '6'])
    more()
    await reply(0, rows(...page(3)))
    await reply(1, rows(...page(4)))
    await reply(2, rows('5.0 sold', ...page(5).slice(1)))
    await reply(3, rows(...page(6)))
    expect(list.rows.value).toHaveLength(7 * size)
    expect(list.rows.value[4 * size]).toBe('5.0 sold')
    expect(asked).toEqual(['3', '4', '5', '6', '8', '7', '1', '2'])
  })
  it('keeps the visible rows in place when rows above were deleted', async () => {
    const { list, asked, reply, seen } = await scrolledTo('5.40', 7)
    void list.reload()
    const left = Array.from({ length: 7 }, (_, n) => page(n + 1))
      .flat()
      .slice(50)
      .map(row => `${row} anew`)
    for (let at = 0; at < 7; at++) {
      await expect.poll(() => asked.length).toBeGreaterThan(at)
      await reply(at, rows(...left.slice((Number(asked[at]) - 1) * size).slice(0, size)))
      if (at >= 3) await expect.poll(places).toContainEqual(['5.40 anew', seen[1]])
    }
    expect(list.rows.value).toEqual(left)
  })
  it.each([7, 70])('keeps the visible rows in place when %i rows were added above', async count => {
    const { list, asked, reply, seen } = await scrolledTo('1.40', 1)
    void list.reload()
    const all = [...page(0).slice(0, count), ...page(1), ...page(2)]
    for (const at of [0, 1]) await reply(at, rows(...all.slice(at * size).slice(0, size)))
    await expect.poll(places).toContainEqual(seen)
    expect([asked, list.rows.value]).toEqual([['1', '2'], all.slice(0, 2 * size)])
  })
  it('keeps the reloaded rows after a change, even if the page below them fails to load', async () => {
    const { list, asked, reply, state } = await scrolledTo('3.40', 3)
    void list.reload({ changed: true })
    expect(asked).toEqual(['1', '2', '3', '4'])
    for (const at of [0, 1, 2]) await reply(at, rows(...page(at)))
    await reply(3, lost)
    expect([list.rows.value.length, state().status, state().stopped]).toEqual([3 * size, 'ready', true])
    expect(list.rows.value[0]).toBe('0.0')
    state().onRetry()
    await reply(4, rows(...page(3)))
    expect([asked.at(-1), list.rows.value.length]).toEqual(['4', 4 * size])
  })
})

it('reloads with the chosen filter, and clears it together with the search text', async () => {
  const { list, asked, reply, type, state } = await listWith({
    filter: () => [{ key: 'kind', title: 'Kind', options: [{ value: 'cold', text: 'Cold' }] }],
    ask: (text, _, { kind = '' }) => `${text}#${kind}`,
  })
  void list.reload()
  type('tea')
  list.filter.value.drawer.onConfirm({ kind: 'cold' })
  await reply(1, none)
  expect([state().narrowed, list.filter.value.active]).toEqual([true, true])
  state().onClear()
  await reply(2, rows('a'))
  expect([asked, list.filter.value.active, list.search.value.modelValue]).toEqual([
    ['1#', '1tea#cold', '1#'],
    false,
    '',
  ])
})

describe('tabs and searches within the loaded rows', () => {
  const narrowing = {
    ask: () => '',
    inTab: (row: string, tab: number) => !tab || row.startsWith('hot'),
    matches: (row: string, text: string) => row.includes(text),
  }
  it('shows only the rows that match both', async () => {
    const { list, asked, reply, type } = await listWith(narrowing)
    void list.reload()
    await reply(0, rows('cold tea', 'hot cola', 'hot tea'))
    list.tab.value = 1
    expect(list.rows.value).toEqual(['hot cola', 'hot tea'])
    type('tea')
    expect(list.rows.value).toHaveLength(2) // typing alone doesn't search
    list.search.value.onSearch()
    expect([list.rows.value, asked]).toEqual([['hot tea'], ['1']])
  })
  it('loads more pages until a row matches, and offers a retry if a page fails', async () => {
    const { list, asked, reply, state, see, miss } = await listWith(narrowing, { isShown: true })
    void list.reload()
    await reply(0, rows('cold tea', 'cold cola'))
    list.tab.value = 1
    await expect.poll(() => asked).toEqual(['1', '2'])
    expect(state().status).toBe('loading')
    await reply(1, lost)
    expect(state().status).toBe('failed')
    state().onRetry()
    await reply(2, rows('cold milk', 'cold juice'))
    await expect.poll(() => asked).toEqual(['1', '2', '2', '3'])
    await reply(3, rows('hot tea'))
    await see('hot tea')
    await miss('cold')
  })
})

describe('a pull in a list of several pages', () => {
  const loaded = [rows('a', 'b'), rows('c', 'd'), rows('e', 'f')]
  async function pulled(options: Partial<PagedListOptions<string, string>> = {}, first = ['1']) {
    const all = await listWith({ idOf: row => row[0]!, ...options })
    void all.list.reload()
    for (const [at, page] of loaded.entries()) {
      await all.reply(at, page)
      all.more()
    }
    await all.reply(3, lost)
    all.asked.length = 0
    all.state().onRefresh()
    await expect.poll(() => all.asked).toEqual(first)
    return { ...all, reply: (at: number, answer: Answer<string[]>) => all.reply(4 + at, answer) }
  }
  it('ends with the first page, and scrolling loads the others again', async () => {
    const { list, asked, reply, more, state } = await pulled()
    await reply(0, rows('z', 'a'))
    expect([list.rows.value, state().refresh, state().finished]).toEqual([['z', 'a'], false, false])
    more()
    await reply(1, rows('b', 'c'))
    expect([list.rows.value, asked]).toEqual([
      ['z', 'a', 'b', 'c'],
      ['1', '2'],
    ])
  })
  it('also reloads the further pages that are visible', async () => {
    const { list, asked, reply, state } = await pulled()
    state().onLastVisible('c')
    await reply(0, rows('z', 'a'))
    expect([list.rows.value, state().refresh, asked]).toEqual([['z', 'a', 'c', 'd'], false, ['1', '2']])
    await reply(1, rows('b', 'c'))
    expect([list.rows.value, asked.length]).toEqual([['z', 'a', 'b', 'c'], 2])
  })
  it('reloads all pages while the user selects rows', async () => {
    const { list, reply } = await pulled({ keepsAll: () => true }, ['1', '2', '3'])
    for (const [at, page] of [rows('z', 'a'), rows('b', 'c'), rows('d', 'e')].entries()) await reply(at, page)
    expect(list.rows.value.join('')).toBe('zabcde')
  })
  it('reloads all pages if the user retries, since the first one takes long', async () => {
    const { list, asked, reply, state } = await pulled()
    state().onRetry()
    expect(asked).toEqual(['1', '1', '2', '3'])
    for (const [at, page] of [rows('z', 'a'), rows('b', 'c'), rows('d', 'e')].entries()) await reply(1 + at, page)
    expect(list.rows.value.join('')).toBe('zabcde')
  })
  it('keeps all rows if the first page fails to load, also the array that pages watch', async () => {
    const { list, asked, reply, state } = await pulled()
    const before = list.all.value
    await reply(0, lost)
    expect([list.all.value === before, state().refresh, asked]).toEqual([true, false, ['1']])
  })
})

it('offers a retry if a pull fails like the first load', async () => {
  const { list, asked, reply, state } = await listWith()
  void list.reload()
  await reply(0, lost)
  state().onRefresh()
  await expect.poll(() => asked).toEqual(['1', '1'])
  await reply(1, lost)
  expect([state().status, state().refresh]).toEqual(['failed', false])
})

it('reloads shortly after a pull', async () => {
  const { list, asked, reply, state } = await listWith()
  void list.reload()
  await reply(0, rows('a', 'b'))
  state().onRefresh()
  expect([asked, state().refresh]).toEqual([['1'], true])
  await expect.poll(() => asked).toEqual(['1', '1'])
  await reply(1, rows('z'))
  expect([list.rows.value, state().refresh, notice.value]).toEqual([['z'], false, undefined])
})
