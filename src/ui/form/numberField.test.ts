import { describe, expect, it, onTestFinished } from 'vitest'
import { h, reactive } from 'vue'
import { userEvent } from 'vitest/browser'
import { showPart, touch } from '@kit'
import { t } from '@/language'
import { hasUnsaved } from '@/navigation/unsaved'
import FormRow, { type Fault } from './FormRow.vue'
import NumberBox from './NumberBox.vue'
import NumberRow from './NumberRow.vue'
import { tapLimits } from '../overlay/lastTap'
import './typing'

const field = () => document.querySelector<HTMLInputElement>('.form-row input')!
const open = (more: object = {}) => {
  const page = reactive({
    title: 'Price',
    modelValue: '9.90',
    'onUpdate:modelValue'(amount: string): void {
      page.modelValue = amount
    },
    ...more,
  })
  return showPart(NumberRow, page)
}

describe('a number field selects all of its text', () => {
  it.each(['left', 'right'])('on a tap near its %s end', async side => {
    const part = await open()
    const toEnd = field().clientWidth / 2 - 4
    await touch(field, { x: side === 'left' ? -toEnd : toEnd })
    await part.settled()
    await userEvent.keyboard('7{Tab}')
    expect(part.value('Price')).toBe('7.00')
  })

  it('on a double tap, even if the phone then selects only a part', async () => {
    tapLimits.within = 10_000
    onTestFinished(() => void (tapLimits.within = 0))
    const part = await open()
    for (const at of [-20, -10]) {
      await touch(field, { x: field().clientWidth / 2 + at })
      await part.settled()
    }
    const chosen = () => getSelection()!.toString()
    expect(chosen()).toBe('9.90')
    field().setSelectionRange(0, 1)
    await expect.poll(chosen).toBe('9.90')
  })
})

it.each([
  ['an amount', NumberRow, { title: 'Price', modelValue: '9.90' }],
  ['a count', NumberBox, { label: 'Price', value: 5 }],
])('tracks %s as unsaved while the user is still in its field', async (_, kind, given) => {
  const part = await showPart<object>(kind, given)
  expect(hasUnsaved()).toBe(false)
  await part.fill('Price', '7')
  expect(hasUnsaved()).toBe(true)
})

describe('"Done" confirms the amount and closes the keyboard', () => {
  const heard: string[] = []
  const row = (title: string) =>
    h(NumberRow, { title, modelValue: '', 'onUpdate:modelValue': amount => void heard.push(amount) })
  const onSubmit = (event: Event) => {
    event.preventDefault()
    heard.push('submitted')
  }
  it.each([
    ['outside a form', () => row('Price'), ['7.00']],
    ['in a form without a submit button', () => h('form', [row('Price'), row('Stock')]), ['7.00']],
    [
      'but leaves the keyboard open if it submits a form',
      () => h('form', { onSubmit }, [row('Price'), row('Stock'), h('button')]),
      ['7.00', 'submitted'],
    ],
  ])('%s', async (_, page, hears) => {
    const part = await showPart(page, {})
    await part.fill('Price', '7')
    const done = { key: 'Enter', bubbles: true }
    field().dispatchEvent(new KeyboardEvent('keydown', { ...done, isComposing: true }))
    field().dispatchEvent(new KeyboardEvent('keyup', done))
    expect(document.activeElement).toBe(field()) // the "Enter" above has only ended composing
    await part.press('Enter')
    expect(heard.splice(0)).toEqual(hears)
    expect(document.activeElement === field()).toBe(hears.includes('submitted'))
  })
})

it("shows a server's text that isn't a plain number until the user replaces it", async () => {
  const part = await open({ modelValue: '1,234.50' })
  await part.see('Price不是数字') // "Price is not a number"
  expect([part.value('Price'), field().checkValidity()]).toEqual(['1,234.50', false])
  await part.fill('Price', '1234.5')
  await part.press('Tab')
  expect([part.props.modelValue, field().checkValidity()]).toEqual(['1234.50', true])
})

describe('a number field, once left,', () => {
  it('shows the number with two decimals', async () => {
    const part = await open()
    await part.fill('Price', '1.000')
    await part.press('Tab')
    expect(part.value('Price')).toBe('1.00')
  })
  it('keeps invalid input visible with an error, without emitting it', async () => {
    const part = await open()
    await part.fill('Price', '9.9.5')
    await part.press('Tab')
    await part.see('Price不是数字')
    expect([part.value('Price'), part.props.modelValue]).toEqual(['9.9.5', '9.90'])
    expect(document.activeElement).not.toBe(field())
    await part.fill('Price', '9.95')
    await part.miss('不是数字')
    await part.press('Enter')
    expect([part.value('Price'), part.props.modelValue]).toEqual(['9.95', '9.95'])
  })
  it('refuses an amount below `min`, and cuts off decimals that it may not have', async () => {
    const part = await open({ min: 2, decimals: 0 })
    await part.fill('Price', '1.9')
    await part.press('Tab')
    await part.see(t('own.numberBox.atLeast', [2]))
    expect(part.heard).toEqual([])
    await part.fill('Price', '2.9')
    await part.press('Tab')
    expect(part.heard).toEqual([['update:modelValue', '2']])
  })
  it('shows an error only once the row below has received the tap', async () => {
    const below: string[] = []
    const part = await showPart(
      () => [
        h(NumberRow, { title: 'Price', modelValue: '' }),
        h(FormRow, { title: 'Next', onPress: () => void below.push('tapped') }),
      ],
      {},
    )
    await part.fill('Price', '9.9.5')
    await touch(() => document.querySelector('.form-row[role=button]')!, { y: -20 })
    await part.see('Price不是数字')
    expect(below).toEqual(['tapped'])
  })
  it('keeps an error that the page sets just as the field removes its own', async () => {
    const page = reactive<{ title: string; modelValue: string; fault?: Fault }>({ title: 'Price', modelValue: '' })
    const save = () => (page.fault = { text: 'Too much' })
    const part = await showPart(() => [h(NumberRow, page), h(FormRow, { title: 'Save', onPress: save })], {})
    await part.fill('Price', '9.9.5')
    await part.press('Tab')
    await part.fill('Price', '995')
    await part.tap('Save')
    expect(part.shows('Too much')).toBe(true)
  })
  it('restores the previous amount of an emptied field if `emptied` is "before"', async () => {
    const part = await open({ emptied: 'before' })
    await part.fill('Price', '')
    await part.press('Tab')
    expect([part.value('Price'), part.props.modelValue]).toEqual(['9.90', '9.90'])
  })
})

it.each(['9.9', '9.90'])('emits 9.90 if the user retypes it as %s, but nothing if he only taps it', async typed => {
  const part = await open()
  await part.tap('9.90')
  await part.press('Tab')
  expect(part.heard).toEqual([])
  await part.fill('Price', typed)
  await part.press('Tab')
  expect(part.heard).toEqual([['update:modelValue', '9.90']])
})

it.each([
  ['12', '12.00'],
  ['9.90', '9.90'],
])('keeps a typed %s if the page loads another amount meanwhile', async (typed, amount) => {
  const part = await open()
  await part.fill('Price', typed)
  part.props.modelValue = '3.00'
  await part.settled()
  expect(part.value('Price')).toBe(typed)
  await part.press('Tab')
  expect(part.props.modelValue).toBe(amount)
})
