/*
 * Opens the page for choosing a promotion's goods through `pickPromotionGoods`, as the editor
 * does, and checks the ids that its promise delivers. Goods and cotton candies arrive by separate
 * requests, and `ask` holds back the second, so the tests decide when the drinks arrive, fail or
 * are refused. The main rule under test is that a selected id which the list lacks is dropped only
 * if the list is certainly complete.
 */
import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { aMachine } from '../../../../stand-in/records/machines'
import { accountOf } from '../../../../stand-in/world'
import { pickPromotionGoods } from './pickPromotionGoods'

const page = 'managementItem_12/salesPromotionAdd/salesSelectGoods'
const drinks = '/nomall/goods/cotton_collocation'
const sold = '/nomall/Active/active_machine_goods'
/** The first sells goods, the second makes cotton candy. */
const machines = [
  aMachine({ machine_id: 43, machine_has_type: 1, machine_title: 'Hall' }),
  aMachine({ machine_id: 140, machine_has_type: 14, machine_title: 'Cinema' }),
]

/**
 * Starts on an unrelated page and returns as soon as the request for drinks is out but unanswered.
 * Exactly one is expected, since 140 is the only machine here that makes cotton candy.
 */
async function ask(goods: readonly number[], { ids = [43, 140], ...setup }: Setup & { ids?: number[] } = {}) {
  const app = await openApp('profile/bank/bank', { machines, ...setup })
  // Must come before the picker opens, or the request would be answered at once.
  const late = app.hold(drinks)
  const chosen = pickPromotionGoods({ targets: { range: 1, ids }, goods })
  await expect.poll(() => app.requests(drinks)).toHaveLength(1)
  // `chosen` is wrapped in an object because an async function that returned the promise itself
  // would wait for the user's choice.
  return { app, late, chosen }
}
const candy = (...ids: number[]) => ({
  state: 1,
  data: { list: [{ detail: ids.map(id => ({ id, coll_title: `Cloud ${id}`, coll_cate_id: 5, ...prices })) }] },
})
/**
 * Declared after `candy`, which reads it only when called.
 */
const prices = { money: 9, promotion_money: 8, member_money: 7 }

it('keeps the selection while the user filters and the drinks load', async () => {
  // Lemon tea is 2 and already visible. 1402 is a drink that is selected before the page knows it.
  const { app, late, chosen } = await ask([2, 1402])
  await app.see('Lemon tea') // visible before the drinks
  late.reply(candy(1401, 1402))
  await app.tap('common.all')
  await app.tap('Drinks')
  await app.tap('common.confirm')
  expect(app.marked(/Lemon tea|Cola/)).toEqual(['Lemon tea'])
  await app.fill('pages.goods.goodsNameTip', 'Juice')
  await app.press('Enter')
  expect(app.rows(/^\w+ juice/)).toEqual(['Apple juice'])
  await app.tap('Apple juice')
  await app.fill('pages.goods.goodsNameTip', '')
  await app.tap('Drinks')
  await app.tap('common.all')
  await app.tap('common.confirm')
  await app.scrollTo('Cloud 1402')
  expect(app.marked(/Cloud \d+/)).toEqual(['Cloud 1402'])
  await app.fill('pages.goods.goodsNameTip', '1401')
  await app.press('Enter')
  expect(app.rows(/Cloud \d+/)).toEqual(['Cloud 1401'])
  await app.tap('Cloud 1401')
  await app.tap('确认(4)')
  // Ids come back as texts: first those selected before, then the new ones in the order of the
  // taps.
  expect(await chosen).toEqual(['2', '1402', '8', '1401'])
})

it('keeps selected drinks if the promotion runs in communities', async () => {
  // Shadows the outer `prices`, because goods name their prices differently from drinks.
  const prices = { goods_cost_price: 1, goods_price: 4, goods_promotion_price: 3, goods_member_price: 2 }
  const cola = { goods_id: 2, goods_title: 'Cola', goods_cate: '', ...prices }
  const replies = { [sold]: () => ({ state: 1, data: { list: [cola] } }) }
  const app = await openApp('profile/bank/bank', { replies })
  // For communities nobody knows which machines make cotton candy, so `isWhole` stays false and
  // 140001 is kept although no list contains it.
  const chosen = pickPromotionGoods({ targets: { range: 2, ids: [1, 3] }, goods: [2, 140001] }) // goods and a drink
  await app.see('成本价 1.00 零售价 4.00 折扣价 3.00 会员价 2.00')
  expect(app.sent(sold)).toMatchObject({ machine_id: '1,3', active_range: '2' })
  await app.tap('确认(2)')
  expect(await chosen).toEqual(['2', '140001'])
})

describe('selected goods that the list lacks', () => {
  const none = { state: 0 }
  // No reply contains 888. In the first case both lists load and the owner sees both machines, so
  // 888 is certainly gone. Each other case removes one of these certainties: a refusal, a missing
  // list, or machine 99, which the account can't see.
  it.each<[string, object, Setup & { ids?: number[] }, string[]]>([
    ['are dropped if they are no longer sold', candy(1401), {}, ['2']],
    ['stay if the server refuses to list the drinks', none, {}, ['2', '888']],
    ['stay if the server returns no goods', candy(1401), { replies: { [sold]: () => none } }, ['2', '888']],
    ["stay if the user can't see all machines", candy(1401), { ids: [43, 140, 99], ...withRights(66) }, ['2', '888']],
    [
      "stay if a clerk with all rights can't see all machines",
      candy(1401),
      { ids: [43, 140, 99], accounts: [accountOf('demo', '', { identity: 2 })] },
      ['2', '888'],
    ],
  ])('%s', async (_, reply, setup, kept) => {
    const { app, late, chosen } = await ask([2, 888], setup)
    late.reply(reply)
    // The number on the button already reflects what was dropped, before the user confirms.
    await app.tap(`确认(${kept.length})`)
    expect(await chosen).toEqual(kept)
  })
})

it('waits for drinks still loading when the user confirms, and keeps a selected one that fails to load', async () => {
  const { app, late, chosen } = await ask([1402])
  await app.tap('Lemon tea')
  await app.tap('确认(2)')
  // The tap on confirm has no effect yet, because the drinks are still on their way.
  await app.at(page)
  late.lose()
  expect(await chosen).toEqual(['1402', '2'])
})

it('offers a retry if drinks fail to load', async () => {
  const { app, late } = await ask([], { ids: [140] })
  late.lose()
  // Set up before the tap on retry, so that it catches the second request.
  app.hold(drinks).reply(candy(1401))
  await app.tap('own.list.retry')
  await app.see('Cloud 1401')
  // A drink has no cost price of its own, so `money` (9) appears as both cost and retail price.
  // The machine's title stands before the prices.
  await app.see('Cinema 成本价 9.00 零售价 9.00 折扣价 8.00 会员价 7.00')
  // Nothing is selected, so the page asks for goods instead of closing.
  await app.tap('common.confirm')
  await app.see('pages.goods.goodsTip')
  await app.at(page)
})
