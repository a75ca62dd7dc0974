import { describe, expect, it, onTestFinished } from 'vitest'
import { userEvent } from 'vitest/browser'
import { h, nextTick, reactive } from 'vue'
import { liftFingers, openApp, showPart, swipe } from '@kit'
import { nav } from '@/navigation/pageStack'
import { aGroup } from '../../../stand-in/records/machines'
import type { LoadState } from '../loadState'
import { tapLimits } from '../overlay/lastTap'
import ScrollList from './ScrollList.vue'

const names = (count: number) => Array.from({ length: count }, (_, i) => `Row ${i}`)
const row = ({ item } = { item: '' }) => h('button', { class: 'list-row' }, item)
const show = (page: object, slots = {}) => showPart(ScrollList, page, { default: row, ...slots })

const list = () => document.querySelector('.page:not(.under) .scroll-list')!
const rendered = () => [...document.querySelectorAll('.scroll-row')].map(element => element.textContent)
/** The text and the top of each visible row. More rows are rendered beyond the edges. */
const seen = () => {
  const { top, bottom } = list().getBoundingClientRect()
  return [...document.querySelectorAll('.page:not(.under) .scroll-row')].flatMap(element => {
    const box = element.getBoundingClientRect()
    return box.bottom > top && box.top < bottom ? [[element.textContent, Math.round(box.top)]] : []
  })
}
const frames = async (count: number) => {
  while (count--) await new Promise(requestAnimationFrame)
}
async function scrollTo(top: number) {
  list().scrollTo({ top })
  await frames(4)
}
/** Scrolls twice: the last rows are measured only once they have been rendered. */
async function scrollToEnd() {
  await scrollTo(9999)
  await scrollTo(9999)
}

describe('a list emits `more`', () => {
  it('near its end, and renders only the rows near the viewport', async () => {
    const part = await show({ items: names(5000) })
    expect(rendered().length).toBeLessThan(40)
    await scrollTo(2000)
    expect(part.heard).toEqual([])
    await expect
      .poll(async () => {
        await scrollTo(list().scrollHeight)
        return rendered().at(-1)
      })
      .toBe('Row 4999')
    expect(part.heard.at(-1)).toEqual(['more'])
  })

  it("at once if its rows don't fill the screen", async () => {
    const part = await show({ items: names(3) })
    await expect.poll(() => part.heard).toContainEqual(['more'])
  })

  it.each([3, 100])('but not endlessly if no more rows follow the first %i', async count => {
    const page = reactive({
      items: names(count),
      loading: false,
      async onMore() {
        if (page.loading) return
        page.loading = true
        await frames(3)
        page.loading = false
      },
    })
    const part = await show(page)
    const asked = () => part.heard.filter(([event]) => event === 'more').length
    await scrollTo(list().scrollHeight)
    await expect.poll(asked).toBeGreaterThan(0)
    await scrollTo(list().scrollHeight) // so that the loading indicator is on the screen when it disappears
    await expect.poll(() => page.loading).toBe(false)
    const before = asked()
    await frames(20)
    expect(asked()).toBe(before)
  })
})

it('renders all rows of a short list before the user scrolls', async () => {
  await show({ items: names(60) })
  await expect.poll(() => rendered().length).toBe(60)
})

describe('a list shows', () => {
  const end = '已经没有更多了~'
  it.each([
    ['nothing below its rows if there may be more', { items: names(1) }, 'Row 0'],
    ['below its rows that there are no more', { items: names(1), finished: true }, `Row 0 ${end}`],
    ['that more rows are loading', { items: names(1), loading: true }, 'Row 0 请求中...'],
    ['a retry button if more rows have failed to load', { items: names(1), stopped: true }, 'Row 0 加载失败 重试'],
    ['that its first rows are loading', { items: [], status: 'loading' }, '请求中...'],
    ['a retry button if it has failed to load', { items: [], status: 'failed' }, '加载失败 重试'],
    ["the page's text for an empty list", { items: [], finished: true, emptyText: 'No machine yet' }, 'No machine yet'],
    ['a button to clear the filter that hides all rows', { items: [], narrowed: true }, '没有符合条件的内容 清除条件'],
  ])('%s', async (_, page, text) => {
    await show(page)
    await expect.poll(() => (list() as HTMLElement).innerText.replace(/\s+/g, ' ').trim()).toBe(text)
  })

  it('a retry button in place of a record that has failed to load', async () => {
    const page = reactive({ status: 'failed' })
    const part = await show(page, { default: () => h('p', 'The record') })
    expect(part.shows('The record')).toBe(false)
    await part.tap('own.list.retry')
    expect(part.heard).toEqual([['retry']])
    page.status = 'ready'
    await part.see('The record')
  })
})

