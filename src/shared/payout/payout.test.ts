import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { encrypt } from '@/domain/cipher'
import { t } from '@/language'
import { agent } from '@/session/agent'
import { forgetSaves } from '@/shared/page/useSave'
import type { Phone } from '@/platform/phone'
import { newSingles, withdrawals } from '../../../stand-in/records/account'

const wallet = 'profile/myWallet/myWallet'
const payout = '/nomall/withdraw/agentWithdraw'
const balance = '/nomall/withdraw/getBalance'
const password = 'pages.system.loginPasswordTip'
const begin = 'pages.personal.confirmWithdraw'
const confirm = 'common.confirm'

type App = Awaited<ReturnType<typeof openApp>>
type Given = Partial<Record<'phone' | 'amount' | 'name' | 'account', string>> & { cabinets?: true; alipay?: true }

async function fill(app: App, { cabinets, alipay, phone = '13800138000', amount = '100', name, account }: Given = {}) {
  const choose = async (row: string, choice: string) => {
    await app.tap(row)
    await app.tap(choice)
    await app.tap(confirm)
  }
  if (cabinets) await choose('components.select.deviceType', 'machine.weighingCabinet')
  if (alipay) await choose('pages.personal.withdrawWay', 'pages.personal.alipay')
  await app.fill('pages.market.phoneNumber', phone)
  await app.fill('pages.personal.withdrawAmount', amount)
  if (name) await app.fill('pages.personal.realName', name)
  if (account) await app.fill('pages.personal.alipayAccount', account)
}
/** Earlier payouts, after which 4800 and 2000 are left for weighing cabinets, 4000 and 4516 for children's cars. */
const earlier = [
  withdrawals.make({ style: 1, type: 1, money: 200 }),
  withdrawals.make({ style: 1, type: 2, money: 3000 }),
  withdrawals.make({ style: 2, type: 1, money: 1000 }),
  withdrawals.make({ style: 2, type: 2, money: 484 }),
]
/** Opens the wallet of an operator who has bound a payout account for each kind of machine. */
async function openWallet(setup: Parameters<typeof openApp>[1] = {}) {
  const app = await openApp(wallet, { withdrawals: earlier, ...setup })
  agent.setWeightRefundOpenid('o-cabinet', '小明', 'b.png')
  agent.setCarRefundOpenid('o-car', '小红', 'a.png')
  return app
}
/** Fills in the form, accepts the fee and types the password. */
async function ask(app: App, given?: Given) {
  await fill(app, given)
  await app.tap(begin)
  await app.tap(confirm)
  await app.fill(password, 'secret1')
}

describe('sends a payout once, to the account on the screen', () => {
  it('from weighing cabinets to an account on the messaging platform', async () => {
    const app = await openWallet()
    await fill(app, { cabinets: true, phone: '137 0000 0000', amount: '4799,5' })
    await app.tap(begin)
    await app.see('提现扣除0.6%手续费，实际到账金额为4770.70')
    await app.tap(confirm)
    for (const shown of ['确认提现至该微信零钱', '4799.50', 'Grace Chen', '13700000000', '小明']) await app.see(shown)
    await app.fill(password, 'secret1')
    await app.tap(confirm)
    await app.see('pages.personal.withdrawSuccess')
    expect(app.sent(payout)).toMatchObject({
      amount: '4799.5',
      uid: '5001',
      openid: 'o-cabinet',
      type: '1',
      name: '',
      number: '',
      style: '1',
      mobile: '13700000000',
      wx_name: '小明',
      avatar: 'b.png',
    })
    expect(app.element(password)).toBeUndefined()
    expect(app.requests(balance)).toHaveLength(3) // on opening, for the weighing cabinets, and after the payout
    await app.see('微信账户余额 0.50 支付宝账户余额 2000.00 累计提现金额 7999.50')
  })
  it.each([
    ["children's cars", { amount: '4516' }, { uid: '', openid: '', style: '2' }, 0],
    ['weighing cabinets', { cabinets: true, amount: '2000' }, { uid: '7', openid: 'o-7', style: '1' }, 1],
  ] as const)('from %s to an Alipay account, up to its whole balance', async (_, given, sent, lookups) => {
    const app = await openWallet()
    await ask(app, { alipay: true, name: 'Alex Wang', account: 'wang@example.com', ...given })
    await app.see('确认提现至该支付宝')
    await app.see('Alex Wang wang@example.com')
    expect([app.shows('小红'), app.shows('小明')]).toEqual([false, false])
    expect(app.shows('13800138000')).toBe(lookups > 0) // whose account was looked up
    await app.tap(confirm)
    await app.see('pages.personal.withdrawSuccess')
    const recipient = { type: '2', name: 'Alex Wang', number: 'wang@example.com', mobile: '', wx_name: '', avatar: '' }
    expect(app.sent(payout)).toMatchObject({ amount: given.amount, ...recipient, ...sent })
    expect(app.requests('/nomall/agent/getXAuser')).toHaveLength(lookups)
  })
  it.each([
    ["children's cars", {}, 'example-car', agent.setCarRefundOpenid],
    ['weighing cabinets', { cabinets: true }, 'example-weighing', agent.setWeightRefundOpenid],
  ] as const)(
    'from %s, once the operator has bound an account in their mini-program',
    async (_, given, appId, bind) => {
      const openMiniProgram = vi.fn<NonNullable<Phone['openMiniProgram']>>()
      const app = await openApp(wallet, { phone: { openMiniProgram } })
      await ask(app, given)
      vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
      await app.tap(confirm)
      await app.see('pages.personal.withdrawTip')
      vi.advanceTimersByTime(2000)
      vi.useRealTimers()
      expect(openMiniProgram.mock.calls).toEqual([[{ appId, path: 'pages/login/login', extra: { step: 2 } }]])
      bind('o-new', '小红')
      await app.see('小红')
      await app.tap(confirm)
      await app.see('pages.personal.withdrawSuccess')
      expect(app.requests(payout).map(({ fields }) => fields.openid)).toEqual(['o-new'])
    },
  )
})

