/*
 * Checks what popups tell their page and when: which events they emit, in which order, and what a
 * step back or a tap beside them does. `showPart` collects the events in `heard`, and the tests
 * compare that list as a whole wherever an extra event would be a fault. `MyPopup` has to be
 * opened through its `show` method, which `showMyPopup` does; the other popups are open as soon as
 * they are mounted.
 */
import { describe, expect, it } from 'vitest'
import { defineComponent, h, reactive, ref } from 'vue'
import { openApp, showPart } from '@kit'
import { nav } from '@/navigation/pageStack'
import MyPopup from './MyPopup.vue'
import NamePopup from './NamePopup.vue'
import NumberBox from './NumberBox.vue'
import JPicker from './picker/JPicker.vue'
import Popup from './Popup.vue'
import PwdPopup from './PwdPopup.vue'

/** Shows a popup that its page has opened. */
async function showMyPopup(given: object, slots = {}) {
  // `Object.assign` keeps the object it was given. A reactive `page` therefore stays reactive, and
  // a test can change its props later; a spread copy would cut that link.
  const part = await showPart(MyPopup, Object.assign(given, { title: 'Amount' }), slots)
  part.part().show!()
  await part.settled()
  return part
}
const field = () => document.querySelector('input')!
/**
 * Clicks the mask element itself, so the event doesn't come from anything inside the popup.
 */
const beside = () => document.querySelector<HTMLElement>('body > .mask')!.click()

// A comma counts as a decimal point, and an empty field counts as zero. Text that is no number
// gives a bare `0` without decimals. A `toFixed` of -1 leaves the digits alone, and the type
// `text` is never formatted.
describe('a number is brought to its decimals when its field is left', () => {
  it.each([
    { type: 'digit', toFixed: 2, typed: '7', gives: '7.00' },
    { type: 'digit', toFixed: 2, typed: '3.14159', gives: '3.14' },
    { type: 'digit', toFixed: 2, typed: '2,5', gives: '2.50' },
    { type: 'digit', toFixed: 2, typed: '', gives: '0.00' },
    { type: 'digit', toFixed: 2, typed: 'many', gives: '0' },
    { type: 'number', toFixed: -1, typed: '3.14159', gives: '3.14159' },
    { type: 'text', toFixed: 2, typed: '7', gives: '7' },
  ])('$type "$typed" gives $gives', async ({ typed, gives, ...inputType }) => {
    // `inputType` holds what remains of the row, that is `type` and `toFixed`.
    const part = await showMyPopup({ inputType })
    await part.fill('Amount', typed)
    // Tab takes the focus out of the field, which sets off the formatting.
    await part.press('Tab')
    expect(field().value).toBe(gives)
  })
})

it('the page hears of the button while it still holds the text; then the text is cleared', async () => {
  const part = await showMyPopup({ inputType: { type: 'digit', toFixed: 2 } })
  await part.fill('Amount', '12')
  await part.press('Enter')
  // A page reads its message when it hears `confirm`, so the formatted `12.00` must arrive before
  // that event and the empty text after it. Clearing first would make the page confirm nothing.
  expect(part.heard).toEqual([
    ['update:message', '12'],
    ['update:message', '12.00'],
    ['confirm'],
    ['update:message', ''],
  ])
  await part.miss('Amount')
  part.part().show!()
  await part.see('Amount')
  expect(field().value).toBe('')
  await part.tap('common.cancel')
  expect(part.heard.slice(-2)).toEqual([['cancel'], ['update:message', '']])
})

it('a tap beside MyPopup closes it without a word, unless only the page may close it', async () => {
  const page = reactive({ custom: true, clickOverlay: false })
  const part = await showMyPopup(page, { default: () => h('p', 'QR code') })
  // With `custom`, the slot's content takes the place of both the field and the buttons.
  expect([part.shows('Amount'), part.shows('common.confirm')]).toEqual([false, false])
  beside()
  await part.settled()
  expect(part.shows('QR code')).toBe(true)
  page.clickOverlay = true
  await part.settled()
  beside()
  await part.miss('QR code')
  // Neither `cancel` nor an `update:message` is emitted, even by the tap that did close the popup.
  expect(part.heard).toEqual([])
})

it('a name goes to the page with every keystroke, and comes back as the page holds it', async () => {
  const part = await showPart(NamePopup, { title: 'Group', name: 'North', popup_placeholder: 'Its name' })
  await part.tap('common.confirm')
  await part.fill('Its name', 'South')
  await part.tap('common.confirm')
  beside()
  // This page never stores the new name, so the second confirmation still carries `North`. The
  // popup confirms its prop, not the typed text. The tap beside it adds no entry.
  expect(part.heard).toEqual([
    ['handleConfirm', 'North'],
    ['handleChangeName', 'South'],
    ['update:name', 'South'],
    ['handleConfirm', 'North'],
  ])
})

it('two passwords go to the page as they are, unread by others', async () => {
  const page = reactive({
    pwd: '',
    confirm_pwd: '',
    // Writes the text back into the page, since the popup confirms what its props hold.
    onHandleChangePwd: (text: string): void => void (page.pwd = text),
    onHandleConfirmPwd: (text: string): void => void (page.confirm_pwd = text),
  })
  const part = await showPart(PwdPopup, page)
  await part.fill('新密码：', 'one')
  await part.fill('确认密码：', 'other')
  await part.tap('common.confirm')
  // The passwords differ and are passed on all the same: comparing them is left to the page.
  expect(part.heard.at(-1)).toEqual(['handleConfirm', ['one', 'other']])
  for (const input of document.querySelectorAll('input'))
    expect([input.type, input.autocomplete]).toEqual(['password', 'new-password'])
})

describe('a step back cancels a popup and leaves the page open', () => {
  it.each([
    ['Popup', Popup, 'handleCancel'],
    ['NamePopup', NamePopup, 'handleCancel'],
    ['PwdPopup', PwdPopup, 'handleCancel'],
    ['MyPopup', MyPopup, 'cancel'],
  ])('%s', async (_, popup, event) => {
    const app = await openApp('profile/bank/bank')
    void nav.open('profile/license/license')
    await app.at('profile/license/license')
    const part = await showPart(popup, {})
    // Only a popup that exposes `show` needs this call.
    part.part().show?.()
    await part.settled()
    history.back()
    // `history.back` takes effect later, hence the poll. Exactly one event may arrive.
    await expect.poll(() => part.heard).toEqual([[event]])
    await app.at('profile/license/license')
  })
})

it('a number box whose popup goes reports nothing more', async () => {
  const page = reactive({ open: true })
  const heard: unknown[] = []
  const box = () => h(NumberBox, { value: 5, max: 9, onSettle: (value: number) => heard.push(value) })
  const part = await showPart(
    defineComponent(() => () => page.open && h(Popup, null, box)),
    {},
  )
  // 35 is above the maximum of 9 and the field has not been left yet, so the box still has an
  // unsettled entry when its popup disappears.
  await part.fill('5', '35')
  page.open = false
  await part.settled()
  expect(heard).toEqual([])
})

it('a picker that the page placed before a popup opens above it', async () => {
  const picking = ref(false)
  const chosen = ref(0)
  const drinks = ['Cola', 'Tea']
  // Among layers of equal `z-index`, the one later in the document is painted on top. The picker
  // comes first here, so its place in the page alone would put it beneath the popup.
  const Page = defineComponent(() => () => [
    h(JPicker, {
      show: picking.value,
      range: drinks,
      onConfirm(index) {
        // The picker doesn't close itself: it follows `show`, which the page must set back.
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
