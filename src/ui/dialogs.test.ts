/*
 * Checks what lies over a page: the dialog, questions put by `ask`, the toast and the action
 * sheet. Dialog and sheet are mounted alone, with `heard` collecting what they emit. The order of
 * questions, the step back and the path of the focus need the whole app, since they depend on its
 * pages and history.
 */
import { describe, expect, it } from 'vitest'
import { reactive } from 'vue'
import { openApp, showPart } from '@kit'
import { nav } from '@/navigation/pageStack'
import { ask } from './dialog'
import JActionSheet from './JActionSheet.vue'
import JModal from './JModal.vue'
import { toast } from './notice'

const mask = () => document.querySelector<HTMLElement>('body > .mask')

describe('the dialog', () => {
  // `innerText` puts blocks on lines of their own, so the split yields title, content and buttons
  // in the order shown. The filter drops empty pieces.
  const texts = () => mask()!.innerText.split(/\n+/).filter(Boolean)
  it.each([
    ['has words of its own', {}, ['提示', '取消', '确认']],
    ['shows numbers, also 0', { title: 0, content: 12 }, ['0', '12', '取消', '确认']],
    ["takes the page's words", { cancelTxt: 'No', confirmTxt: 'Yes' }, ['提示', 'No', 'Yes']],
    ['can only tell', { content: 'Done', showCancel: false }, ['提示', 'Done', '确认']],
    ['can have no button', { content: 'Wait', showCancel: false, showConfirm: false }, ['提示', 'Wait']],
  ])('%s', async (_, given, shown) => {
    await showPart(JModal, { open: true, ...given })
    expect(texts()).toEqual(shown)
  })

  it('reports its buttons, nothing else, and stays until the page closes it', async () => {
    const page = reactive({ open: true, content: 'Sure?' })
    const part = await showPart(JModal, page)
    // A click on the backdrop must leave no entry in `heard`, which is compared as a whole below.
    mask()!.click()
    await part.tap('common.cancel')
    await part.tap('common.confirm')
    expect(part.heard).toEqual([
      ['close', { confirm: false }],
      ['close', { confirm: true }],
    ])
    expect(part.shows('Sure?')).toBe(true)
    page.open = false
    await part.miss('Sure?')
  })
})

it('questions are asked one after the other; a step back answers no and leaves the page open', async () => {
  const app = await openApp('profile/bank/bank')
  void nav.open('profile/license/license')
  await app.at('profile/license/license')
  // Both wait in `questions` at once. Answering the first removes it from the list, and so the
  // second becomes the one that shows.
  const answers = [ask({ content: 'First?' }), ask({ content: 'Second?' })]
  await app.see('First?')
  expect(app.shows('Second?')).toBe(false)
  await app.tap('common.confirm')
  await app.see('Second?')
  // The step back runs the callback that `ask` gave to `addOverlay`, which resolves the second
  // question with false.
  history.back()
  expect(await Promise.all(answers)).toEqual([true, false])
  await app.miss('Second?')
  await app.at('profile/license/license')
})

it('the keyboard keeps to what stands over the page, and then is where it was', async () => {
  const app = await openApp('managementItem_2/machineGroup/machineGroup')
  const focus = () => document.activeElement!
  await app.tap('东区')
  const row = document.querySelector('.list-row')
  for (let i = 0; i < 6; i++) {
    await app.press('Tab')
    // Checked after each Tab, so that a focus which slips into the page and returns is noticed
    // too.
    expect(focus().closest('.page')).toBeNull()
  }
  await app.press('Escape')
  // `toBe` compares the element itself, so an equal row that was rendered anew would not pass.
  await expect.poll(focus).toBe(row)

  // The row also waits for what the sheet leads to.
  for (const action of ['common.delete', 'common.edit']) {
    // Works only because the focus is back on the row: Enter then opens the sheet as the tap did.
    await app.press('Enter')
    await app.tap(action)
    await expect.poll(() => focus().closest('.modal, .popup')).not.toBeNull()
    await app.press('Escape')
    await expect.poll(focus).toBe(row)
  }
})

it('a toast makes way for a question', async () => {
  const app = await openApp('profile/bank/bank')
  // A minute outlasts the test, so the toast can't vanish by itself. It goes because `ask` calls
  // `endToast`.
  toast('Choose one', { duration: 60_000 })
  await app.see('Choose one')
  void ask({ content: 'Sure?' })
  await app.see('Sure?')
  await app.miss('Choose one')
  // Answers the question, which would otherwise stay in the shared `questions`.
  await app.tap('common.cancel')
})

describe('the action sheet', () => {
  const actions = ['Edit', 'Move', 'Delete']
  it.each([
    { tap: 'Move', hears: ['confirm', 1] },
    { tap: 'common.cancel', hears: ['close'] },
    { tap: 'beside it', hears: ['close'] },
  ])('closes by a tap on $tap and says so once', async ({ tap, hears }) => {
    const part = await showPart(JActionSheet, { show: true, actions })
    const target =
      tap === 'beside it'
        ? mask()!
        : [...mask()!.querySelectorAll('button')].find(
            ({ innerText }) => innerText === (tap === 'Move' ? tap : '取消'),
          )!
    target.click()
    // The second click follows at once, before the test waits for the sheet to go. A second report
    // would make `heard` longer than the one expected entry.
    target.click()
    await part.miss('Edit')
    expect(part.heard).toEqual([hears])
  })

  it('opens again when the page says so', async () => {
    // The page must set `show` to false itself. Otherwise setting it to true later would change
    // nothing, and the sheet would not learn of it.
    const page = reactive({ show: true, actions, onConfirm: (): void => void (page.show = false) })
    const part = await showPart(JActionSheet, page)
    await part.tap('Delete')
    await part.miss('Delete')
    page.show = true
    await part.see('Delete')
  })

  it('without an action has only the line that closes it', async () => {
    await showPart(JActionSheet, { show: true, cancelTxt: 'Never mind' })
    expect(mask()!.innerText.trim()).toBe('Never mind')
  })
})
