import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { createApp, reactive } from 'vue'
import { openApp, showPart } from '@kit'
import { entries, entryKey, nav } from '@/navigation/pageStack'
import { complaints, reminders } from '../../../stand-in/records/administration'
import { aGroup } from '../../../stand-in/records/machines'
import { ask } from './dialog'
import { loadingOf, toast } from '../notice'
import QrSheet from '../QrSheet.vue'
import ActionSheet from './ActionSheet.vue'
import DialogBox from './DialogBox.vue'
import { markUnprompted, tapLimits, useLeave } from './lastTap'

const mask = () => document.querySelector<HTMLElement>('body > .mask')

describe('the dialog', () => {
  const texts = () => mask()!.innerText.split(/\n+/).filter(Boolean)
  it.each([
    ['has default texts', {}, ['提示', 'Sure?', '取消', '确认']],
    ["shows the page's texts", { title: 'Stop', cancelText: 'No', confirmText: 'Yes' }, ['Stop', 'Sure?', 'No', 'Yes']],
    ['has one button if it only informs', { showCancel: false }, ['提示', 'Sure?', '确认']],
  ])('%s', async (_, given, shown) => {
    await showPart(DialogBox, { show: true, words: { content: 'Sure?', ...given } })
    expect(texts()).toEqual(shown)
  })

  it('emits only taps on its buttons, and stays until its parent closes it', async () => {
    const page = reactive({ show: true, words: { content: 'Sure?' } })
    const part = await showPart(DialogBox, page)
    mask()!.click()
    await part.tap('common.cancel')
    await part.tap('common.confirm')
    expect(part.heard).toEqual([
      ['answer', false],
      ['answer', true],
    ])
    expect(part.shows('Sure?')).toBe(true)
    page.show = false
    await part.miss('Sure?')
  })
})

const long = 'Cola\n'.repeat(60)
it.each([
  ['the dialog', DialogBox, { words: { content: long } }],
  ['a sheet', QrSheet, { text: 'Cola', caption: long }],
])('%s keeps its buttons visible below a long text', async (_, part, given) => {
  await showPart(part, { show: true, ...given })
  const button = [...mask()!.querySelectorAll('button')].at(-1)!
  const { x, y, width, height } = button.getBoundingClientRect()
  expect(document.elementFromPoint(x + width / 2, y + height / 2)).toBe(button)
})