describe('pulling a list down', () => {
  it.each([
    { way: 'far enough', x: 10, y: 200, at: 0, asks: 1 },
    { way: 'a little', x: 0, y: 60, at: 0, asks: 0 },
    { way: 'sideways', x: 200, y: 150, at: 0, asks: 0 },
    { way: "while it isn't at its top", x: 0, y: 200, at: 500, asks: 0 },
    { way: 'while it refreshes', x: 0, y: 200, at: 0, page: { refresh: true }, asks: 0 },
    { way: 'while the user edits it', x: 0, y: 200, at: 0, page: { noRefresh: true }, asks: 0 },
  ])('$way: emits `refresh` $asks times', async ({ x, y, at, page, asks }) => {
    const part = await show({ items: names(100), ...page })
    await scrollTo(at)
    await part.drag(x, y)
    expect(part.heard.filter(([event]) => event === 'refresh')).toHaveLength(asks)
  })

  it.each([
    ['far enough', 1, 200],
    ['a little', 0, 60],
  ])('%s while rows replace the loading indicator under the finger: emits `refresh` %i times', async (_, asks, y) => {
    const page = reactive<{ status: LoadState; items: string[] }>({ status: 'loading', items: [] })
    const part = await show(page)
    const loading = () => part.element('tips.loading')!
    await swipe(loading, [{ by: { y } }], { stay: true })
    Object.assign(page, { status: 'ready', items: names(100) })
    await part.see('Row 0')
    await liftFingers()
    await expect.poll(() => document.querySelector<HTMLElement>('.pull')!.offsetHeight).toBe(0)
    expect(part.heard.filter(([event]) => event === 'refresh')).toHaveLength(asks)
  })
})

