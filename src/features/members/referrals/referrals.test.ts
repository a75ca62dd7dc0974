import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { aMember } from '../../../../stand-in/records/members'

const list = 'managementItem_7/promotion/record'
const settings = 'managementItem_7/promotion/set'
const update = '/new_admin/config/update'

it('shows referrals, dashes for unknown figures, and a link to the settings', async () => {
  const app = await openApp(list)
  for (const text of ['promotionRecord.totalPromotions', '5002']) await app.see(text)
  expect(app.shows('–')).toBe(true)
  await app.tap('operate.promotionSet')
  await app.at(settings)
})

it('distinguishes members who were invited from those who invited them', async () => {
  const [ann, bob] = [aMember({ user_id: 1, name: 'Ann' }), aMember({ user_id: 2, name: 'Bob', sp_member_id: 1 })]
  const app = await openApp(list, { members: [ann, bob] })
  await app.see('被邀请人ID： 2 被邀请人昵称： Bob 邀请人ID： 1 邀请人昵称： Ann 是否购买会员卡： No 奖励积分： 20')
  await app.fill('consumptionRecord.keywordTip', 'Bob')
  await app.press('Enter')
  expect(app.sent('/new_admin/spread/list')).toMatchObject({ keyword: 'Bob', page: '2' })
})

it('rejects invalid points, and saves valid ones with the other settings unchanged', async () => {
  const app = await openApp(settings)
  await app.fill('promotionSet.giftUponSuccessfulInvitation', '1.2.3')
  await app.tap('common.confirm')
  await app.see('不是数字')
  await app.fill('promotionSet.giftUponSuccessfulInvitation', '-5')
  await app.tap('common.confirm')
  await app.see('不能小于0')
  await app.fill('promotionSet.giftUponSuccessfulInvitation', '30')
  await app.tap('common.confirm')
  await app.see('tips.setSuccess')
  expect(app.requests(update)).toHaveLength(1)
  expect(app.sent(update)).toMatchObject({ point: '100', push_point: '30', push_image: '/pictures/invitations/1.svg' })
})

it('requires points and a picture if the server returned no settings', async () => {
  const app = await openApp(settings, {
    replies: { '/new_admin/config/list': () => ({ state: 0 }) },
    phone: { pickPicture: async () => new File(['x'], 'a.png') },
  })
  await app.tap('common.confirm')
  await app.see('tips.pleaseComplete')
  await app.fill('promotionSet.giftUponSuccessfulInvitation', '30')
  await app.tap('common.confirm')
  await app.see('tips.pleaseComplete')
  expect(app.requests(update)).toEqual([])
  await app.tap('promotionSet.promotionBackground')
  await app.tap('pages.advertisement.selectFromAlbum')
  await app.tap('common.confirm')
  await app.see('tips.setSuccess')
  expect(app.sent(update)).toMatchObject({ push_point: '30', push_image: expect.stringContaining('/') as string })
})

it('shows the settings after an error if the server had refused them at first', async () => {
  let isRefused = true
  const stored = { point: 100, push_point: 20, push_image: '/a.png' }
  const app = await openApp(settings, {
    replies: { '/new_admin/config/list': () => (isRefused ? { state: 0 } : { state: 1, data: { list: stored } }) },
  })
  isRefused = false
  await app.fill('promotionSet.giftUponSuccessfulInvitation', '30')
  await app.tap('common.confirm')
  await expect.poll(() => document.querySelector('.preview img[src$="/a.png"]')).toBeTruthy()
  await app.tap('common.confirm')
  await app.see('tips.setSuccess')
  expect(app.sent(update)).toMatchObject({ point: '100', push_point: '30', push_image: '/a.png' })
})

it("doesn't overwrite stored settings if their reload is refused", async () => {
  const app = await openApp(settings)
  await app.fill('promotionSet.giftUponSuccessfulInvitation', '30')
  app.hold('/new_admin/config/list').reply({ state: 0 })
  await app.tap('common.confirm')
  await app.see('own.request.notSaved')
  expect(app.requests(update)).toEqual([])
  await app.tap('common.confirm')
  await app.see('tips.setSuccess')
  expect(app.sent(update)).toMatchObject({ point: '100', push_point: '30', push_image: '/pictures/invitations/1.svg' })
})

it('hides the save button if the settings failed to load, and from sub-accounts', async () => {
  const app = await openApp(settings, { replies: { '/new_admin/config/list': () => ({ state: 2 }) } })
  await app.see('tips.loadFail')
  expect(app.shows('common.confirm')).toBe(false)
  const staff = await openApp(settings, { as: 'office' })
  await staff.see('promotionSet.promotionBackground')
  expect(staff.shows('common.confirm')).toBe(false)
})
