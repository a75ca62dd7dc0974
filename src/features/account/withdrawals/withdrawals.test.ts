import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { labelled } from '@/language'
import { dayFromNow, timeAgo } from '../../../../stand-in/clock'
import { withdrawals } from '../../../../stand-in/records/account'

const page = 'profile/myWallet/withdrawalRecord'
const record = '/nomall/withdraw/withdrawRecode'
const cabinets = 'machine.weighingCabinet'
/** A payout of today. `style` 1 is for weighing cabinets, 2 for children's cars. */
const aWithdrawal = (given: Parameters<typeof withdrawals.make>[0]) =>
  withdrawals.make({ ctime: timeAgo(0), style: 2, ...given })

it("lists today's payouts with their state and payee, and earlier ones on request", async () => {
  const app = await openApp(page, {
    withdrawals: [
      // The stand-in ends a payout 15 s after this time.
      aWithdrawal({ money: 12, type: 1, status: 1, ctime: timeAgo(-5), wx_name: '小红', mobile: '13700000000' }),
      aWithdrawal({ money: 13, type: 2, status: 2, name: 'Alex Wang', openid: 'wang@example.com' }),
      aWithdrawal({ money: 14, status: 3 }),
      aWithdrawal({ money: 15, style: 1 }),
      aWithdrawal({ money: 16, ctime: `${dayFromNow(-1)} 12:00:00` }),
    ],
  })
  await app.see('14.00')
  // The 15.00 payout has style 1 and the 16.00 one is from yesterday, so neither belongs to a list
  // that asks for style 2 and today.
  expect(app.rows(/\d+\.00.*?(提现中|成功|失败)/)).toEqual(['12.00 提现中', '13.00 成功', '14.00 失败'])
  for (const payee of ['微信 收款账号： 小红（13700000000）', '支付宝 收款账号： Alex Wang（wang@example.com）'])
    expect(app.shows(`提现方式： ${payee}`)).toBe(true)
  // Moving the start back by one year brings yesterday's payout into the range, whatever day the
  // test runs on.
  const today = dayFromNow(0)
  await app.tap(labelled('components.select.startTime', today))
  await app.tap(String(Number(today.slice(0, 4)) - 1))
  await app.tap('common.confirm')
  await app.see('16.00')
})

it('lists two equal payouts', async () => {
  const twice = aWithdrawal({ money: 12 })
  // Only the `id` differs, so rows that look the same must still count as two.
  const app = await openApp(page, { withdrawals: [twice, { ...twice, id: 2 }] })
  await app.see('12.00')
  expect(app.rows(/12\.00/)).toHaveLength(2)
})

it('shows each balance below its title, never rounded, and reloads it when pulled to refresh', async () => {
  // Read inside the reply, so the second request gets the value set in between.
  let accumulative = '24'
  const app = await openApp(page, {
    withdrawals: [],
    replies: {
      '/nomall/withdraw/getBalance': () => ({
        state: 1,
        data: { balance: { balance: '99.996', ali_balance: 7 }, accumulative },
      }),
    },
  })
  // 99.996 keeps its three decimals, while 7 and '24' are padded to two.
  await app.see('微信账户余额 99.996 支付宝账户余额 7.00 累计提现金额 24.00')
  accumulative = '31'
  await app.drag()
  await app.see('31.00')
})

it('removes the payouts when another kind of machine is chosen, even if the new ones fail to load', async () => {
  const app = await openApp(page, {
    withdrawals: [aWithdrawal({ money: 12 }), aWithdrawal({ money: 15, style: 1 })],
  })
  await app.see('4988.00') // the balance after the payout
  // Held before the kind changes, so that it catches the list's next request and leaves the
  // balance free to load.
  const { lose } = app.hold(record)
  await app.tap('components.select.deviceType')
  await app.tap(cabinets)
  await app.tap('common.confirm')
  lose()
  // 4988 + 12 and 4985 + 15 both make 5000: the balance already belongs to the new kind although
  // the list failed.
  await app.see('4985.00')
  await app.see('tips.loadFail')
  expect(app.shows('12.00')).toBe(false)
  await app.tap('own.list.retry')
  await app.see('15.00')
})

it('opens with the kind of machine that was chosen in the payout form', async () => {
  // Starts in the payout form, so the choice has to reach the record page through `style` in its
  // address.
  const app = await openApp('profile/myWallet/myWallet', { withdrawals: [aWithdrawal({ money: 15, style: 1 })] })
  await app.tap('components.select.deviceType')
  await app.tap(cabinets)
  await app.tap('common.confirm')
  await app.tap('pages.personal.withdrawRecord')
  await app.see('15.00')
  await app.see('pages.personal.withdrawRecord')
  expect(app.sent(record)).toMatchObject({ style: '1', start_time: dayFromNow(0), end_time: dayFromNow(0), page: '1' })
})

it("loads pages of ten rows until one isn't full", async () => {
  // Fourteen payouts fill one page of ten and leave four for the second. That page isn't full, so
  // a third isn't requested.
  const many = Array.from({ length: 14 }, (_, n) => aWithdrawal({ money: 100 + n }))
  const app = await openApp(page, { withdrawals: many })
  await app.scrollTo('113.00')
  await app.see('tips.noMore')
  expect(app.requests(record).map(({ fields }) => fields.page)).toEqual(['1', '2'])
})

it("shows only the server's message if there is no balance", async () => {
  const app = await openApp(page, {
    withdrawals: [],
    replies: { '/nomall/withdraw/getBalance': () => ({ state: 0, msg: 'No account yet' }) },
  })
  await app.see('No account yet')
  // A refusal with state 0 is an answer, not a failed load: there is nothing to retry, and a zero
  // would pass for a real balance.
  expect([app.shows('own.list.retry'), app.shows('0.00')]).toEqual([false, false])
})