describe('a tap', () => {
  interface Stock {
    id: string
    left?: number
  }
  const rowsOf = (ids: string[], left = 0) => ids.map((id): Stock => ({ id, left }))
  /** Renders rows, and adds the id of each tapped one to `tapped`. Until `look` is called, the user can't have seen any change. */
  async function showRows(items: Stock[], given = {}) {
    const tapped: string[] = []
    const page = reactive({ items, keyOf: (row: unknown) => (row as Stock).id, ...given })
    const part = await showPart(ScrollList, page, {
      default: ({ item } = { item: { id: '' } as Stock }) =>
        h('button', { class: 'list-row', onClick: () => tapped.push(item.id) }, `${item.id}: ${item.left}`),
    })
    await frames(2) // shows the rows to the user
    tapLimits.unseen = 60_000
    const look = () => void (tapLimits.unseen = NaN)
    onTestFinished(look)
    return { part, page, tapped, look }
  }

  /** Taps a row at once. `down` is a part of its height: 0 taps its top, 1.1 just below it. */
  function press(row: Element, down: number) {
    const { left, top, height } = row.getBoundingClientRect()
    const place = { clientX: left + 5, clientY: top + height * down }
    row.dispatchEvent(new PointerEvent('click', { bubbles: true, detail: 1, ...place }))
  }

  it.each([
    { what: 'a row that has moved up to the place of a removed one', then: ['B', 'C'], taps: 'B' },
    { what: 'a new row at the place of another one', then: ['New', 'A', 'B', 'C'], taps: 'New' },
    { what: 'a row that a new one has pushed down', then: ['New', 'A', 'B', 'C'], taps: 'A' },
    {
      what: 'a new row that reuses the element of a removed one',
      then: ['New', 'B', 'C'],
      taps: 'New',
      given: { alike: true },
    },
  ])('does nothing on $what until the user can have seen it', async ({ then, taps, given }) => {
    const { part, page, tapped, look } = await showRows(rowsOf(['A', 'B', 'C']), given)
    page.items = rowsOf(then)
    await part.tap(`${taps}: 0`)
    expect(tapped).toEqual([])
    look()
    await part.tap(`${taps}: 0`)
    expect(tapped).toEqual([taps])
  })

  it.each([
    ['scrolled', () => list().scrollBy({ top: 60 })],
    ['reloaded', (page: { items: Stock[] }) => void (page.items = [...page.items])],
  ])('counts above a removed row, but not below it, even if the list is then %s', async (_, then) => {
    const { part, page, tapped } = await showRows(rowsOf(names(50)))
    await frames(5)
    const slide = (aside: string) => void ((list() as HTMLElement).style.translate = aside)
    slide('-90%') // as while its page slides in
    page.items = page.items.filter(({ id }) => id !== 'Row 5')
    await new Promise(resolve => setTimeout(resolve, 50))
    slide('')
    then(page)
    await frames(5)
    await part.tap('Row 6: 0')
    await part.tap('Row 4: 0')
    expect(tapped).toEqual(['Row 4'])
  })

  it('does nothing on a moved row that a busy phone has not shown yet', async () => {
    const { part, page, tapped } = await showRows(rowsOf(['A', 'B', 'C']))
    tapLimits.unseen = 0
    page.items = rowsOf(['B', 'C'])
    await nextTick()
    const came = performance.now()
    while (performance.now() < came + 5);
    press(part.element('B: 0')!, 0.1)
    expect(tapped).toEqual([])
  })

  it('does nothing if another row moves under the finger during the tap', async () => {
    const { part, page, tapped } = await showRows(rowsOf(['A', 'B', 'C']))
    const clicked = new Promise(resolve => addEventListener('click', resolve, { capture: true, once: true }))
    await swipe(() => part.element('A: 0')!, [{}], { stay: true })
    page.items = rowsOf(['B', 'C'])
    await frames(2)
    await liftFingers()
    await clicked
    expect(tapped).toEqual([])
  })

  it('counts at once on a row that has stayed, and on a new row below the last one', async () => {
    const { part, page, tapped } = await showRows(rowsOf(['A', 'B']))
    page.items = rowsOf(['A', 'New'], 7)
    await part.tap('A: 7')
    page.items = rowsOf(['A', 'New', 'Last'], 8)
    for (const id of ['A', 'Last']) await part.tap(`${id}: 8`)
    expect(tapped).toEqual(['A', 'A', 'Last'])
  })

  it('counts after a reload on the row that the browser reports, even if the finger is just below that row', async () => {
    const { part, page, tapped } = await showRows(rowsOf(['A', 'B']))
    page.items = rowsOf(['A', 'B'], 7)
    await part.see('A: 7')
    press(part.element('A: 7')!, 1.1)
    expect(tapped).toEqual(['A'])
  })

  it("counts at once on a row that the user's last tap has moved", async () => {
    const { part, page, tapped } = await showRows(rowsOf(['A', 'B', 'C']))
    part.element('A: 0')!.addEventListener('click', () => (page.items = rowsOf(['B', 'C'])))
    for (const id of ['A', 'B']) await part.tap(`${id}: 0`)
    expect(tapped).toEqual(['A', 'B'])
  })

  it('counts on a row that has stayed while rows above it were removed, even if the user then scrolls', async () => {
    const { part, page, tapped } = await showRows(rowsOf(names(100)))
    await scrollTo(2000)
    const nameOf = (at: number) => String(seen()[at]![0])
    const [gone, held] = [2, 4].map(at => nameOf(at).slice(0, -3)) // without ": 0"
    page.items = rowsOf(names(100).filter((id, at) => at > 4 && id !== gone))
    await frames(5)
    const visible = seen().map(([name]) => String(name).slice(0, -3))
    expect(visible).toContain(held)
    list().scrollBy({ top: 60 })
    await frames(5)
    await part.tap(`${visible[1]}: 0`)
    expect(tapped).toEqual([visible[1]])
  })

  it('counts after a refresh only where it would have hit the same row before the indicator closed', async () => {
    const { part, page, tapped } = await showRows(rowsOf(['A', 'B', 'C']), { refresh: true })
    for (const row of document.querySelectorAll<HTMLElement>('.list-row')) row.style.height = '100px'
    const top = () => part.element('B: 0')!.getBoundingClientRect().top - list().getBoundingClientRect().top
    await expect.poll(top).toBeGreaterThan(147)
    Object.assign(page, { refresh: false })
    await expect.poll(top).toBeLessThan(102)
    press(part.element('B: 0')!, 0.2) // where A was before
    expect(tapped).toEqual([])
    press(part.element('B: 0')!, 0.8) // where B was before
    expect(tapped).toEqual(['B'])
  })
})

it('renders the visible rows, however high the content above them is', async () => {
  await show({ items: names(500) }, { top: () => h('div', { style: 'height: 1500px' }, 'Summary') })
  await scrollTo(1500)
  const { top, bottom } = list().getBoundingClientRect()
  const rows = [...document.querySelectorAll('.scroll-row')].map(element => element.getBoundingClientRect())
  expect(rows[0]!.top).toBeLessThanOrEqual(top + 1)
  expect(rows.at(-1)!.bottom).toBeGreaterThanOrEqual(bottom)
})

