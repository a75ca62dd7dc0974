import { expect, it } from 'vitest'
import { page as screen, userEvent } from 'vitest/browser'
import { openApp, touch, type Setup } from '@kit'
import type { PagePath } from '@/navigation/pages'
import '@/ui/form/typing' // the app loads it only after its first page
import { aRechargePlan } from '../stand-in/records/members'
import { anOrder } from '../stand-in/records/sales'
import { fieldOf } from './screen'
import type { World } from '../stand-in/world'

interface Kind {
  of: string
  page: PagePath
  setup?: Setup & Partial<World>
  /** Taps that lead from the page to the field. */
  taps?: string[]
  field: string
  /** Typed first, if the field is empty. */
  typed?: string
  /** The field's value before the tap. */
  held: string
}
const ride = anOrder({ id: 1, machine_id: 385, orders_state: 10, ask: 2, pay_money: 0, use_time: 45 })
const kinds: Kind[] = [
  {
    of: "a machine's password",
    page: '/managementItem_2/paraMessage/paraMessage?machine_message={"machine_code":"860921043","machine_type":1}',
    field: 'pages.machine.machineAdminPassword',
    held: '123456',
  },
  {
    of: 'the minutes of a ride',
    page: `/managementItem_15/refundOrderDetail/refundOrderDetail?orders_id=1&type=9&orders_out=${ride.out}`,
    setup: { orders: [ride] },
    taps: ['pages.order.forcedSettlement'],
    field: 'pages.order.rentLength',
    held: '45',
  },
  {
    of: 'an amount to be paid out',
    page: 'profile/myWallet/myWallet',
    field: 'pages.personal.withdrawAmount',
    typed: '50',
    held: '50.00',
  },
]
type App = Awaited<ReturnType<typeof openApp>>
const fieldIn = (app: App, name: string) => fieldOf(app.element(name)!)!
/** Taps a field, `beforeEnd` px from its right edge: by default in the padding, behind the text. */
async function tapField(app: App, field: Element, beforeEnd = 4) {
  await touch(() => field, { x: field.clientWidth / 2 - beforeEnd })
  await app.settled()
}

it.each(kinds)('typing after a tap replaces $of', async ({ page, setup, taps = [], field, typed, held }) => {
  const app = await openApp(page, setup)
  for (const tap of taps) await app.tap(tap)
  if (typed) {
    await app.fill(field, typed)
    await app.press('Tab')
  }
  await expect.poll(() => app.value(field)).toBe(held)
  await tapField(app, fieldIn(app, field))
  await userEvent.keyboard('88')
  expect(app.value(field)).toBe('88')
})

it('typing after each tap replaces a password', async () => {
  const { page, field, ...machine } = kinds[0]!
  const app = await openApp(page)
  await expect.poll(() => app.value(field)).toBe(machine.held)
  for (const typed of ['888888', '777777']) {
    await tapField(app, fieldIn(app, field))
    await userEvent.keyboard(typed)
    expect(app.value(field)).toBe(typed)
  }
})

it('typing after a tap replaces an amount that has reloaded in between', async () => {
  const app = await openApp('pages/index/index', {
    rechargePlans: [aRechargePlan({ recharge_id: 7, recharge_money: 200, recharge_free: 10 })],
  })
  const late = app.hold('/nomall/coupon/recharge')
  await app.relaunch(
    '/managementItem_7/addRecharge/addRecharge?recharge_item={"recharge_id":7,"recharge_money":100,"recharge_free":10}',
  )
  const field = 'pages.statistics.rechargeAmount'
  await tapField(app, fieldIn(app, field))
  late.reply()
  await expect.poll(() => app.value(field)).toBe('200.00')
  await app.settled()
  await userEvent.keyboard('150')
  expect(app.value(field)).toBe('150')
})

it('normalises a text only after the keyboard has composed it', async () => {
  const app = await openApp('managementItem_17/serviceDetail/serviceDetail')
  const field = fieldIn(app, 'tips.pleaseFillInPhone')
  const tell = (event: Event) => {
    field.dispatchEvent(event)
    return field.value
  }
  field.focus()
  field.value = '１２'
  expect(tell(new InputEvent('input', { bubbles: true, isComposing: true }))).toBe('１２')
  expect(tell(new CompositionEvent('compositionend', { bubbles: true }))).toBe('12')
})

it.each([
  ['a bank card number', 'profile/dataFillIn/changeBankCard', 'pages.personal.newBankCardNum', '6222020200012345678'],
  ['a phone number', 'managementItem_17/serviceDetail/serviceDetail', 'tips.pleaseFillInPhone', '13800000001'],
  ['an amount', 'profile/myWallet/myWallet', 'pages.personal.withdrawAmount', '123456.78'],
] as const)('puts the cursor where %s is tapped', async (what, page, name, number) => {
  const app = await openApp(page)
  await app.fill(name, number)
  await app.press('Tab')
  const field = fieldIn(app, name)
  if (what === 'an amount') await tapField(app, field) // the first tap selects it
  await tapField(app, field, 60)
  const place = field.selectionStart!
  expect([place > 0, place < number.length]).toEqual([true, true])
  await userEvent.keyboard('{Backspace}9')
  expect(app.value(name)).toBe(`${number.slice(0, place - 1)}9${number.slice(place)}`)
})

