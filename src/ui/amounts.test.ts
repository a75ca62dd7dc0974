/*
 * Draws amounts in a real browser and measures the boxes of their text, because wrapping and
 * overlap only show in the layout. The tests mount a part or open the app, then measure the `dd`
 * elements or words that the document holds at that moment.
 */
import { expect, it, onTestFinished } from 'vitest'
import { page as screen } from 'vitest/browser'
import { openApp, showPart } from '@kit'
import FigureGrid from './FigureGrid.vue'
import LabelValue from './list/LabelValue.vue'

/** The rendered boxes of a value, one per line. */
function drawn(value: Element) {
  // A block's own `getClientRects` gives one box however often its text wraps, so a range over the
  // contents is measured instead.
  const text = document.createRange()
  text.selectNodeContents(value)
  return [...text.getClientRects()]
}
const values = () => [...document.querySelectorAll('dd')].map(drawn)

it.each([
  ['1284.50', 3],
  ['HK$12345.67', 3],
  ['HK$12345678.90', 2],
  ['NT$1234567890123456789012.00', 1],
])('shows three sums of %s without wrapping, %i per row', async (value, perRow) => {
  const figures = ['Turnover', 'Refunds', 'Profit'].map(label => ({ label, value }))
  await showPart(FigureGrid, { figures, size: 'large' })
  expect(values().map(lines => lines.length)).toEqual([1, 1, 1])
  const boxes = values().map(([line]) => line!)
  // Sums in the first row share the top of the first box. With two per row, the third has another
  // top and isn't counted.
  expect(boxes.filter(({ top }) => top === boxes[0]!.top)).toHaveLength(perRow)
  boxes.forEach(({ right, top }, i) => {
    const next = boxes[i + 1]
    // A sum must end before its neighbour in the same row begins. The last of a row has none and
    // must end within the screen.
    expect(right).toBeLessThanOrEqual(next?.top === top ? next.left : innerWidth)
  })
})

it('keeps a sum on one line beside a long label, and a text of 200 letters within the screen', async () => {
  const label = 'Rückerstattungsbearbeitungsgebühr'
  await showPart(LabelValue, { rows: [label, 'Name'].map(label => ({ label, value: 'HK$12345678901234.00' })) })
  expect(values().map(lines => lines.length)).toEqual([1, 1])
  await showPart(LabelValue, { rows: [{ label, value: 'x'.repeat(200) }] })
  expect(
    Math.max(
      ...values()
        .flat()
        .map(({ right }) => right),
    ),
  ).toBeLessThanOrEqual(innerWidth)
})

it("doesn't break the words of an amount's label in large text", async () => {
  await screen.viewport(195, 422) // half the width has the effect of text twice as large
  onTestFinished(() => screen.viewport(390, 844))
  const app = await openApp('profile/myWallet/withdrawalRecord', { language: 'en' })
  await app.see('Total withdrawn')
  const words = [...document.querySelectorAll('.figure-grid .word')]
  // A word broken in two would count 2 lines here.
  expect(words.map(word => [word.textContent, drawn(word).length])).toContainEqual(['withdrawn', 1])
})