describe('rows of different heights', () => {
  const height = (index: number) => 30 + (index % 7) * 25
  const uneven = {
    default: ({ item, index } = { item: '', index: 0 }) => h('div', { style: `height: ${height(index)}px` }, item),
  }
  const boxes = () => {
    const { top, bottom } = list().getBoundingClientRect()
    return [...document.querySelectorAll('.scroll-row')]
      .map(element => element.getBoundingClientRect())
      .filter(box => box.bottom > top && box.top < bottom)
  }

  it('follow one another without gaps or overlaps', async () => {
    await show({ items: names(400) }, uneven)
    for (let top = 0; top < 6000; top += 700) {
      await scrollTo(top)
      const shown = boxes()
      expect(shown.length).toBeGreaterThan(3)
      for (const [i, box] of shown.slice(1).entries()) expect(box.top).toBeCloseTo(shown[i]!.bottom, 0)
    }
  })

  it("don't jump while the user scrolls up to rows whose height was only estimated", async () => {
    await show({ items: names(400) }, uneven)
    await scrollTo(9000) // past rows that were never rendered
    await new Promise(resolve => setTimeout(resolve, 300)) // until the rows just beyond the screen are rendered
    for (let step = 0; step < 20; step++) {
      const [name, top] = seen()[2]!
      list().scrollBy({ top: -150 })
      await frames(3)
      expect(seen().find(([other]) => other === name)).toEqual([name, expect.closeTo(Number(top) + 150, -0.5)])
    }
  })
})

it('puts the elements of a table into the order of its rows once scrolling has ended', async () => {
  await show({ items: names(300) }, { head: () => h('div', 'Titles') })
  for (let top = 0; top <= 4000; top += 130) await scrollTo(top)
  const rises = (numbers: number[]) => numbers.every((number, i) => !i || number > numbers[i - 1]!)
  await expect.poll(() => rises(rendered().map(text => Number(text.slice(4))))).toBe(true)
  expect(seen().length).toBeGreaterThan(5)
  expect(rises(seen().map(([, top]) => Number(top)))).toBe(true)
})

it('keeps the visible rows in place when rows are added or removed above, unless the page scrolls to the top', async () => {
  const page = reactive({ items: names(60), top: 0 })
  await show(page, {
    default: ({ item } = { item: '' }) => h('div', { style: `height: ${40 + item.length * 10}px` }, item),
  })
  await scrollTo(2500)
  await frames(5)
  const [name, top] = seen()[0]! // below it, new rows may come into view
  page.items = ['New first', ...page.items.flatMap((old, i) => (i % 7 ? [old] : [old, `New ${i}`])), 'New last']
  await frames(5)
  const isInPlace = () =>
    expect.poll(() => seen().find(([other]) => other === name)).toEqual([name, expect.closeTo(Number(top), -0.5)])
  await isInPlace()
  page.items = page.items.filter((_, i) => i > 5)
  await frames(5)
  await isInPlace()
  page.items = ['Newest', ...page.items]
  page.top++
  await expect.poll(() => [list().scrollTop, seen()[0]![0]]).toEqual([0, 'Newest'])
})

it('keeps the visible rows in place, and their elements, when rows are added twice within a frame', async () => {
  const page = reactive({ items: names(100) })
  await show(page)
  await scrollTo(2500)
  const before = seen()
  const touched = [...document.querySelectorAll('.scroll-row')].find(
    ({ textContent }) => textContent === before[2]![0],
  )!
  for (const at of [0, 60]) {
    page.items = page.items.toSpliced(at, 0, ...names(20).map(name => `New ${name} at ${at}`))
    await nextTick()
  }
  await frames(5)
  expect(seen()).toEqual(before)
  expect(touched.isConnected).toBe(true)
})

it('fills the screen at the end of a list after rows were added at its top and as many removed at its end', async () => {
  const page = reactive({ items: names(100) })
  await show(page)
  await scrollToEnd()
  const before = seen()
  page.items = [...names(14).map(name => `New ${name}`), ...page.items.slice(0, -14)]
  await frames(5)
  expect(seen()).toHaveLength(before.length)
})

it('keeps the end of a list in place when rows above are removed', async () => {
  const page = reactive({ items: names(60) })
  await show(page)
  await scrollToEnd()
  const before = seen()
  expect(before.at(-1)![0]).toBe('Row 59')
  page.items = page.items.filter((_, i) => i < 20 || i > 22)
  await frames(5)
  expect(seen()).toEqual(before)
})

