import { describe, expect, it, vi } from 'vitest'
import { h, reactive } from 'vue'
import { showPart } from '@kit'
import { t } from '@/language'
import Collapse from './Collapse.vue'
import ChoiceRow from './form/ChoiceRow.vue'
import FormRow from './form/FormRow.vue'
import CountBar from './list/CountBar.vue'
import MoveButtons from './MoveButtons.vue'
import SortBar from './SortBar.vue'
import TabBar from './TabBar.vue'

describe('tabs', () => {
  const widths = () => [...document.querySelectorAll<HTMLElement>('[role=tab]')].map(tab => Math.round(tab.offsetWidth))
  const bar = () => document.querySelector('[role=tablist]')!

  it('share the bar if they fit; if not, the bar scrolls to the current tab', async () => {
    const page = reactive({ titles: ['One', 'Two'], modelValue: 0 })
    await showPart(TabBar, page)
    expect(widths()).toEqual([195, 195])
    page.titles = Array.from({ length: 12 }, (_, i) => `A long title ${i}`)
    page.modelValue = 11
    await expect.poll(() => bar().scrollWidth).toBeGreaterThan(1000)
    await expect.poll(() => bar().scrollWidth - bar().clientWidth - bar().scrollLeft).toBeLessThan(1)
  })

  it('emit only changes', async () => {
    const page = reactive({
      titles: ['One', 'Two', 'Three'],
      modelValue: 0,
      'onUpdate:modelValue': (tab: number): void => void (page.modelValue = tab),
    })
    const part = await showPart(TabBar, page)
    for (const tab of ['One', 'Two', 'Two']) await part.tap(tab)
    page.modelValue = 2
    await part.settled()
    await part.tap('Three')
    expect(part.heard).toEqual([['update:modelValue', 1]])
  })
})

it('sorts by a new column in descending order, and reverses the order on a second tap', async () => {
  const columns = [{ title: 'Sales' }, { title: 'Orders' }, { title: 'Name', plain: true }]
  const part = await showPart(SortBar, { columns })
  // At first, "Sales" is the current column, in descending order.
  for (const column of ['Sales', 'Sales', 'Name', 'Name', 'Orders']) await part.tap(column)
  expect(part.heard).toEqual([
    ['sort', 0, true], // true: ascending
    ['sort', 0, false],
    ['sort', 2, false],
    ['sort', 2, true],
    ['sort', 1, false],
  ])
})

it('moves a row up or down by one place', async () => {
  const part = await showPart(MoveButtons, { name: 'Tea', at: 2, count: 5 })
  for (const way of ['up', 'down'] as const) await part.tap(t(`own.move.${way}`, ['Tea']))
  expect(part.heard).toEqual([
    ['move', 1],
    ['move', 3],
  ])
})

describe('a row of a form', () => {
  const row = () => document.querySelector<HTMLElement>('.form-row')!
  const input = { default: () => h('input', { placeholder: 'none yet' }) }

  it('calls `onPress` on a tap anywhere in the row, and on Enter', async () => {
    const onPress = vi.fn()
    const part = await showPart(FormRow, { title: 'State', value: 'Normal', onPress })
    await part.tap('State')
    await part.tap('Normal')
    row().focus()
    await part.press('Enter')
    expect(onPress).toHaveBeenCalledTimes(3)
  })

  it('opens its options by a tap on its title', async () => {
    const page = reactive({ title: 'State', options: ['Normal', 'Disabled'], modelValue: 0, readonly: false })
    const part = await showPart(ChoiceRow, page)
    await part.tap('State')
    await part.tap('Disabled')
    await part.tap('common.confirm')
    expect(part.heard).toEqual([['update:modelValue', 1]])
    Object.assign(page, { modelValue: 1, readonly: true })
    await part.see('State Disabled')
    expect(part.canTap('Disabled')).toBe(false)
  })

  it('keeps its arrow beside a value of several lines', async () => {
    const title = 'Copy the temperature settings'
    await showPart(FormRow, { title, value: 'Choose the settings that are to be copied', onPress: () => undefined })
    const [value, arrow] = ['.form-entry', 'svg'].map(part => row().querySelector(part)!.getBoundingClientRect())
    expect(arrow!.left).toBeGreaterThanOrEqual(value!.right)
    expect(arrow!.bottom).toBeLessThan(value!.bottom)
  })

  it('labels its field, and focuses it by a tap on the title', async () => {
    const part = await showPart(FormRow, { title: 'Price' }, input)
    expect(row().role).toBeNull()
    await part.tap('Price')
    expect(document.activeElement).toBe(document.querySelector('input'))
    expect(document.activeElement!.getAttribute('aria-labelledby')).toBe(document.querySelector('.form-title span')!.id)
  })

  it('shows an error at its field until the user changes the value', async () => {
    const page = reactive<{ title: string; fault?: { text: string } }>({ title: 'Price' })
    const part = await showPart(FormRow, page, input)
    page.fault = { text: 'Fill in a price' }
    await part.see('Fill in a price')
    await expect.poll(() => document.activeElement).toBe(document.querySelector('input'))
    await part.fill('Price', '3')
    await part.miss('Fill in a price')
    page.fault = { text: 'Fill in a price' } // the same error again
    await part.see('Fill in a price')
  })
})

it('keeps typed text while its section is collapsed', async () => {
  const page = reactive({ open: true })
  const part = await showPart(Collapse, page, {
    heading: () => 'Heading',
    default: () => h('input', { placeholder: 'Below' }),
  })
  await part.fill('Below', 'typed')
  page.open = false
  await expect.poll(() => part.value('Below')).toBeUndefined()
  page.open = true
  await expect.poll(() => part.value('Below')).toBe('typed')
})

it('leaves the checkbox "All" unchecked until the page checks it', async () => {
  const page = reactive({ texts: ['Chosen (3/10)'], label: 'All', checked: false })
  const bar = await showPart(CountBar, page)
  await bar.tap('All')
  expect(bar.isMarked('All')).toBe(false)
  expect(bar.heard).toEqual([['check', true]])
})