it.each([
  [
    'a drag',
    (field: Element, { x, y }: { x: number; y: number }) =>
      userEvent.dragAndDrop(field, field, { sourcePosition: { x: 1, y }, targetPosition: { x, y } }),
  ],
  ['a double click', (field: Element) => userEvent.dblClick(field)],
])('typing replaces what %s has selected', async (_, choose) => {
  const app = await openApp('profile/myWallet/myWallet')
  const name = 'pages.personal.withdrawAmount'
  await app.fill(name, '35')
  await app.press('Tab')
  const field = fieldIn(app, name)
  for (const _ of ['selects all', 'puts the cursor']) {
    await userEvent.click(field)
    await app.settled()
  }
  await choose(field, { x: field.clientWidth - 1, y: field.clientHeight / 2 })
  await app.settled()
  await userEvent.keyboard('4')
  expect(app.value(name)).toBe('4')
})

it('removes blanks and dashes from a card number, and keeps the cursor in its place', async () => {
  const app = await openApp('profile/dataFillIn/changeBankCard')
  const name = 'pages.personal.newBankCardNum'
  await app.fill(name, '6222 0200-5678')
  const field = fieldIn(app, name)
  field.setSelectionRange(6, 6)
  for (const [typed, holds, cursor] of [
    [' ', '622202005678', 6],
    ['-', '622202005678', 6],
    ['1', '6222021005678', 7],
    ['2 3–4 ', '6222021234005678', 10],
  ] as const) {
    document.execCommand('insertText', false, typed)
    await app.settled()
    expect([field.value, field.selectionStart]).toEqual([holds, cursor])
  }
})

it.each([
  [
    "removes blanks from a contact's phone number",
    'managementItem_17/serviceDetail/serviceDetail',
    'pages.market.phoneNumber',
    ' +34 600 12 ',
    '+3460012',
  ],
  [
    "removes blanks from an account's phone number",
    'managementItem_21/accountNumDetail/accountNumDetail',
    'pages.market.phoneNumber',
    '139 0013',
    '1390013',
  ],
  [
    'removes the commas from a price',
    'managementItem_3/goodsAddNew/goodsAddNew',
    'pages.goods.costPrice',
    '1,234,567.50',
    '1234567.50',
  ],
  ['keeps an ambiguous number', 'managementItem_3/goodsAddNew/goodsAddNew', 'pages.goods.costPrice', '1,234', '1,234'],
] as const)('%s that was copied from elsewhere', async (_, page, field, copied, holds) => {
  const app = await openApp(page)
  await app.fill(field, copied)
  await app.press('Tab')
  expect(app.value(field)).toBe(holds)
})

it('removes the line break from a name copied from a spreadsheet', async () => {
  const app = await openApp('managementItem_17/serviceDetail/serviceDetail')
  const field = fieldIn(app, 'pages.customerService.nameTip')
  for (const [copied, holds] of [
    ['Hall\n', 'Hall'],
    ['\nHall\n2\n', 'Hall 2'],
  ] as const) {
    await app.fill('pages.customerService.nameTip', copied)
    expect(field.value).toBe(holds)
  }
})

it('closes the keyboard on "Done" in a field of one line, but adds a line break in a field of several lines', async () => {
  const app = await openApp('managementItem_17/serviceDetail/serviceDetail')
  for (const [name, typed] of [
    ['pages.customerService.nameTip', 'Day'],
    ['common.remark', 'Day\n'],
  ] as const) {
    const field = fieldIn(app, name)
    field.focus()
    await userEvent.keyboard('Day{Enter}')
    expect([field.value, document.activeElement === field]).toEqual([typed, typed !== 'Day'])
  }
})

it.each([
  ['an amount', 'profile/myWallet/myWallet', 'pages.personal.withdrawAmount', '１２．５', '12.50'],
  ['a phone number', 'managementItem_17/serviceDetail/serviceDetail', 'tips.pleaseFillInPhone', '１３８００', '13800'],
  ['a code', 'profile/dataFillIn/aomenTwData?area=Aomen', 'pages.personal.secretKey', 'ａＢ３', 'aB3'],
  [
    'a price',
    'managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1',
    'pages.goods.retailPrice',
    '９．５',
    '9.50',
  ],
] as const)('accepts full-width characters in %s', async (_, page, field, typed, holds) => {
  const app = await openApp(`/${page}` as PagePath)
  await app.fill(field, typed)
  await app.press('Tab')
  expect(app.value(field)).toBe(holds)
})

it('keeps the focused field above the foot button', async () => {
  await screen.viewport(390, 420)
  const app = await openApp('/profile/dataFillIn/aomenTwData?area=Aomen')
  const page = document.querySelector('.page:not(.under)')!
  const { top } = page.querySelector('.page-foot')!.getBoundingClientRect()
  const fields = [...page.querySelectorAll('textarea')]
  fields[0]!.focus()
  for (const field of fields) {
    expect(document.activeElement).toBe(field)
    expect(field.getBoundingClientRect().bottom).toBeLessThan(top)
    await app.press('Tab')
  }
  await screen.viewport(390, 844)
})