it('keeps the end of a list in place when the loading of more rows is aborted', async () => {
  const page = reactive({ items: names(60), loading: true })
  await show(page)
  await scrollToEnd()
  const before = seen()
  page.loading = false
  await frames(5)
  expect(seen()).toEqual(before)
})

it('keeps the visible rows in place when the first of them is removed together with rows above', async () => {
  const page = reactive({ items: names(100) })
  await show(page)
  await scrollTo(2000)
  const [[first], ...others] = seen() as [[string, number], ...[string, number][]]
  page.items = page.items.filter((name, i) => name !== first && (i < 10 || i > 19))
  await frames(5)
  expect(seen()).toEqual(expect.arrayContaining(others))
})

it.each<[which: string, below: number, where: string, to: number, others: [number, number?]]>([
  ['the first visible', 0, 'top', 0, [1]],
  ['a visible', 2, 'top', 0, [0, 2]],
  ['a lower', 20, 'top', 0, [0]],
  ['the first visible', 0, 'end', 99, [1]],
])('keeps the others in place when %s row (%i) moves to the %s', async (_, below, _where, to, others) => {
  const page = reactive({ items: names(100) })
  await show(page)
  await scrollTo(2000)
  const before = seen()
  await expect.poll(() => rendered().length).toBeGreaterThan(before.length) // also rows just outside the viewport
  const at = page.items.indexOf(String(before[0]![0])) + below
  page.items = page.items.toSpliced(at, 1).toSpliced(to, 0, page.items[at]!)
  await frames(5)
  expect(seen()).toEqual(expect.arrayContaining(before.slice(...others)))
})

it.each<[what: string, height: number, to: (items: string[], first: number) => string[]]>([
  ['a changed row moves to the top', 60, (items, at) => [items[at]!, ...items.toSpliced(at, 1)]],
  ['a changed high card moves to the top', 600, (items, at) => [items[at]!, ...items.toSpliced(at, 1)]],
  ['a changed high card moves to the end', 600, (items, at) => [...items.toSpliced(at, 1), items[at]!]],
  ['as many rows are added as removed', 60, items => ['New 1', 'New 2', ...items.toSpliced(2, 2)]],
])('keeps rows of different heights in place when %s', async (_, height, to) => {
  const page = reactive({ items: names(150) })
  const heightOf = (name: string) => height + (Number(name.slice(4)) % 7) * 25
  await show(page, {
    default: ({ item } = { item: '' }) => h('div', { style: `height: ${heightOf(item)}px` }, item),
  })
  for (let top = 0; top < 20 * height; top += 400) await scrollTo(top)
  await scrollTo(20 * height + 300)
  await frames(5)
  const before = seen()
  page.items = to(page.items, page.items.indexOf(String(before[0]![0])))
  await frames(5)
  expect(seen()).toEqual(expect.arrayContaining(before.slice(1)))
})

it('scrolls to the top when the page changes `top`', async () => {
  const page = reactive({ items: names(500), top: 0 })
  await show(page)
  await scrollTo(700)
  page.top++
  await expect.poll(() => list().scrollTop).toBe(0)
})

it('lets the Tab key reach rows that were not rendered yet', async () => {
  const part = await show({ items: names(500) })
  await part.see('Row 0')
  document.querySelector<HTMLElement>('.scroll-row button')!.focus()
  for (let step = 0; step < 39; step++) await part.press('Tab')
  expect(document.activeElement?.textContent).toBe('Row 39')
})

it('keeps what the user is typing in a row when he scrolls away', async () => {
  const typed: string[] = []
  await show(
    { items: names(500) },
    { default: () => h('input', { onChange: ({ target }: Event) => typed.push((target as HTMLInputElement).value) }) },
  )
  await expect.poll(rendered).not.toEqual([])
  await userEvent.type(document.querySelector('.scroll-row input')!, '12')
  await scrollTo(6000)
  ;(document.activeElement as HTMLElement).blur()
  expect(typed).toEqual(['12'])
})

it('keeps its scroll position when the user returns to its page', async () => {
  const groups = names(300).map((group_title, i) => aGroup({ group_id: i + 1, group_title }))
  const app = await openApp('managementItem_2/machineGroup/machineGroup', { groups })
  await app.see('Row 0')
  await scrollTo(4000)
  const before = seen()
  expect(before.length).toBeGreaterThan(5)
  void nav.open('profile/license/license')
  await app.at('profile/license/license')
  await app.back()
  await app.at('managementItem_2/machineGroup/machineGroup')
  await app.settled()
  await expect.poll(seen).toEqual(before)
})