describe('a tap shortly after the screen has changed', () => {
  let now: number
  beforeEach(() => {
    Object.assign(tapLimits, { within: 400, unread: 1000 })
    now = performance.now()
    vi.spyOn(performance, 'now').mockImplementation(() => now)
    vi.spyOn(Event.prototype, 'timeStamp', 'get').mockImplementation(() => now)
    for (const type of ['pointerdown', 'pointerup'])
      // The previous test's clock ran ahead, so its last tap would seem recent. A tap far away replaces it.
      dispatchEvent(new PointerEvent(type, { clientX: -100, clientY: -100 }))
  })
  afterEach(() => {
    Object.assign(tapLimits, { within: -Infinity, unread: -Infinity })
    markUnprompted()
    vi.restoreAllMocks()
  })
  /** Taps a new button at `there` for 450 ms, or quickly after waiting `later` ms. */
  async function tapSlowly(app: Awaited<ReturnType<typeof openApp>>, there: DOMRect, onclick: () => void, later = 0) {
    now += later
    const onpointerdown = () => later || (now += 450)
    const button = Object.assign(document.createElement('button'), { textContent: 'Here', onclick, onpointerdown })
    const { left, top, width, height } = there
    button.style.cssText = `position: fixed; z-index: 9; inset: ${top}px auto auto ${left}px; width: ${width}px; height: ${height}px`
    document.querySelector('.page:not(.under)')!.append(button)
    await app.tap('Here')
    button.remove()
  }

  /** Opens another page over the list of groups. Returns the text and the place of the list's bottom button. */
  async function coverGroups() {
    const app = await openApp('managementItem_2/machineGroup/machineGroup')
    const foot = '.page:not(.under) .page-foot button'
    const { innerText } = document.querySelector<HTMLElement>(foot)!
    const there = document.querySelector(foot)!.getBoundingClientRect()
    void nav.open('profile/license/license')
    await app.at('profile/license/license')
    return { app, innerText, there }
  }

  it('does nothing in a dialog that the previous tap has opened under the finger', async () => {
    const app = await openApp('profile/bank/bank')
    const answers: boolean[] = []
    const open = () => void ask({ content: 'Delete?' }).then(answer => answers.push(answer))
    open()
    await app.see('Delete?')
    const there = app.element('common.confirm')!.getBoundingClientRect()
    now += 1000
    await app.tap('common.cancel')
    await tapSlowly(app, there, open)
    await app.tap('common.confirm')
    expect(answers).toEqual([false])
    now += 400
    await app.tap('common.confirm')
    expect(answers).toEqual([false, true])
  })

  it('counts after half a second, also if it comes from a screen reader, which clicks without a press', async () => {
    const app = await openApp('profile/bank/bank')
    const answer = vi.fn()
    now += 10_000 // so that no press is recent
    void ask({ content: 'Delete?' }).then(answer)
    await app.see('Delete?')
    now += 500
    const press = { bubbles: true, cancelable: true, detail: 1, pointerType: '' }
    app.element('common.confirm')!.dispatchEvent(new PointerEvent('click', press))
    await app.miss('Delete?')
    expect(answer).toHaveBeenCalledWith(true)
  })

  it('counts at once in a dialog, if the last unprompted change was 2 s before it opened', async () => {
    const app = await openApp('profile/bank/bank')
    const answer = vi.fn()
    tapLimits.unseen = 300
    onTestFinished(() => void (tapLimits.unseen = NaN))
    markUnprompted()
    now += 2000
    void ask({ content: 'Delete?' }).then(answer)
    await app.see('Delete?')
    now += 100
    const press = { bubbles: true, cancelable: true, detail: 1, pointerType: 'touch' }
    const confirm = app.element('common.confirm')!
    confirm.dispatchEvent(new PointerEvent('pointerdown', { bubbles: true, clientX: 150, clientY: 300 }))
    confirm.dispatchEvent(new PointerEvent('click', press))
    await app.miss('Delete?')
    expect(answer).toHaveBeenCalledWith(true)
  })

  it('does nothing on the page that the previous tap has uncovered', async () => {
    const { app, innerText, there } = await coverGroups()
    await tapSlowly(app, there, () => nav.back())
    await app.at('managementItem_2/machineGroup/machineGroup')
    await app.tap(innerText)
    expect(app.shows('common.cancel')).toBe(false)
    now += 400
    await app.tap(innerText)
    await app.see('common.cancel')
  })

  it('does nothing even if the finger stays down for long', async () => {
    const { app, there } = await coverGroups()
    await tapSlowly(app, there, () => nav.back())
    await app.at('managementItem_2/machineGroup/machineGroup')
    const heard = vi.fn()
    await tapSlowly(app, there, heard)
    expect(heard).not.toHaveBeenCalled()
    await tapSlowly(app, there, heard)
    expect(heard).toHaveBeenCalledOnce()
  })

  it('does nothing on rows that a search has moved under the finger', async () => {
    const groups = ['North hall', 'South hall'].map((group_title, n) => aGroup({ group_id: n + 1, group_title }))
    const app = await openApp('managementItem_2/machineGroup/machineGroup', { groups })
    await app.see('North hall')
    const there = app.element('North hall')!.getBoundingClientRect()
    await app.fill('pages.machine.groupNameTip', 'South')
    await tapSlowly(app, there, () => undefined) // takes the focus from the search box, which then searches
    await app.miss('North hall')
    await app.tap('South hall')
    expect(app.shows('common.edit')).toBe(false)
    now += 400
    await app.tap('South hall')
    await app.see('common.edit')
  })

  it('does nothing on an unprompted message for a whole second', async () => {
    const app = await openApp('profile/bank/bank')
    void ask({ content: 'Refund?' })
    await app.see('Refund?')
    now += 1000
    await app.tap('common.confirm')
    now += 700
    void ask({ content: 'No reply' }, { stays: true })
    await app.see('No reply')
    now += 900
    await app.tap('common.confirm')
    expect(app.shows('No reply')).toBe(true)
    now += 200
    await app.tap('common.confirm')
    await app.miss('No reply')
  })

  const create_date = '2026-01-02 12:00:00'
  it.each([
    {
      closes: 'after the save',
      page: 'managementItem_15/complaint/list',
      taps: [create_date, 'pages.complaint.deal'],
      field: 'pages.complaint.solveContent',
    },
    {
      closes: 'during the save',
      page: 'managementItem_2/machineGroup/machineGroup',
      taps: ['East side', 'common.edit'],
      field: 'pages.machine.groupName',
    },
  ] as const)('does nothing on the page below a popup that closes $closes', async ({ page, taps, field }) => {
    const app = await openApp(page, { complaints: [complaints.make({ create_date })] })
    for (const text of taps) await app.tap(text)
    await app.fill(field, 'Done')
    const there = app.element('common.confirm')!.getBoundingClientRect()
    now += 1000
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    const heard = vi.fn()
    await tapSlowly(app, there, heard, 300)
    expect(heard).not.toHaveBeenCalled()
    await tapSlowly(app, there, heard, 100)
    expect(heard).toHaveBeenCalledOnce()
  })

  it('counts half a second after a sheet or dialog has closed, however late the reply comes', async () => {
    const change = '/nomall/message/message_staus'
    const days = ['2026-01-02', '2026-01-03']
    const app = await openApp('managementItem_14/messageReminder/messageReminder', {
      reminders: days.map((time, id) => reminders.make({ id: id + 1, kind: 1, time })),
    })
    let there!: DOMRect
    for (const day of days) {
      await app.tap(day)
      now += 600
      there = app.element('pages.message.markAsRead')!.getBoundingClientRect()
      const late = app.hold(change)
      await app.tap('pages.message.markAsRead')
      now += 450
      late.reply()
      await app.settled()
      now += 150
    }
    expect(app.requests(change).map(({ fields }) => fields.id)).toEqual(['1', '2'])
    const heard = vi.fn()
    await tapSlowly(app, there, heard)
    expect(heard).toHaveBeenCalledOnce()
    await app.tap(days[0]!)
    now += 600
    await app.tap('common.delete')
    now += 600
    there = app.element('common.confirm')!.getBoundingClientRect()
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    now += 500
    await tapSlowly(app, there, heard)
    expect(heard).toHaveBeenCalledTimes(2)
  })

  it('counts if the previous tap was ignored because the page was blocked', async () => {
    const days = ['2026-01-02', '2026-01-03'] as const
    const app = await openApp('managementItem_14/messageReminder/messageReminder', {
      reminders: days.map((time, id) => reminders.make({ id: id + 1, kind: 1, time })),
    })
    await app.tap(days[0])
    now += 600
    await app.tap('common.cancel')
    const endLoading = loadingOf(entries.at(-1))(undefined, { mask: true })
    await app.see('own.loading')
    const { left, top, width, height } = app.element(days[1])!.getBoundingClientRect()
    const there = { clientX: left + width / 2, clientY: top + height / 2, bubbles: true }
    const met = document.elementFromPoint(there.clientX, there.clientY)!
    expect(met.closest('.page')).toBeNull()
    for (const type of ['pointerdown', 'pointerup']) met.dispatchEvent(new PointerEvent(type, there))
    now += 450
    endLoading()
    await app.tap(days[1])
    await app.see('common.delete')
  })

  it('does nothing on a page that was uncovered unprompted', async () => {
    const { app, innerText, there } = await coverGroups()
    const leave = createApp({}).provide(entryKey, entries.at(-1)!).runWithContext(useLeave)
    await tapSlowly(app, there, () => undefined)
    now += 700
    leave()
    await app.at('managementItem_2/machineGroup/machineGroup')
    now += 300
    await app.tap(innerText)
    expect(app.shows('common.cancel')).toBe(false)
    now += 200
    await app.tap(innerText)
    await app.see('common.cancel')
  })
})

