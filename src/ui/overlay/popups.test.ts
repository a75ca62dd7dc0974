import { describe, expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { defineComponent, h, reactive, ref } from 'vue'
import { openApp, showPart } from '@kit'
import { nav } from '@/navigation/pageStack'
import NumberBox from '../form/NumberBox.vue'
import ListPicker from '../picker/ListPicker.vue'
import EntryPopup from './EntryPopup.vue'
import PasswordPopup from './PasswordPopup.vue'
import Popup from './Popup.vue'

/** A page that keeps the text of its popup. */
const keepingText = <Given extends object>(given: Given) => {
  const page = reactive({
    modelValue: '',
    ...given,
    'onUpdate:modelValue': (text: string): void => void (page.modelValue = text),
  }) as Given & { modelValue: string }
  return page
}
const tapBackdrop = () => document.querySelector<HTMLElement>('body > .mask')!.click()

describe('"Enter" confirms a popup with one field, except for money', () => {
  it.each([
    { kind: 'money', typed: '2,5', gives: '2.50', byKey: false },
    { kind: 'whole', typed: '7', gives: '7', byKey: true },
    { kind: 'text', typed: '7', gives: '7', byKey: true },
  ])('$kind "$typed" gives "$gives"', async ({ typed, gives, byKey, ...given }) => {
    const part = await showPart(EntryPopup, keepingText({ title: 'Amount', ...given }))
    await part.fill('Amount', typed)
    await part.press('Enter')
    expect(part.heard.some(([name]) => name === 'confirm')).toBe(byKey)
    if (!byKey) {
      expect(document.activeElement).toBe(document.body) // which closes a phone's keyboard
      await part.tap('common.confirm')
    }
    expect(part.heard.at(-1)).toEqual(['confirm', gives])
    expect(part.shows('Amount')).toBe(true) // until the page closes it
  })
})

it('refuses an invalid number until it is corrected', async () => {
  const part = await showPart(EntryPopup, keepingText({ title: 'Amount', kind: 'money' }))
  await part.fill('Amount', '1,000')
  await part.tap('common.confirm')
  await part.see('Amount不是数字')
  expect(part.heard).toEqual([])
  await part.fill('Amount', '1000')
  await part.tap('common.confirm')
  expect(part.heard.at(-1)).toEqual(['confirm', '1000.00'])
})

it('confirms once on a double tap', async () => {
  const page = reactive({ show: true, onConfirm: () => void (page.show = false) })
  const part = await showPart(Popup, page)
  await userEvent.dblClick(document.querySelector('.popup [type=submit]')!)
  await part.settled()
  expect(part.heard).toEqual([['confirm']])
})

it('passes both passwords to the page, and hides them on the screen', async () => {
  const page = reactive({
    password: '',
    repeated: '',
    'onUpdate:password': (text: string): void => void (page.password = text),
    'onUpdate:repeated': (text: string): void => void (page.repeated = text),
  })
  const part = await showPart(PasswordPopup, page)
  await part.fill('新密码：', 'one')
  await part.fill('确认密码：', 'other')
  await part.tap('common.confirm')
  expect([page.password, page.repeated, part.heard.at(-1)]).toEqual(['one', 'other', ['confirm']])
  for (const input of document.querySelectorAll('input'))
    expect([input.type, input.autocomplete]).toEqual(['password', 'new-password'])
})

describe('a step back cancels a popup and leaves the page open; a tap on the backdrop does nothing', () => {
  it.each([
    ['Popup', Popup, {}],
    ['EntryPopup', EntryPopup, { modelValue: '' }],
    ['PasswordPopup', PasswordPopup, { password: '', repeated: '' }],
  ])('%s', async (_, popup, given) => {
    const app = await openApp('profile/bank/bank')
    void nav.open('profile/license/license')
    await app.at('profile/license/license')
    const part = await showPart(popup, given)
    tapBackdrop()
    await part.settled()
    expect(part.heard).toEqual([])
    history.back()
    await expect.poll(() => part.heard).toEqual([['cancel']])
    await app.at('profile/license/license')
  })
})

it('emits nothing from a number box whose popup closes', async () => {
  const page = reactive({ open: true })
  const heard: unknown[] = []
  const box = () => h(NumberBox, { value: 5, max: 9, onSettle: (value: number) => heard.push(value) })
  const part = await showPart(
    defineComponent(() => () => page.open && h(Popup, null, box)),
    {},
  )
  await part.fill('5', '35')
  page.open = false
  await part.settled()
  expect(heard).toEqual([])
})

it('opens a picker above a popup, even if the page renders the picker first', async () => {
  const picking = ref(false)
  const chosen = ref(0)
  const drinks = ['Cola', 'Tea']
  const Page = defineComponent(() => () => [
    h(ListPicker, {
      show: picking.value,
      rows: drinks,
      onConfirm(index: number) {
        picking.value = false
        chosen.value = index
      },
    }),
    h(Popup, { title: 'All lanes' }, () =>
      h('button', { type: 'button', onClick: () => (picking.value = true) }, `Holds ${drinks[chosen.value]}`),
    ),
  ])
  const part = await showPart(Page, {})
  await part.tap('Holds Cola')
  await part.tap('Tea')
  await part.tap('common.confirm')
  await part.see('Holds Tea')
})
