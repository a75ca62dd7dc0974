import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { reactive } from 'vue'
import { openApp, showPart, swipe } from '@kit'
import { nav } from '@/navigation/pageStack'
import { tapLimits } from '../overlay/lastTap'
import type { DateKind } from './dateParts'
import ListPicker from './ListPicker.vue'
import DatePicker from './DatePicker.vue'
import ColumnsPicker from './ColumnsPicker.vue'
import LinkedPicker from './LinkedPicker.vue'

const wheels = () => [...document.querySelectorAll<HTMLElement>('[role=listbox]')]
const chosen = () => wheels().map(wheel => wheel.querySelector<HTMLElement>('[aria-selected=true]')?.innerText)
/** Scrolls a wheel to 9 px past a row, as a finger might. Rows are 44 px high. */
const turn = (row: number, column = 0) => wheels()[column]!.scrollTo(0, row * 44 + 9)

const drinks = ['Cola', 'Lemon tea', 'Milk', 'Water']

describe('one column', () => {
  it('stops at a row, emits it, and keeps it after a cancel', async () => {
    const page = reactive({ show: true, rows: drinks, value: 1, onClose: (): void => void (page.show = false) })
    const part = await showPart(ListPicker, page)
    expect(chosen()).toEqual(['Lemon tea'])
    turn(2)
    await expect.poll(() => part.heard).toEqual([['change', 2]])
    await expect.poll(() => wheels()[0]!.scrollTop).toBe(88)
    await part.tap('common.cancel')
    await expect.poll(wheels).toEqual([])
    page.show = true
    await expect.poll(chosen).toEqual(['Milk'])
    await part.tap('common.confirm')
    expect(part.heard.slice(1)).toEqual([['close'], ['confirm', 2]])
  })

  it('turns by key and by a tap on a row; "Enter" confirms', async () => {
    const part = await showPart(ListPicker, { show: true, rows: drinks.map(name => ({ name })), field: 'name' })
    wheels()[0]!.focus()
    await part.press('End')
    await part.press('ArrowUp')
    expect(chosen()).toEqual(['Milk'])
    await part.tap('Lemon tea')
    await part.press('Enter')
    await expect
      .poll(() => part.heard)
      .toEqual([
        ['change', 3],
        ['change', 2],
        ['change', 1],
        ['confirm', 1],
      ])
  })

  it('ignores an "Enter" right after opening, but not letters', async () => {
    tapLimits.within = 400
    let now = performance.now()
    const clock = vi.spyOn(performance, 'now').mockImplementation(() => now)
    onTestFinished(() => {
      tapLimits.within = -Infinity
      clock.mockRestore()
    })
    const part = await showPart(ListPicker, { show: true, rows: drinks })
    await expect.poll(() => document.activeElement).toBe(wheels()[0])
    await part.press('w')
    await part.press('Enter')
    expect(part.heard).toEqual([['change', 3]])
    now += 401
    await part.press('Enter')
    expect(part.heard.slice(1)).toEqual([['confirm', 3]])
  })

  it('finds the typed text, preferring a row that equals it; typing it again finds the next row', async () => {
    const rows = ['All', '8601 (Hall 1)', '8602 (北门)', '8613 (Hall 2)', 'Ｈａｌｌ 21', '门']
    const part = await showPart(ListPicker, { show: true, rows })
    await expect.poll(() => document.activeElement).toBe(wheels()[0])
    let at = 0
    const type = (text: string) => {
      at += 1000
      for (const key of text) {
        const event = new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true })
        Object.defineProperty(event, 'timeStamp', { value: (at += 900) })
        document.activeElement!.dispatchEvent(event)
      }
      return part.heard.at(-1)?.[1]
    }
    expect(['hall', 'hall', '861', '门', 'hall 21', 'nowhere', ' '].map(type)).toEqual([1, 3, 3, 5, 4, 4, 4])
  })

  it('follows a mouse drag, without a click on the row where the drag ends', async () => {
    const part = await showPart(ListPicker, { show: true, rows: drinks })
    const row = (name: string) => wheels()[0]!.querySelectorAll('[role=option]')[drinks.indexOf(name)]!
    await userEvent.dragAndDrop(row('Milk'), row('Cola'))
    await expect.poll(() => part.heard).toEqual([['change', 2]])
    expect(chosen()).toEqual(['Milk'])
  })

  it('stops following a mouse that is released outside, and treats a slightly moved press as a click', async () => {
    const part = await showPart(ListPicker, { show: true, rows: drinks, value: 1 })
    const wheel = wheels()[0]!
    const send = (type: string, to: Element, clientY: number, buttons: number) =>
      to.dispatchEvent(new PointerEvent(type, { pointerType: 'mouse', bubbles: true, clientY, buttons }))
    send('pointerdown', wheel, 100, 1)
    send('pointerup', document.body, 50, 0)
    send('pointermove', wheel, 12, 0)
    await part.settled()
    expect([chosen(), part.heard]).toEqual([['Lemon tea'], []])
    const row = wheel.querySelectorAll('[role=option]')[2]!
    await userEvent.dragAndDrop(row, row, { sourcePosition: { x: 50, y: 20 }, targetPosition: { x: 52, y: 22 } })
    await expect.poll(() => part.heard).toEqual([['change', 2]])
  })

  it('confirms the row that it shows while it is still turning', async () => {
    const part = await showPart(ListPicker, { show: true, rows: drinks })
    turn(3)
    document.querySelector<HTMLElement>('.wheel-confirm')!.click()
    await part.settled()
    expect(part.heard).toEqual([
      ['change', 3],
      ['confirm', 3],
    ])
  })

  it.each([
    { button: '.wheel-confirm', tells: ['confirm', 0] },
    { button: '.wheel-bar button', tells: ['close'] },
  ])('emits a double tap once: $tells', async ({ button, tells }) => {
    const close = (): void => void (page.show = false)
    const page = reactive({ show: true, rows: drinks, onConfirm: close, onClose: close })
    const part = await showPart(ListPicker, page)
    await userEvent.dblClick(document.querySelector(button)!)
    await part.settled()
    expect(part.heard).toEqual([tells])
  })

  it('renders few of many rows', async () => {
    const part = await showPart(ListPicker, { show: true, rows: Array.from({ length: 10_000 }, (_, i) => `No. ${i}`) })
    turn(9000)
    await part.see('No. 9000')
    expect(document.querySelectorAll('[role=option]').length).toBeLessThan(20)
  })

  it("can't be confirmed if it is read-only or empty", async () => {
    const page = reactive({ show: true, rows: drinks, readonly: true })
    const part = await showPart(ListPicker, page)
    expect(part.shows('common.confirm')).toBe(false)
    Object.assign(page, { rows: [], readonly: false })
    await part.see('tips.noData')
    expect([...document.querySelectorAll('button')].map(button => button.disabled)).toEqual([false, true])
  })

  it('closes by a tap on the backdrop and by a step back; the page stays', async () => {
    const app = await openApp('profile/bank/bank')
    void nav.open('profile/license/license')
    await app.at('profile/license/license')
    const page = reactive({ show: true, rows: drinks, onClose: (): void => void (page.show = false) })
    const part = await showPart(ListPicker, page)
    history.back()
    await expect.poll(() => part.heard).toEqual([['close']])
    await app.at('profile/license/license')
    page.show = true
    await part.see('Cola')
    document.querySelector<HTMLElement>('body > .mask')!.click()
    await expect.poll(() => part.heard).toEqual([['close'], ['close']])
  })
})