it('lets the user close a message while a form is being saved', async () => {
  const app = await openApp('profile/bank/bank')
  const endLoading = loadingOf(entries.at(-1))(undefined, { mask: 'exceptBack' }) // as during a save
  onTestFinished(endLoading)
  void ask({ content: 'No reply', showCancel: false }, { stays: true })
  await app.tap('common.confirm')
  await app.miss('No reply')
})

it('ignores keys on the rows of a form that is being saved', async () => {
  const app = await openApp('/managementItem_7/userDetail/vipDetail?user_id=5002')
  const row = () => document.querySelector<HTMLElement>('.page:not(.under) .form-row[role=button]')
  await expect.poll(row).not.toBeNull()
  row()!.focus()
  await app.press('Enter')
  await app.tap('common.cancel')
  await app.miss('common.cancel')
  onTestFinished(loadingOf(entries.at(-1))(undefined, { mask: 'exceptBack' })) // as during a save
  row()!.focus()
  await app.press('Enter')
  expect(app.shows('common.cancel')).toBe(false)
})

it.each(['{Enter>3/}', '[Space>3/]'])('ignores a key pressed as a dialog opens, and then held: %s', async held => {
  const app = await openApp('profile/bank/bank')
  tapLimits.within = 400
  const clock = vi.spyOn(performance, 'now')
  let now = performance.now()
  clock.mockImplementation(() => now)
  const later = () => void (now += 500)
  onTestFinished(() => {
    tapLimits.within = -Infinity
    clock.mockRestore()
    removeEventListener('keydown', later)
  })
  const answer = vi.fn()
  void ask({ content: 'Refund?' }).then(answer)
  await app.see('Refund?')
  addEventListener('keydown', later)
  await userEvent.keyboard(held)
  await app.settled()
  expect(answer).not.toHaveBeenCalled()
  await userEvent.keyboard('{Enter}')
  expect(answer).toHaveBeenCalledWith(true)
})

