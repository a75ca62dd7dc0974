/*
 * Follows an operator from the list of members to the page of one member, and on to the purchases,
 * logs and editors behind it. The page combines two sources: the details it requests by the id in
 * its address, and the record that the list hands over on opening. The tests therefore open it
 * both ways, and also let the request fail or return nothing. They use two members, Ann with
 * amounts in her record and Bob as the one who must disappear from a search.
 */
import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { aMember, recharges } from '../../../../stand-in/records/members'
import { timeAgo } from '../../../../stand-in/clock'

const list = 'managementItem_7/userList/userList'
const page = '/managementItem_7/userDetail/userDetail?user_id=1'
const coupons = '/new_admin/user_agent/coupon'
const ann = aMember({
  user_id: 1,
  name: 'Ann',
  mobile: '555',
  balance: 12.5,
  balance_gold: 5,
  integral: 71,
  level_id: 2,
  member_card_num: 3,
  create_date: '2025-01-01 08:00:00',
})
const bob = aMember({ user_id: 2, name: 'Bob', mobile: '777' })
const members = [ann, bob]

it('finds a member by his phone number, corrects his balance, and shows when and why it was corrected', async () => {
  // The recharge is 29 days old, which is the first day of the range that the page passes to the
  // purchases. A shorter range would hide it.
  const app = await openApp(list, {
    members,
    recharges: [recharges.make({ user_id: 1, out: 'CZ1', time: timeAgo(29 * 24 * 60), money: 50, free: 5 })],
    adjustments: [],
  })
  await app.fill('pages.market.memberSearchTip', '555')
  await app.press('Enter')
  await app.miss('Bob')
  await app.tap('Ann')
  await app.tap('own.pageTitles.userDetail')
  await app.tap('own.pageTitles.purchases')
  for (const text of ['Ann', 'CZ1', '55.00']) await app.see(text) // a recharge that was never credited
  await app.back()
  await app.tap('own.userList.balance')
  await app.tap('own.balanceDetail.adjust')
  for (const text of ['Ann', '12.50']) await app.see(text)
  // The old balance of 12.50 plus the missing recharge of 50 and its bonus of 5 makes 67.50.
  await app.fill('own.balanceDetail.newBalance', '67.5')
  await app.fill('own.vipDetail.reason', 'CZ1 is missing')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.at('managementItem_7/userDetail/userDetail')
  await app.see('67.50')
  await app.tap('own.userList.balance')
  await app.tap('own.adjustRecord.balanceRecord')
  for (const text of ['Ann', timeAgo(0).slice(0, 10), '12.50 → 67.50', 'CZ1 is missing']) await app.see(text)
})

describe('the page of a member', () => {
  it('opens by its address, without the data that only the list has', async () => {
    // The refused coupon request must leave an empty list with its notice, not spoil the whole
    // page.
    const app = await openApp(page, { members, replies: { [coupons]: () => ({ state: 0 }) } })
    for (const text of ['555', '12.50', 'Gold card · 永久有效', 'tips.noData']) await app.see(text)
    // The amounts are listed by place and add up to Ann's record: 3.00 + 2.00 are her 5, and 36 +
    // 35 below are her 71 points.
    await app.see('消费金 Riverside Gardens： 3.00 Science Park Residences (phase 3)： 2.00')
    await app.see('积分 Riverside Gardens： 36 Science Park Residences (phase 3)： 35')
    expect([app.shows('userList.totalBuyCard'), app.sent(coupons)?.user_id]).toEqual([false, '1'])
    // Opened from the list this time, the page also has the list's record, and with it the number
    // of cards bought.
    await app.relaunch(list)
    await app.tap('Ann')
    await app.tap('own.pageTitles.userDetail')
    await app.see('购买会员卡数： 3 注册时间： 2025-01-01 08:00:00')
  })

  // Each row has a nickname, then the title in the list and on the page, then the text in the
  // editors. Without a nickname and a name, the id takes their place.
  it.each([
    ['Sunny', ['Sunny', '会员昵称 Sunny']],
    ['', ['会员ID：1', '会员ID 1']],
  ])('shows the same name as the list and the editors (nickname "%s")', async (login_nickname, [title, row]) => {
    const app = await openApp(list, { members: [{ ...ann, name: '', login_nickname }] })
    await app.tap(title!)
    await app.tap('own.pageTitles.userDetail')
    await app.see(title!)
    for (const [what, change] of [
      ['own.userList.balance', 'own.balanceDetail.adjust'],
      ['own.vipDetail.memberLevel', 'own.vipDetail.adjust'],
    ] as const) {
      await app.tap(what)
      await app.tap(change)
      await app.see(row!)
      await app.back()
    }
  })

  // The text '0' is truthy, so a mere check for an empty value would show it as a phone number.
  it.each(['', '0'])('treats the phone number %j as none', async mobile => {
    const app = await openApp(page, { members: [{ ...ann, mobile }] })
    await app.see('common.none')
  })

  // A refusal, null data and data without the member all count as "no details". The list's record
  // then fills the page, and the balance can't be tapped, but the purchases still open.
  it.each([{ state: 0 }, { state: 1, data: null }, { state: 1, data: { list: [] } }])(
    "shows the list's data if the server replies with %j",
    async reply => {
      const app = await openApp(list, { members, replies: { '/nomall/coupon/user_detail': () => reply } })
      await app.tap('Ann')
      await app.tap('own.pageTitles.userDetail')
      for (const text of ['Ann', '555', '12.50', 'userList.totalBuyCard', 'coupon.pageTitle']) await app.see(text)
      expect([app.canTap('own.userList.balance'), app.shows('own.vipDetail.memberLevel')]).toEqual([false, false])
      await app.tap('own.pageTitles.purchases')
      await app.at('managementItem_7/userDetail/consumeRecord')
    },
  )

  it('opens the log and the editor of the level', async () => {
    const app = await openApp(page, { members })
    await app.tap('own.vipDetail.memberLevel')
    await app.tap('own.adjustRecord.levelRecord')
    await app.see('own.adjustRecord.noRecord')
    await app.back()
    await app.tap('own.vipDetail.memberLevel')
    await app.tap('own.vipDetail.adjust')
    await app.at('managementItem_7/userDetail/vipDetail')
  })

  it('offers a retry instead of the old balance if a reload fails', async () => {
    const app = await openApp(page, { members })
    await app.tap('own.pageTitles.purchases')
    await app.at('managementItem_7/userDetail/consumeRecord')
    // The request has to be held before going back, since showing the page again is what starts
    // the reload. Losing it then makes that reload fail.
    const late = app.hold('/nomall/coupon/user_detail')
    await app.back()
    late.lose()
    await app.miss('12.50')
    await app.tap('own.list.retry')
    await app.see('12.50')
  })

  it('lets a sub-account change nothing, nor see why a balance was changed', async () => {
    const app = await openApp(page, { members, as: 'office' })
    await app.tap('own.vipDetail.memberLevel')
    await app.see('own.adjustRecord.levelRecord')
    // The level can still be tapped because its log remains. The balance offers a sub-account
    // neither the editor nor the log, so nothing is left to open.
    expect([app.shows('own.vipDetail.adjust'), app.canTap('own.userList.balance')]).toEqual([false, false])
  })
})
