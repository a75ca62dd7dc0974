// What is typed into a field that holds a number, a code or a secret already.
import { expect, it } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openApp, type Story } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { aContact } from '../stand-in/records/machines'
import { aRechargePlan } from '../stand-in/records/members'
import { anOrder } from '../stand-in/records/sales'
import { fieldOf } from './screen'
import type { World } from '../stand-in/world'

interface Kind {
  of: string
  page: PagePath
  story?: Story & Partial<World>
  /** What leads from the page to the field. */
  taps?: string[]
  field: string
  /** What it holds; typed in first, unless it stands there. */
  typed?: string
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
    story: { orders: [ride] },
    taps: ['pages.order.forcedSettlement'],
    field: 'pages.order.rentLength',
    held: '45',
  },
  {
    of: 'an amount to be paid out',
    page: 'profile/myWallet/myWallet',
    field: 'pages.personal.withdrawAmount',
    typed: '50',
    held: '50',
  },
  {
    of: "a contact's phone number",
    page: 'managementItem_17/serviceDetail/serviceDetail',
    field: 'tips.pleaseFillInPhone',
    typed: '13800000001',
    held: '13800000001',
  },
  {
    of: 'the number of a paper',
    page: 'profile/dataFillIn/changeBankCard',
    field: 'pages.personal.newBankCardNum',
    typed: '6228 4800',
    held: '62284800',
  },
]
type App = Awaited<ReturnType<typeof openApp>>
const fieldIn = (app: App, name: string) => fieldOf(app.element(name)!)!
/** Taps a field where the cursor would stand behind its text, and types. */
async function typeBehind(field: Element, text: string) {
  const { width, height } = field.getBoundingClientRect()
  await userEvent.click(field, { position: { x: width - 4, y: height / 2 } })
  await userEvent.keyboard(text)
}

it.each(kinds)('$of is typed anew after a tap', async ({ page, story, taps = [], field, typed, held }) => {
  const app = await openApp(page, story)
  for (const tap of taps) await app.tap(tap)
  if (typed) {
    await app.fill(field, typed)
    await app.press('Tab')
  }
  await expect.poll(() => app.value(field)).toBe(held)
  await typeBehind(fieldIn(app, field), '88')
  expect(app.value(field)).toBe('88')
})

it('a secret is typed anew after each tap, since nobody sees what stands there', async () => {
  const { page, field, ...machine } = kinds[0]!
  const app = await openApp(page)
  await expect.poll(() => app.value(field)).toBe(machine.held)
  for (const typed of ['888888', '777777']) {
    await typeBehind(fieldIn(app, field), typed)
    expect(app.value(field)).toBe(typed)
  }
})

it.each([
  {
    of: 'an amount',
    page: '/managementItem_7/addRecharge/addRecharge?recharge_item={"recharge_id":7,"recharge_money":100,"recharge_free":10}',
    reading: '/nomall/coupon/recharge',
    field: 'pages.statistics.rechargeAmount',
    came: '200.00',
  },
  {
    of: 'a phone number',
    page: '/managementItem_17/serviceDetail/serviceDetail?service_item={"customer_id":4,"customer_mobile":"136"}',
    reading: '/nomall/machine/machine_customer_list',
    field: 'tips.pleaseFillInPhone',
    came: '139',
  },
] as const)('$of that a colleague has changed comes after the tap: it is typed anew, too', async story => {
  const { page, reading, field, came } = story
  const app = await openApp('pages/index/index', {
    rechargePlans: [aRechargePlan({ recharge_id: 7, recharge_money: 200, recharge_free: 10 })],
    contacts: [aContact({ customer_id: 4, customer_mobile: '139' })],
  })
  const late = app.hold(reading)
  await app.relaunch(page)
  await userEvent.click(fieldIn(app, field))
  late.reply()
  await expect.poll(() => app.value(field)).toBe(came)
  await app.settled()
  await userEvent.keyboard('150')
  expect(app.value(field)).toBe('150')
})

it('what a keyboard still composes is left alone until it is whole', async () => {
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

it('one digit of a long number can be mended: a second tap puts the cursor there', async () => {
  const app = await openApp('profile/dataFillIn/changeBankCard')
  const number = 'pages.personal.newBankCardNum'
  await app.fill(number, '622848001')
  await app.press('Tab')
  const field = fieldIn(app, number)
  const { width, height } = field.getBoundingClientRect()
  const onDigits = { position: { x: width - 40, y: height / 2 } }
  const selected = async () => {
    await userEvent.click(field, onDigits)
    await app.settled()
    return field.selectionEnd! - field.selectionStart!
  }
  expect([await selected(), await selected()]).toEqual([9, 0])
})

it.each([
  ['an amount', 'profile/myWallet/myWallet', 'pages.personal.withdrawAmount', '１２．５', '12.5'],
  ['a phone number', 'managementItem_17/serviceDetail/serviceDetail', 'tips.pleaseFillInPhone', '１３８００', '13800'],
  ['a code', 'profile/dataFillIn/aomenTwData?area=Aomen', 'pages.personal.secretKey', 'ａＢ３', 'aB3'],
  [
    'a price',
    'managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1',
    'pages.goods.retailPrice',
    '９．５',
    '9.50',
  ],
] as const)('%s of full-width digits is one', async (_, page, field, typed, holds) => {
  const app = await openApp(`/${page}` as PagePath)
  await app.fill(field, typed)
  await app.press('Tab')
  expect(app.value(field)).toBe(holds)
})
