import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { baseUrl } from '@/deployment'
import { ok } from '../../../../stand-in/answer'
import { dayFromNow, timeAgo } from '../../../../stand-in/clock'
import { newSingles, withdrawals } from '../../../../stand-in/records/account'
import { anOrder } from '../../../../stand-in/records/sales'
import { makeWorld } from '../../../../stand-in/world'

const page = 'profile/myWallet/myWallet'
const figures = '/nomall/agent/agent_info'
const provider = '/new_admin/huifu/find'
const card = 'pages.personal.bankCardInfo'
const record = 'pages.personal.merchantInformation'
const products = 'pages.personal.openProductInfo'
const balance = 'pages.personal.accountBalance'
const today = 'pages.personal.todayRevenue'

describe('the wallet', () => {
  /** Today, 50.00 was paid, and 20.00 of it refunded. The payment service keeps 0.30. */
  const orders = [anOrder({ machine_id: 43, time: timeAgo(0), pay_money: 50, refund_money: 20 })]
  it.each<[who: string, query: string, shown: string[], revenue: string[], leads: [string, string, object?]]>([
    [
      'demo',
      'cn',
      [balance, card, products],
      ['29.70'],
      ['Harbor Bank · 尾号5678', 'profile/dataFillIn/checkData', { isSubmit: '-1', pay_type: 'cn' }],
    ],
    ['aggregated', 'cn', [today, record, products], ['29.70'], [record, 'profile/dataFillIn/checkJhData']],
    ['second', 'cn', [record], [], [record, 'profile/dataFillIn/huifuData']],
    [
      'tw',
      'tw',
      [today, record],
      ['30.00'],
      [record, 'profile/dataFillIn/checkData', { isSubmit: '-1', pay_type: 'tw' }],
    ],
    [
      'demo',
      'MYR',
      [today, record],
      ['29.70'],
      [record, 'profile/dataFillIn/checkData', { isSubmit: '-1', pay_type: 'MYR' }],
    ],
  ])('shows what applies to account "%s" with `pay_type` "%s"', async (as, query, shown, revenue, leads) => {
    const app = await openApp(`/${page}?pay_type=${query}`, { as, orders })
    await app.see(shown.at(-1)!)
    expect([balance, today, card, record, products].filter(app.element)).toEqual(shown)
    expect(['50.00', '30.00', '29.70', '20.00'].filter(app.shows)).toEqual(revenue)
    expect(app.shows('pages.personal.alreadyActivated')).toBe(as === 'aggregated')
    const [row, address, asked = {}] = leads
    await app.tap(row)
    await app.at(address as typeof page)
    expect(app.query()).toEqual(asked)
  })
})

it.each([provider, figures])('shows only the payout form if %s gets no reply', async path => {
  const app = await openApp('profile/bank/bank')
  const late = app.hold(path)
  await app.relaunch(page)
  await app.see('tips.loading')
  expect(app.shows('pages.personal.confirmWithdraw')).toBe(false) // what loads above would push it down
  late.lose()
  await app.see('tips.loadFail')
  expect([balance, card, record].filter(app.element)).toEqual([])
  expect(app.canTap('pages.personal.confirmWithdraw')).toBe(true)
  await app.tap('own.list.retry')
  await app.see(card)
})

it('keeps the payout field in place and focused while the wallet loads in the background', async () => {
  const app = await openApp('profile/bank/bank')
  const lost = app.hold(figures)
  await app.relaunch(page)
  lost.lose()
  await app.see('tips.loadFail')
  await app.fill('pages.market.phoneNumber', '137')
  const field = document.activeElement!
  const { top } = field.getBoundingClientRect()
  dispatchEvent(new Event('online'))
  await app.see(card)
  await expect.poll(() => Math.abs(field.getBoundingClientRect().top - top)).toBeLessThan(1)
  expect(document.activeElement).toBe(field)
})

it.each([
  [1, 'fails'],
  [2, 'is silent'],
])('with `agent_adapay_status` %i, shows the wallet even if the second payment provider %s', async (status, how) => {
  const { singles } = makeWorld()
  singles[9]!.merchant.agent_adapay_status = status
  const app = await openApp('profile/bank/bank', { as: 'aggregated', singles })
  const late = app.hold(provider)
  await app.relaunch(page)
  if (how === 'fails') late.lose()
  await app.see(products)
})

it("shows no wallet in a region with its own payment channel if the second payment provider's record fails to load", async () => {
  const app = await openApp('profile/bank/bank', { as: 'aggregated' })
  app.hold(provider).reply({ state: 0, msg: 'Closed', data: {} })
  await app.relaunch(`/${page}?pay_type=sh`)
  await app.see('Closed')
  await app.see('own.list.retry')
  expect([today, record, products].filter(app.element)).toEqual([])
})

