import { expect, it, vi } from 'vitest'
import { openApp } from '@kit'

const page = 'profile/dataFillIn/huifuData'
const centre = 'profile/profile/profile'
const find = '/new_admin/huifu/find'
const create = '/new_admin/huifu/create'
const number = 'pages.personal.registerPhone'
const submit = 'common.submit'
const again = 'pages.personal.reApplyData'

it("copies the link to the provider's form, and shows the outcome on return", async () => {
  const copy = vi.fn((_: string) => Promise.resolve(true))
  const app = await openApp(centre, { as: 'applicant', phone: { copy } })
  const wallet = () => app.tap('pages.personal.myWallet')
  await wallet()
  await app.at(page)
  await app.fill(number, '')
  await app.tap(submit)
  await app.see('pages.personal.registerPhoneTip')
  await app.fill(number, '13700000000')
  await app.tap(submit)
  await app.see('tips.copyRegisterUrl')
  await app.tap('common.copy')
  await app.at(centre)
  expect(app.requests(create).map(({ fields }) => fields.mobile)).toEqual(['13700000000'])

  const inBrowser = async (state: string) => {
    await fetch(copy.mock.lastCall![0], { method: 'POST', body: new URLSearchParams({ agent: '12', state }) })
    document.dispatchEvent(new Event('visibilitychange'))
  }
  await wallet()
  await app.see('pages.personal.applyTip4')
  await inBrowser('1')
  await app.see('开通失败，重新提交资料')
  expect(app.canTap(again)).toBe(true)
  await app.back()
  await inBrowser('2')
  await wallet()
  await app.at('profile/myWallet/myWallet')
  await app.tap('pages.personal.merchantInformation')
  await app.see('6666000100000012')
  expect([app.canTap(again), app.canTap(submit)]).toEqual([false, false])
})

it('sends the old phone number if the user types it again after submitting another', async () => {
  const app = await openApp(page, { as: 'applicant' })
  const former = app.value(number)!
  await app.fill(number, '13700000000')
  await app.tap(submit)
  await app.tap('common.cancel')
  await app.fill(number, former)
  document.dispatchEvent(new Event('visibilitychange'))
  await app.settled()
  await app.tap(submit)
  await app.see('tips.copyRegisterUrl')
  expect(app.requests(create).map(({ fields }) => fields.mobile)).toEqual(['13700000000', former])
})

it.each([0, 5])("reports a refusal with state %d in the server's words, and keeps the number", async state => {
  const refusal = (msg: string) => () => ({ state, msg, data: {} })
  const app = await openApp(page, { replies: { [find]: refusal('没有记录'), [create]: refusal('号码已注册') } })
  await app.see('没有记录')
  await app.fill(number, '13700000000')
  await app.tap(submit)
  await app.see('号码已注册')
  expect(app.shows('tips.copyRegisterUrl')).toBe(false)
  expect(app.value(number)).toBe('13700000000')
})
