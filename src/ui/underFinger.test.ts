import { beforeEach, describe, expect, it, onTestFinished } from 'vitest'
import { h, reactive } from 'vue'
import { liftFingers, showPart, swipe } from '@kit'
import ScrollList from './list/ScrollList.vue'
import { quickTap } from './overlay/lastTap'
import './underFinger' // the app loads it a moment after its first page

const frames = async (count: number) => {
  while (count--) await new Promise(requestAnimationFrame)
}

/** Rows that say when they are tapped. What has come stays new to the user until `look`. */
async function showRows(items: string[], alike = false) {
  const tapped: string[] = []
  const page = reactive({ items, alike })
  const part = await showPart(ScrollList, page, {
    top: () => h('button', { class: 'list-row', onClick: () => tapped.push('Top') }, 'Top'),
    default: ({ item } = { item: '' }) => h('button', { class: 'list-row', onClick: () => tapped.push(item) }, item),
  })
  quickTap.unseen = 60_000
  onTestFinished(() => void (quickTap.unseen = NaN))
  return { part, page, tapped, look: () => void (quickTap.unseen = NaN) }
}
/** Later than anything that the last tap has changed. */
async function later() {
  const since = performance.now()
  await expect.poll(() => performance.now() - since).toBeGreaterThan(150)
}

describe('a tap is for what the user has seen', () => {
  beforeEach(later)

  it.each([
    { what: 'a row that went', then: ['B', 'C'], taps: 'B' },
    { what: 'one that a new row has pushed down', then: ['New', 'A', 'B', 'C'], taps: 'New' },
    { what: 'one that a new row has pushed down, too', then: ['New', 'A', 'B', 'C'], taps: 'A' },
    { what: 'a row whose element it took over', then: ['New', 'B', 'C'], taps: 'New', alike: true },
  ])('not for what has come in the place of $what', async ({ then, taps, alike }) => {
    const { part, page, tapped, look } = await showRows(['A', 'B', 'C'], alike)
    await later()
    page.items = then
    await part.tap(taps)
    expect(tapped).toEqual([])
    look()
    await part.tap(taps)
    expect(tapped).toEqual([taps])
  })

  it.each([
    { what: 'what has stayed in its place', then: ['A', 'C'], taps: ['Top', 'A'] },
    { what: 'what has come where nothing was', then: ['A', 'B', 'C', 'New'], taps: ['New'] },
  ])('but $what answers at once', async ({ then, taps }) => {
    const { part, page, tapped } = await showRows(['A', 'B', 'C'])
    await later()
    page.items = then
    for (const row of taps) await part.tap(row)
    expect(tapped).toEqual(taps)
  })

  it('and so does what he has changed himself', async () => {
    const { part, page, tapped } = await showRows(['A', 'B', 'C'])
    await later()
    part.element('A')!.addEventListener('click', () => (page.items = ['B', 'C']))
    await part.tap('A')
    await part.tap('B')
    expect(tapped).toEqual(['A', 'B'])
  })
})

it('a touch is for the row that it began on, or for none', async () => {
  const { part, page, tapped, look } = await showRows(['A', 'B', 'C'])
  look()
  const clicked = new Promise(resolve => addEventListener('click', resolve, { capture: true, once: true }))
  await swipe(() => part.element('A')!, [{}], { stay: true })
  page.items = ['B', 'C']
  await frames(2)
  await liftFingers()
  await clicked
  expect(tapped).toEqual([])
})