/** Turns a wheel with a finger, which rests for `stop` ms before it lifts. Without a rest, the wheel rolls on. */
const spin = (rows: number, column = 0, stop = 0) =>
  swipe(() => wheels()[column]!, [{ by: { y: -44 * rows } }], { stop })

describe('a finger that turns a wheel', () => {
  const fifty = Array.from({ length: 50 }, (_, i) => `No. ${i}`)

  it.each([
    ['a little', 2, 120],
    ['so far that the touched row is removed', 9, 120],
    ['and lets it roll', 9, 0],
  ])('%s: selects the row where the wheel stops', async (_, rows, stop) => {
    const part = await showPart(ListPicker, { show: true, rows: fifty })
    await spin(rows, 0, stop)
    const row = () => part.heard.at(-1)?.[1] as number
    await expect.poll(row).toBeGreaterThanOrEqual(rows - 1)
    await expect.poll(() => wheels()[0]!.scrollTop - row() * 44).toBe(0)
    expect(chosen()).toEqual([`No. ${row()}`])
  })

  it('shows the cities of the region where the wheel stops; a cancel resets both columns', async () => {
    const tree = fifty.map(text => ({ text, children: [{ text: `City of ${text}` }] }))
    const page = reactive({ show: true, tree, value: [1, 0], onClose: (): void => void (page.show = false) })
    const part = await showPart(LinkedPicker, page)
    await spin(9)
    const texts = () => part.heard.at(-1)?.[2] as string[]
    await expect.poll(() => texts()?.[0]).toMatch(/No. \d\d|No. [6-9]/)
    await expect.poll(() => chosen().join() === texts().join()).toBe(true) // it may still roll
    await part.tap('common.cancel')
    page.show = true
    await expect.poll(chosen).toEqual(['No. 1', 'City of No. 1'])
  })
})