it('shows the state of payment methods only once loaded, and keeps loaded figures after a refusal', async () => {
  const merchant = { add_merchant_type: 1, open_app: 'PUBLIC', add_bankcard_title: 'Merchants Bank' }
  const app = await openApp('profile/bank/bank', { singles: { 7: newSingles({ merchant }) } })
  const refusal = { state: 0, msg: '', data: {} }
  app.hold(figures).reply(refusal)
  await app.relaunch(page)
  await app.see(products)
  const states = ['alreadyActivated', 'notActivated', 'open'].map(key => `pages.personal.${key}`)
  expect(states.filter(app.element)).toEqual([])
  await app.drag()
  await app.see('pages.personal.alreadyActivated')
  app.hold(figures).reply(refusal)
  await app.drag()
  await app.see('tips.loadFail')
  expect([app.shows('Merchants Bank'), app.shows('pages.personal.alreadyActivated')]).toEqual([true, true])
})

it('reports no failure on return if the operator has no merchant record', async () => {
  const app = await openApp(`/${page}?pay_type=MYR`, { as: 'newcomer' })
  await app.tap(record)
  await app.at('profile/dataFillIn/checkData')
  const before = app.requests(figures).length
  await app.back()
  await expect.poll(() => app.requests(figures)).toHaveLength(before + 1)
  await app.miss('tips.loading')
  expect(app.shows('tips.loadFail')).toBe(false)
})

it('shows a changed bank card on return', async () => {
  const app = await openApp(page)
  await app.tap('operate.bill')
  await app.at('profile/myWallet/myWalletBill')
  Object.assign(app.world.singles[7]!.merchant, { add_bankcard_number: '6222020200012340000', add_bankcard_title: '' })
  await app.back()
  await app.see('- · 尾号0000')
})

it('shows the revenue of today without refunds in region "tw"', async () => {
  const replies = { '/nomall/agent/tw_info': () => ok({ list: [], money: { money: '50.30', refund_money: '20.10' } }) }
  const app = await openApp(`/${page}?pay_type=tw`, { as: 'tw', replies })
  await app.see('30.20')
  const day = () => app.sent('/nomall/agent/tw_info')!.date
  expect(day()).toBe(dayFromNow(0))
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 86_400_000 })
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.poll(day).toBe(dayFromNow(0))
})

it('reloads the payout balance when pulled to refresh', async () => {
  const app = await openApp(page, { withdrawals: [withdrawals.make({ style: 2, money: 484 })] })
  await app.see('4516.00')
  app.world.withdrawals[0]!.status = 3 // the payout has failed, so the balance grows
  await app.drag()
  await app.miss('4516.00')
})

describe('a payment method', () => {
  const open = 'pages.personal.open'
  it('can be switched on, but only once', async () => {
    const app = await openApp(page)
    await app.see('pages.personal.wechatScanQrcodePayment')
    await app.tap(open)
    await app.see('pages.personal.openSuccess')
    await app.see('pages.personal.alreadyActivated')
    expect(app.canTap(open)).toBe(false)
    expect(app.sent('/nomall/agent/open_app')).toMatchObject({ add_id: '7', pay_type: 'PUBLIC' })
  })
  it('stays off if the server refuses, and offers the guide', async () => {
    const app = await openApp(page, { replies: { '/nomall/agent/open_app': () => ({ state: 0, msg: '' }) } })
    await app.tap(open)
    await app.see('pages.personal.openFail')
    await app.tap('pages.personal.goRegister')
    await app.at('profile/myWallet/walletRegister')
  })
  it('is on if the merchant record lists it', async () => {
    const merchant = { add_merchant_type: 1, open_app: 'APPLET,PUBLIC' }
    const app = await openApp(page, { singles: { 7: newSingles({ merchant }) } })
    await app.see('pages.personal.alreadyActivated')
    expect(app.canTap(open)).toBe(false)
  })
})

it('lets only the operator request payouts and switch on payment methods', async () => {
  const replies = { [figures]: () => ok({ list: { add_merchant_type: 1 } }), [provider]: () => ok({ list: {} }) }
  const app = await openApp(page, { as: 'office', replies })
  await app.see(products)
  for (const way of ['pages.personal.open', 'pages.personal.confirmWithdraw']) expect(app.canTap(way)).toBe(false)
})

it.each([
  ['/profile/myWallet/walletRegister?pay_type=sh', '/business_register.docx', '/wx_sh.jpg'],
  ['/profile/myWallet/walletRegister', '/business_register.docx', '/business.jpg'],
  ['/profile/myWallet/walletAliPayRegister', '/business_ali_register.pdf', '/business_ali.png'],
] as const)('shows the code to scan on %s, and reports if the document fails to open', async (guide, steps, code) => {
  const openLink = vi.fn(() => Promise.resolve(false))
  const app = await openApp(guide, { phone: { openLink } })
  expect(document.querySelector<HTMLImageElement>('.code img')!.src).toBe(baseUrl + code)
  await app.tap('pages.personal.registerProcess')
  expect(openLink).toHaveBeenCalledWith(baseUrl + steps)
  await app.see('tips.loadFail')
})