it('fills in the phone number that the messaging platform knows', async () => {
  const [key, iv] = ['0123456789abcdef', 'fedcba9876543210']
  const bytes = (text: string) => new TextEncoder().encode(text)
  const accountPhone = () =>
    Promise.resolve({ encryptedData: encrypt('{"phoneNumber":"13912345678"}', bytes(key), bytes(iv)), iv: btoa(iv) })
  const app = await openApp(wallet, { phone: { accountPhone } })
  expect(app.canTap('pages.personal.getBinding')).toBe(false)
  agent.agent_info = { ...agent.agent_info, sessionId: { session_key: btoa(key) } }
  await app.tap('pages.personal.getBinding')
  await expect.poll(() => app.value('pages.market.phoneNumber')).toBe('13912345678')
})

describe('the payout form during a registration', () => {
  const centre = 'profile/profile/profile'
  const halfWay = { 8: newSingles({ aggregated: { usr_phone: '13800138008' } }) }
  it.each([
    ['tw', 'profile/dataFillIn/checkData', {}],
    ['applicant', 'profile/dataFillIn/huifuData', {}],
    ['newcomer', 'profile/dataFillIn/lusvekData', { singles: halfWay }],
  ] as const)('shows for the account "%s" on %s', async (as, end, more) => {
    const app = await openApp(centre, { as, ...more })
    await app.tap('pages.personal.myWallet')
    await app.at(end)
    await app.see(begin)
    const buttons = [...document.querySelectorAll('.page:not(.under) .btn')]
    expect(buttons.at(-1)!.textContent, "the last button is the payout form's own").toBe(t(begin))
    await ask(app, { alipay: true, name: 'Alex Wang', account: 'wang@example.com', amount: '1' })
    expect(app.shows('1.00')).toBe(true)
  })
  it('shows while an application is reviewed', async () => {
    const app = await openApp('/profile/updateSuccess/updateSuccess?pay_type=tw&state=INIT', { as: 'tw' })
    await app.see(begin)
  })
  it('is hidden from a clerk, and if a page below already shows it', async () => {
    const review = '/profile/dataFillIn/checkData?isSubmit=-1&pay_type=tw'
    const clerk = await openApp(review, { as: 'clerk' })
    await clerk.see('pages.personal.merchantInformation')
    expect(clerk.canTap(begin)).toBe(false)
    const app = await openApp('profile/areaSelect/areaSelect', { as: 'newcomer' })
    await app.tap('pages.personal.chineseJuhe')
    await app.see('pages.personal.registerPhone')
    expect(app.canTap(begin)).toBe(false)
  })
})