describe('dates and times', () => {
  it.each<{ type: DateKind; value: string; gives?: string }>([
    { type: 'year', value: '2021' },
    { type: 'month', value: '2024-02' },
    { type: 'date', value: '2024-05-09' },
    { type: 'dateTime', value: '2024-12-31 23:59:00' },
    { type: 'time', value: '08:30:15' },
    { type: 'minute', value: '23:05' },
    { type: 'hour', value: '00' },
    { type: 'date', value: '2099-06-30' },
    { type: 'date', value: '1958-06-30' },
    { type: 'date', value: '', gives: '2024-03-31' },
    { type: 'date', value: '0000-00-00', gives: '2024-03-31' },
    { type: 'date', value: '2023-02-31', gives: '2023-02-28' },
    { type: 'dateTime', value: '2024-05-09', gives: '2024-05-09 07:08:09' },
    { type: 'minute', value: '9', gives: '09:08' },
  ])('shows and confirms a $type for "$value"', async ({ type, value, gives = value }) => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, 31, 7, 8, 9) })
    const part = await showPart(DatePicker, { show: true, type, value })
    expect(chosen()).toEqual(gives.split(/[- :]/))
    await part.tap('common.confirm')
    expect(part.heard).toEqual([['confirm', gives]])
  })

  // The first row of the years is 1970.
  it.each([
    ['2024-03-31', 1, 1, '2024-02-29', 29],
    ['2024-02-29', 0, 30, '2000-02-29', 29],
    ['2024-02-29', 0, 53, '2023-02-28', 28],
    ['2024-03-31', 1, 3, '2024-04-30', 30],
  ])('from %s, column %i turned to row %i gives %s, in a month of %i days', async (value, column, row, gives, days) => {
    const part = await showPart(DatePicker, { show: true, value })
    turn(row, column)
    await expect.poll(() => part.heard).toEqual([['change', gives]])
    await expect.poll(chosen).toEqual(gives.split('-'))
    wheels()[2]!.focus()
    await part.press('End')
    expect(chosen()[2]).toBe(String(days))
  })

  it('returns to day 31 after the month has turned past shorter ones', async () => {
    const part = await showPart(DatePicker, { show: true, value: '2023-12-31' })
    wheels()[1]!.focus()
    for (let month = 12; month > 2; month--) await part.press('ArrowUp')
    expect(part.heard.at(-1)).toEqual(['change', '2023-02-28'])
    await part.press('ArrowUp')
    expect(chosen()).toEqual(['2023', '01', '31'])
    await part.tap('common.confirm')
    expect(part.heard.at(-1)).toEqual(['confirm', '2023-01-31'])
  })

  it('offers nothing beyond its limits', async () => {
    const part = await showPart(DatePicker, {
      show: true,
      value: '2024-01-02',
      first: '2023-12-25',
      last: '2024-01-15',
    })
    wheels()[2]!.focus()
    await part.press('End')
    expect(chosen()).toEqual(['2024', '01', '15'])
    turn(0)
    await expect.poll(chosen).toEqual(['2023', '12', '25'])
    await part.press('End')
    expect(chosen()).toEqual(['2023', '12', '31'])
    await part.tap('common.confirm')
    expect(part.heard.at(-1)).toEqual(['confirm', '2023-12-31'])
  })

  it('offers all hours of the last selectable day', async () => {
    const [value, last] = ['2023-12-25 10:00', '2024-01-15 23:59']
    const part = await showPart(DatePicker, { show: true, type: 'dateMinute', value, last })
    wheels()[0]!.focus()
    await part.press('End')
    wheels()[3]!.focus()
    await part.press('Home')
    expect(part.heard).toEqual([
      ['change', last],
      ['change', '2024-01-15 00:59'],
    ])
  })

  it('offers all years until `last`, however late that is', async () => {
    const part = await showPart(DatePicker, { show: true, value: '2044-05-09', last: '2099-12-31' })
    expect(chosen()).toEqual(['2044', '05', '09'])
    wheels()[0]!.focus()
    await part.press('End')
    expect(chosen()).toEqual(['2099', '05', '09'])
  })
})

