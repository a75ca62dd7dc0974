import { expect, it, onTestFinished } from 'vitest'
import { page as screen } from 'vitest/browser'
import { openApp, showPart } from '@kit'
import FigureGrid from './FigureGrid.vue'
import LabelValue from './list/LabelValue.vue'

/** What is drawn of a value: one box a line. */
function drawn(value: Element) {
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
])('three sums of %s stand unbroken, %i in a row', async (value, perRow) => {
  const figures = ['Turnover', 'Refunds', 'Profit'].map(label => ({ label, value }))
  await showPart(FigureGrid, { figures, size: 'large' })
  expect(values().map(lines => lines.length)).toEqual([1, 1, 1])
  const boxes = values().map(([line]) => line!)
  expect(boxes.filter(({ top }) => top === boxes[0]!.top)).toHaveLength(perRow)
  boxes.forEach(({ right, top }, i) => {
    const next = boxes[i + 1]
    expect(right).toBeLessThanOrEqual(next?.top === top ? next.left : innerWidth)
  })
})

it('a sum behind its label stays whole, a long name does not push anything out', async () => {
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

it('in large text an amount has a row of its own where a word above it would part', async () => {
  await screen.viewport(195, 422)
  onTestFinished(() => screen.viewport(390, 844))
  const app = await openApp('profile/myWallet/withdrawalRecord', { language: 'en' })
  await app.see('Total withdrawn')
  const words = [...document.querySelectorAll('.figure-grid .word')]
  expect(words.map(word => [word.textContent, drawn(word).length])).toContainEqual(['withdrawn', 1])
})