describe('the payout form refuses', () => {
  it.each<[why: string, given: Given, says: string]>([
    ['a short phone number', { phone: '13800' }, 'pages.system.phoneNumTip'],
    ['an empty amount', { amount: '' }, 'pages.personal.withdrawAmountTip'],
    ["an amount that isn't a number", { amount: '1.2.3' }, '提现金额不是数字'],
    ['an amount with three decimals', { amount: '10.005' }, 'own.numberBox.twoDecimals'],
    ['more than the balance', { amount: '4000.01' }, 'pages.personal.withdrawAmountTip1'],
    [
      'more than the balance for Alipay',
      { alipay: true, name: 'Alex Wang', account: 'wang@example.com', amount: '4516.01' },
      'pages.personal.withdrawAmountTip1',
    ],
    ['less than 1', { amount: '0.99' }, 'pages.personal.withdrawAmountTip2'],
    ['a missing Alipay account', { alipay: true, name: 'Alex Wang' }, 'pages.personal.withdrawAmountTip3'],
    ['a missing name', { alipay: true, account: 'wang@example.com' }, 'pages.personal.withdrawAmountTip3'],
    [
      'a phone number without an account',
      { cabinets: true, phone: '123456' },
      'No mini-program account has this phone number',
    ],
  ])('%s', async (_, given, says) => {
    const app = await openWallet()
    await fill(app, given)
    await app.tap(begin)
    if (given.phone === '123456') await app.tap(confirm) // accepts the fee, after which the account is looked up
    await app.see(says)
    expect(app.element(password)).toBeUndefined()
  })
  it('a phone number if the reply contains no account', async () => {
    const app = await openWallet({ replies: { '/nomall/agent/getXAuser': () => ({ state: 1, msg: '', data: [] }) } })
    await fill(app, { cabinets: true })
    await app.tap(begin)
    await app.tap(confirm)
    await app.see('pages.personal.openFail')
    expect(app.element(password)).toBeUndefined()
  })
  it('a payout if no account is bound and the phone can’t open the mini-program to bind one', async () => {
    const app = await openApp(wallet)
    await fill(app)
    await app.tap(begin)
    await app.see('tips.notSupportedNow')
  })
  it('a payout if the balance has failed to load, and reloads it', async () => {
    const app = await openWallet()
    const { lose } = app.hold(balance)
    await fill(app, { cabinets: true })
    const tapped = app.tap(begin)
    lose()
    await tapped
    await app.see('tips.loadFail')
    await expect.poll(() => app.requests(balance)).toHaveLength(3)
    await app.tap(begin)
    await app.see('提现扣除0.6%手续费，实际到账金额为99.40')
  })
})

it('shows the fee once if Enter is pressed twice while the balance loads', async () => {
  const app = await openApp('profile/bank/bank')
  const late = app.hold(balance)
  await app.relaunch(wallet)
  agent.setCarRefundOpenid('o-car')
  await fill(app)
  await app.press('Enter')
  await app.press('Enter')
  late.reply({ state: 1, msg: '', data: { balance: { balance: '500' }, rate: '6' } })
  await app.tap(confirm)
  await app.fill(password, 'secret1')
  expect(app.shows('提现扣除0.6%')).toBe(false)
})

describe('the outcome of a payout', () => {
  it.each<[what: string, reply: object | undefined]>([
    ['no reply', undefined],
    ['an unknown state', { state: 5, msg: 'busy', data: {} }],
    ['the error page of a gateway', { error: 502 }],
  ])('shows as unknown after %s, and the popup closes', async (_, reply) => {
    const app = await openWallet()
    await ask(app)
    const late = app.hold(payout)
    await app.tap(confirm)
    if (reply) late.reply(reply)
    else late.lose()
    await app.see('own.withdrawal.unknown')
    await app.tap(confirm)
    expect(app.element(password)).toBeUndefined()
    expect([app.requests(payout), app.requests(balance)].map(sent => sent.length)).toEqual([1, 2])
  })
  it('leaves the popup open for another password if the first was wrong', async () => {
    const app = await openWallet()
    await ask(app)
    await app.fill(password, 'secret2')
    await app.tap(confirm)
    await app.see('The password is wrong')
    expect(app.value(password)).toBe('')
    await app.fill(password, 'secret1')
    await app.tap(confirm)
    await app.see('pages.personal.withdrawSuccess')
  })
  it('shows on a reopened page, which refuses another payout until the reply arrives', async () => {
    const app = await openWallet()
    await ask(app)
    const late = await app.comeBackDuring(payout, () => app.tap(confirm))
    await fill(app)
    await app.tap(begin)
    await app.see('own.request.stillSending')
    late.reply({ state: 1, msg: '', data: {} })
    await app.see('pages.personal.withdrawSuccess')
    expect(app.requests(payout)).toHaveLength(1)
  })
  it('shows as unknown, once, if the app was closed before the reply', async () => {
    const app = await openWallet()
    await ask(app)
    app.hold(payout)
    await app.tap(confirm)
    forgetSaves()
    await app.relaunch(wallet)
    await app.see('own.withdrawal.unknown')
    await app.tap(confirm)
    await app.relaunch(wallet)
    expect(app.shows('own.withdrawal.unknown')).toBe(false)
  })
})

it('asks for no password if the user leaves while the account of the phone number loads', async () => {
  const app = await openWallet()
  const lookUp = '/nomall/agent/getXAuser'
  await fill(app, { cabinets: true })
  await app.tap(begin)
  const late = await app.comeBackDuring(lookUp, () => app.tap(confirm))
  late.reply({ state: 1, msg: '', data: { login_uid: 1, login_openid: 'o', login_nickname: 'n', login_avatar: '' } })
  await app.settled()
  expect(app.element(password)).toBeUndefined()
})