describe('several columns', () => {
  const models = { drinks: ['all', 'with screen', 'without'], tea: ['all', 'first'] }

  it('select the first row of a new column that is too short for the selected row', async () => {
    const page = reactive({
      show: true,
      columns: [['drinks', 'tea'], models.drinks],
      value: [0, 2],
      onChange(column: number): void {
        if (column !== 0) return
        page.columns = [page.columns[0]!, models.tea]
        page.value = [...page.value] // as a template does on each render
      },
    })
    const part = await showPart(ColumnsPicker, page)
    expect(chosen()).toEqual(['drinks', 'without'])
    turn(1)
    await part.settled()
    await part.tap('common.confirm')
    expect(part.heard).toEqual([
      ['change', 0, 1],
      ['confirm', [1, 0]],
    ])
  })

  const tree = [
    { text: 'North', children: [{ text: 'Port', children: [{ text: 'Quay' }, { text: 'Pier' }] }] },
    { text: 'South', children: [{ text: 'Hill', children: [{ text: 'Top' }] }, { text: 'Lake' }] },
  ]
  const columns = [
    () => tree.map(region => region.text),
    (region: number) => tree[region]!.children.map(city => city.text),
    (region: number, city: number) => tree[region]!.children[city]!.children?.map(area => area.text) ?? [],
  ]
  it.each([
    ['a tree', { tree }],
    ['a function per column', { columns }],
  ])('linked by %s, depend on the selection in the columns before them', async (_, source) => {
    const part = await showPart(LinkedPicker, { show: true, value: [0, 0, 1], ...source })
    expect(chosen()).toEqual(['North', 'Port', 'Pier'])
    turn(1)
    await expect.poll(chosen).toEqual(['South', 'Hill', 'Top'])
    await part.tap('Lake')
    await part.tap('common.confirm')
    expect(part.heard).toEqual([
      ['change', [1, 0, 0], ['South', 'Hill', 'Top']],
      ['change', [1, 1, 0], ['South', 'Lake', '']],
      ['confirm', [1, 1, 0], ['South', 'Lake', '']],
    ])
  })
})
