/*
 * Measures rendered components in the browser. One test swaps the picture of a mounted component
 * and follows the height of its `img`; the other compares the right edges of a long amount and its
 * row.
 */
import { expect, it, onTestFinished } from 'vitest'
import { h, nextTick, reactive, type Component } from 'vue'
import { showPart } from '@kit'
import RoundPicture from '@/ui/RoundPicture.vue'
import GoodsTile from '../lanes/GoodsTile.vue'
import GoodsPicture from './GoodsPicture.vue'
import GoodsRow from './GoodsRow.vue'

/** Makes an `img` as high as its picture: 0 px until that has loaded. A reused `img` would keep the old height. */
function drawnHeight() {
  // `!important` beats heights from the components' ordinary rules, which would hide whether a
  // picture has loaded. The style is removed after each test so that it can't affect the next.
  const style = document.createElement('style')
  style.textContent = 'img { height: auto !important }'
  document.head.append(style)
  onTestFinished(() => style.remove())
  // Looks up the `img` at each call, so it also finds one that has replaced the first. It needs a
  // mounted component.
  return () => document.querySelector('img')!.offsetHeight
}

it.each<[string, Component, (picture: string) => object]>([
  ['a person', RoundPicture, address => ({ address })],
  ['goods', GoodsPicture, cover => ({ cover })],
  ['a lane', GoodsTile, picture => ({ content: { picture, figures: [] } })],
])('hides the old picture of %s while the next one loads', async (what, part, given) => {
  const height = drawnHeight()
  const page = reactive(given('/icon.svg'))
  await showPart(part, page)
  // The old picture must be visible first, or the 0 below would prove nothing.
  await expect.poll(height).toBeGreaterThan(0)
  Object.assign(page, given(`/icon-180.png?${what}`)) // not in the cache yet
  // Waits for Vue to update the page, not for the new picture to load.
  await nextTick()
  expect(height()).toBe(0)
})

it('keeps an amount in the millions within its row on a narrow phone', async () => {
  const figures = [{ label: 'Цена со скидкой', value: '1234567.89' }]
  const row = () => h('div', { lang: 'ru', style: 'width: 198px' }, h(GoodsRow, { title: 'Tea', figures }))
  await showPart(row, {})
  const right = (element: string) => document.querySelector(element)!.getBoundingClientRect().right
  // Allows 1 px for fractions: if the row ends at 198, the number may end at 199.
  expect(right('.figures .num')).toBeLessThanOrEqual(right('.goods') + 1)
})