it('shows the newest question first, and messages after all questions', async () => {
  const app = await openApp('profile/bank/bank')
  void nav.open('profile/license/license')
  await app.at('profile/license/license')
  const paid = () => ask({ content: 'Paid', showCancel: false }, { stays: true })
  const answers = [paid(), ask({ content: 'First?' }), paid(), ask({ content: 'Second?' })]
  await app.see('Second?')
  await app.tap('common.confirm')
  await app.see('First?')
  expect(app.shows('Paid')).toBe(false)
  history.back() // answers no
  await app.miss('First?')
  for (let told = 0; told < 2; told++) {
    await app.see('Paid')
    await app.tap('common.confirm')
  }
  expect(await Promise.all(answers)).toEqual([true, false, true, true])
  await app.miss('Paid')
  await app.at('profile/license/license')
})

it.each([
  ['with', true],
  ['without', false],
])('keeps the focus within an overlay, then restores it, %s `CloseWatcher`', async (_, hasCloseWatcher) => {
  if (!hasCloseWatcher) vi.stubGlobal('CloseWatcher', undefined)
  const app = await openApp('managementItem_2/machineGroup/machineGroup')
  const focus = () => document.activeElement!
  await app.tap('East side')
  const row = document.querySelector('.list-row')
  for (let i = 0; i < 6; i++) {
    await app.press('Tab')
    expect(focus().closest('.page')).toBeNull()
  }
  await app.press('Escape')
  await expect.poll(focus).toBe(row)

  // The focus also returns to the row from a dialog or popup that the sheet has opened.
  for (const action of ['common.delete', 'common.edit']) {
    await app.press('Enter')
    await app.tap(action)
    await expect.poll(() => focus().closest('.dialog, .popup')).not.toBeNull()
    await app.press('Escape')
    await expect.poll(focus).toBe(row)
  }
  vi.unstubAllGlobals()
})

it('returns the focus to a switch after a dialog', async () => {
  const app = await openApp('managementItem_14/messageSettings/messageSettings')
  const box = document.querySelector<HTMLInputElement>('.page:not(.under) [role=switch]')!
  box.focus()
  const answer = ask({ content: 'Sure?' })
  await app.see('Sure?')
  await app.press('Escape')
  expect(await answer).toBe(false)
  await expect.poll(() => document.activeElement).toBe(box)
})

it('closes an information dialog some seconds after it has opened', async () => {
  const app = await openApp('profile/bank/bank')
  const first = ask({ content: 'Sure?' })
  const told = ask({ content: 'Paid', showCancel: false, seconds: 2 }, { stays: true })
  await app.see('Sure?')
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  await app.tap('common.cancel')
  await app.see('Paid')
  for (const text of ['确认(2)', '确认(1)']) {
    await app.see(text)
    vi.advanceTimersByTime(1000)
  }
  expect([await first, await told]).toEqual([false, true])
})

it('keeps a toast readable while a dialog shows', async () => {
  const app = await openApp('profile/bank/bank')
  toast('Not saved', { duration: 60_000 })
  void ask({ content: 'Sure?' })
  await app.see('Sure?')
  await app.see('Not saved')
  await app.tap('common.cancel')
})

describe('the action sheet', () => {
  const actions = [{ title: 'Edit' }, { title: 'Move' }, { title: 'Delete', danger: true }]
  it.each([
    { tap: 'Move', hears: ['choose', 1] },
    { tap: 'common.cancel', hears: ['close'] },
    { tap: 'beside it', hears: ['close'] },
  ])('emits a double tap once: $tap', async ({ tap, hears }) => {
    const close = (): void => void (page.show = false)
    const page = reactive({ show: true, title: 'Hall', actions, onChoose: close, onClose: close })
    const part = await showPart(ActionSheet, page)
    await part.see('Hall')
    // Not at the left: the second tap would reach the "Back" button of the page below.
    await userEvent.dblClick(tap === 'beside it' ? mask()! : part.element(tap)!, { position: { x: 199, y: 9 } })
    await part.miss('Edit')
    expect(part.heard).toEqual([hears])
    page.show = true
    await part.see('Delete')
  })
})
