/*
 * Drives the list and the editor of the member cards through the rendered app, with simulated
 * records behind it, and checks both what the user sees and which requests are sent. The list
 * starts with one card on sale and one stopped card, because the state decides which actions a
 * card offers. The editor is filled in step by step, and the form it sends is compared at the end.
 * A sub-account, opened as 'office', can look at both pages but gets no control for changes.
 */
import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { memberCards as cards } from '../../../../stand-in/records/members'
import { createAgain } from '../../../../tests/createAgain'

const list = 'managementItem_7/vipCard/vipCard'
const editor = 'managementItem_7/vipCardDetail/vipCardDetail'
const create = '/new_admin/recharge/create'
const memberCards = [
  cards.make({ recharge_id: 11, recharge_title: 'Breakfast', recharge_buy_people: 18 }),
  cards.make({ recharge_id: 12, recharge_title: 'Summer', recharge_state: 2 }),
]

describe('member cards', () => {
  it("can be searched by a sub-account, but can't be changed", async () => {
    const app = await openApp(list, { memberCards, as: 'office' })
    for (const text of ['Breakfast 销售中 18人购买', 'Summer 已停售']) await app.see(text)
    expect([app.canTap('Breakfast'), app.shows('own.vipCard.addCard')]).toEqual([false, false])
    await app.fill('own.vipCardDetail.cardNameTip', 'Summer')
    await app.press('Enter')
    await app.miss('Breakfast')
  })

  it.each([
    ['Breakfast', 'own.vipCard.stopSale', '/new_admin/recharge/stop', '11'],
    ['Summer', 'own.vipCard.startSale', '/new_admin/recharge/start', '12'],
    ['Summer', 'common.delete', '/new_admin/recharge/cope', '12'],
  ])('change after a confirmation (%s: %s)', async (name, action, path, id) => {
    const app = await openApp(list, { memberCards })
    await app.tap(name)
    await app.tap(action)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.requests(path).map(({ fields }) => fields)).toMatchObject([{ agent_id: '7', id }])
    expect(app.requests('/new_admin/recharge/list')).toHaveLength(4) // two loads, each with the empty page that ends the list
  })
})

describe('a new card', () => {
  it('reports missing fields, and is sent with its vouchers', async () => {
    const app = await openApp(list, { memberCards })
    await app.tap('own.vipCard.addCard')
    // Each round saves first and fills in a field afterwards, so a fault belongs to what the
    // rounds before have left. The text '1.2.3' is typed in round two and rejected as not a number
    // in round three, and '-1' is rejected in round four. The order of the rows therefore matters.
    for (const [field, text, fault] of [
      ['own.vipCardDetail.cardName', 'Commuter', 'own.vipCardDetail.cardNameTip'],
      ['pages.statistics.rechargeAmount', '1.2.3', 'pages.refund.rechargePlanTip3'],
      ['pages.statistics.rechargeAmount', '-1', '不是数字'],
      ['pages.statistics.rechargeAmount', '30', '不能小于0'],
      ['pages.market.amountReceived', '25,5', 'own.vipCardDetail.accountMoneyTip'],
    ] as const) {
      await app.tap('common.save')
      await app.see(fault)
      await app.fill(field, text)
    }
    await app.fill('… 张代金券，每张', '2')
    await app.fill('张代金券，每张 …，另送', '-10')
    await app.tap('common.save')
    await app.see('不能小于0')
    // A comma counts as the decimal separator: '10,5' is sent as 10.5, and '25,5' above as
    // '25.50'.
    await app.fill('张代金券，每张 …，另送', '10,5')
    await app.fill('，另送 … 张免费券', '3')
    await createAgain(create, 'common.save')
    await app.at(list)
    for (const text of ['Commuter', 'voucher for 10.5 × 2, free voucher × 3']) await app.see(text)
    // Both amounts of the card are strings with two decimals, while those inside the JSON text are
    // plain numbers. The free vouchers have a number but no amount, so theirs is 0.
    expect(app.sent(create)).toMatchObject({
      title: 'Commuter',
      money: '30.00',
      free: '25.50',
      json: '[{"detail_type":3,"detail_num":2,"detail_money":10.5},{"detail_type":4,"detail_num":3,"detail_money":0}]',
    })
  })

  it('can be created only by the main account', async () => {
    const app = await openApp(editor, { as: 'office' })
    await app.see('own.vipCardDetail.cardBenefit')
    expect(app.shows('common.save')).toBe(false)
  })
})
