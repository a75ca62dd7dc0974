/*
 * Checks how a number field turns typing, taps and values from the page into numbers. Two events
 * matter throughout: `change` for a new number, and `settle` once the user has finished with it.
 * `heard` records them in order, and a valid initial value already emits a `change` on mounting.
 * Several tests therefore empty the record first or look only at its end.
 */
import { describe, expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { reactive } from 'vue'
import { showPart } from '@kit'
import NumberBox from './NumberBox.vue'

const less = 'own.numberBox.less'
const more = 'own.numberBox.more'

describe('minus and plus take a full step, or none if minus would go below `min` or plus above `max`', () => {
  // A step that would cross a bound is dropped, not shortened: 7.8 + 0.5 is 8.3, above 8, so 7.8
  // stays. In plain floating point 0.1 + 0.2 gives 0.30000000000000004, but the field must show
  // 0.3. A value already above `max` may still step down, from 25 to 24.
  it.each([
    { value: 25.4, step: 0.1, max: 25.5, tap: more, gives: '25.5' },
    { value: 25.5, step: 0.1, max: 25.5, tap: less, gives: '25.4' },
    { value: 7.8, step: 0.5, min: 1, max: 8, tap: more, gives: '7.8' },
    { value: 1.2, step: 0.5, min: 1, tap: less, gives: '1.2' },
    { value: 0.1, step: 0.2, tap: more, gives: '0.3' },
    { value: '3', tap: more, gives: '4' },
    { value: 25, max: 20, tap: less, gives: '24' },
  ])('from $value to $gives', async ({ tap, gives, ...given }) => {
    const part = await showPart(NumberBox, { label: 'Price', ...given })
    await part.tap(tap)
    expect(part.value('Price')).toBe(gives)
  })
})

describe('leaving the field rounds the typed value, down if `whole`, and keeps it between 1 and 20', () => {
  // An empty field counts as the minimum here. A comma is read as the decimal sign, and 2.25 is
  // rounded to the step of 0.1, giving 2.3.
  it.each([
    { typed: '35', gives: 20 },
    { typed: '', gives: 1 },
    { typed: '0', gives: 1 },
    { typed: '2,25', step: 0.1, gives: 2.3 },
    { typed: '7.9', whole: true, gives: 7 },
  ])('"$typed" gives $gives', async ({ typed, gives, ...given }) => {
    const part = await showPart(NumberBox, { label: 'Price', value: 5, min: 1, max: 20, ...given })
    await part.fill('Price', typed)
    await part.press('Tab')
    expect(part.value('Price')).toBe(String(gives))
    expect(part.heard.at(-1)).toEqual(['settle', gives])
    expect(part.heard.at(-2)).toEqual(['change', gives])
  })
})

it('keeps invalid input visible without emitting it, and steps from the last valid number', async () => {
  const part = await showPart(NumberBox, { value: 5, label: 'Stock' })
  // Drops the `change` from mounting, so that the empty list below proves the invalid text emitted
  // nothing.
  part.heard.length = 0
  await part.fill('Stock', '1.2.3')
  await part.press('Tab')
  expect([part.value('Stock'), part.heard]).toEqual(['1.2.3', []])
  await part.tap(more)
  // The step starts from 5, the last valid number, and its result replaces the invalid text.
  expect([part.value('Stock'), part.heard.at(-1)]).toEqual(['6', ['settle', 6]])
})

it("shows a server's text that isn't a plain number, and disables the buttons until the user types a number", async () => {
  const part = await showPart(NumberBox, { value: '1,234.50', label: 'Stock' })
  expect([part.value('Stock'), part.canTap(more), part.heard]).toEqual(['1,234.50', false, []])
  // Zero is a number like others: it must enable the buttons, though it is falsy in JavaScript.
  await part.fill('Stock', '0')
  await part.press('Tab')
  expect([part.value('Stock'), part.canTap(more), part.heard.at(-1)]).toEqual(['0', true, ['settle', 0]])
})

it('keeps a value beyond the bounds until the user changes it', async () => {
  const part = await showPart(NumberBox, { label: 'Price', value: 30, max: 20 })
  await part.tap('30')
  await part.press('Tab')
  expect(part.value('Price')).toBe('30')
  // The one entry comes from mounting. Visiting the field without typing neither lowers 30 to 20
  // nor emits `settle`.
  expect(part.heard).toEqual([['change', 30]])
})

it('emits `change` for each new number while the user types, and `settle` once he has finished', async () => {
  const page = reactive({
    label: 'Price',
    value: 5 as number | '',
    max: 20,
    // Hands each value back as a page with a bound value would, including the empty one, which
    // must not refill the field while the user types.
    onChange(value: number | ''): void {
      page.value = value
    },
  })
  const part = await showPart(NumberBox, page)
  // `splice(0)` returns the entries and empties the list, so the next check sees only later
  // events.
  expect(part.heard.splice(0)).toEqual([['change', 5]])
  await part.fill('Price', '')
  expect(part.value('Price')).toBe('')
  await part.fill('Price', '35')
  await part.press('Enter')
  // Enter has already limited 35 to 20 and settled it. Leaving the field afterwards must not emit
  // a second `settle`.
  await part.press('Tab')
  expect(part.heard.splice(0)).toEqual([
    ['change', ''],
    ['change', 35],
    ['change', 20],
    ['settle', 20],
  ])
  await part.tap(less)
  expect(part.heard).toEqual([
    ['change', 19],
    ['settle', 19],
  ])
})

it("shows the page's new value without emitting `settle`", async () => {
  const part = await showPart(NumberBox, { label: 'Price', value: 3.7, whole: true })
  expect(part.value('Price')).toBe('3')
  part.props.value = 0
  await expect.poll(() => part.value('Price')).toBe('0')
  // The rounding of 3.7 to 3 is reported as well, so the page learns which number the field really
  // holds.
  expect(part.heard).toEqual([
    ['change', 3],
    ['change', 0],
  ])
})

// "8" equals the value the field started with, so comparing the text with that value would not
// reveal that the user has typed.
it.each(['7', '8'])('keeps a half-typed "%s" if the page sets another number', async typed => {
  const part = await showPart(NumberBox, { label: 'Stock', value: 8 })
  await part.fill('Stock', typed)
  part.props.value = 5
  await part.settled()
  // Adds to the text in the focused field, where `fill` would replace it. If the page's 5 had got
  // in, the result would be 50 instead of 70 or 80.
  await userEvent.keyboard('0')
  await part.press('Tab')
  expect([part.value('Stock'), part.heard.at(-1)]).toEqual([`${typed}0`, ['settle', Number(`${typed}0`)]])
})

it('disables a button at its bound, but leaves the focus on it', async () => {
  const part = await showPart(NumberBox, { value: 1, min: 1, max: 2, disabled: false })
  const works = () => [less, more].map(part.canTap)
  expect(works()).toEqual([false, true])
  await part.tap(more)
  expect(works()).toEqual([true, false])
  // The tap has reached the bound of 2 and turned this button off, yet a keyboard user must not
  // lose his place.
  expect(document.activeElement).toBe(part.element(more))
  part.props.disabled = true
  // `disabled` turns off both buttons, even minus, which could still step from 2 to 1.
  await expect.poll(works).toEqual([false, false])
})
