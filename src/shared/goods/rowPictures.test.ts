/*
 * Checks that a picture disappears as soon as the props of its component name another one.
 * `reactive` props let the test change them after mounting, and the height of the `img` shows what
 * is drawn.
 */
import { expect, it, onTestFinished } from 'vitest'
import { nextTick, reactive, type Component } from 'vue'
import { showPart } from '@kit'
import RoundPicture from '@/ui/RoundPicture.vue'
import GoodsTile from '../lanes/GoodsTile.vue'
import GoodsPicture from './GoodsPicture.vue'

/** How high the picture is that a browser draws, whichever was asked for since. */
function drawnHeight() {
  const style = document.createElement('style')
  style.textContent = 'img { height: auto !important }'
  document.head.append(style)
  onTestFinished(() => style.remove())
  return () => document.querySelector('img')!.offsetHeight
}

it.each<[string, Component, (picture: string) => object]>([
  ['a person', RoundPicture, address => ({ address })],
  ['a goods', GoodsPicture, cover => ({ cover })],
  ['a lane', GoodsTile, picture => ({ face: { picture, figures: [] } })],
])('the picture of %s goes at once when its row shows another one', async (what, part, given) => {
  const height = drawnHeight()
  const page = reactive(given('/icon.svg'))
  await showPart(part, page)
  await expect.poll(height).toBeGreaterThan(0)
  // The query differs by component, as in "?a person", so an earlier case can't have loaded the
  // same address.
  Object.assign(page, given(`/icon-180.png?${what}`)) // nobody has asked for it yet
  await nextTick()
  // Measured once, without polling: waiting would give the new picture time to load.
  expect(height()).toBe(0)
})
