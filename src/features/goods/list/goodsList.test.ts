/*
 * Drives the goods list through the whole app against a simulated server, whose records
 * `app.world` holds. Changing `app.world` during a test plays a colleague's edit, which the app
 * learns of only by its next request. Most cases are about the selection, which has to outlast
 * searches, reloads and moved pages, but must drop goods that no longer exist.
 */
import { expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { aCategory, aGoods } from '../../../../stand-in/records/goods'
import type { World } from '../../../../stand-in/world'

const list = '/new_admin/good/cloud_agent_list'
const remove = '/nomall/goods/goods_delete'
const prices = { master_cost_price: 1.1, master_price: 3.5, master_promotion_price: 3.2, master_member_price: 2.9 }
/**
 * The setup is spread last, so a test that passes `goods` replaces all three default ones.
 */
const open = (setup: Setup & Partial<World> = {}) =>
  openApp('managementItem_3/goodsList/goodsList', {
    categories: [aCategory({ cate_id: 3, cate_title: 'Drinks' })],
    goods: [
      aGoods({ master_id: 1, master_title: 'Cola', master_cate: 3, ...prices }),
      aGoods({ master_id: 2, master_title: 'Bread' }),
      aGoods({ master_id: 3, master_title: 'Butter' }),
    ],
    ...setup,
  })

it('finds goods by category and name', async () => {
  const app = await open()
  await app.see('成本价 1.10 零售价 3.50 折扣价 3.20 会员价 2.90')
  await app.tap('common.all')
  await app.tap('Drinks')
  await app.tap('common.confirm')
  await app.miss('Bread')
  await app.see('Cola')
  expect(app.sent(list)).toMatchObject({ page: '1', cate_id: '3', keyword: '', is_phone: '0' })
  await app.fill('pages.goods.goodsNameTip', 'Tea')
  // Typing alone doesn't search yet: Cola stays until Enter is pressed.
  expect(app.shows('Cola')).toBe(true)
  await app.press('Enter')
  await app.see('own.list.noMatch')
  await app.tap('own.list.clear')
  await app.see('Bread')
})

it('lists a goods only once if a new one has moved it to the next page', async () => {
  // The dot ends each number, so that "Tea 1." doesn't also match "Tea 19.".
  const goods = Array.from({ length: 21 }, (_, n) => aGoods({ master_id: n + 10, master_title: `Tea ${n}.` }))
  const app = await open({ goods })
  // Moves "Tea 19." from the 20th place to the 21st after the first page has loaded, so the second
  // page brings it again.
  app.world.goods.unshift(aGoods({ master_id: 1, master_title: 'New' }))
  await app.scrollTo('Tea 20.')
  expect(app.rows(/Tea 19\./)).toHaveLength(1)
})

it('deletes a goods after a confirmation', async () => {
  const app = await open()
  await app.tap('Bread')
  await app.tap('common.delete')
  await app.see('pages.goods.deleteGoodsTip')
  await app.tap('common.confirm')
  await app.miss('Bread')
  expect(app.sent(remove)).toMatchObject({ goods_id: '2' })
})

it('can add a goods even if the list fails to load', async () => {
  // Only the list request fails; adding must not depend on it.
  const app = await open({ replies: { [list]: () => ({ state: 2 }) } })
  await app.see('tips.loadFail')
  await app.tap('pages.goods.addNewProduct')
  await app.at('managementItem_3/goodsAddNew/goodsAddNew')
})

it('deletes selected goods together, even those that a search has hidden', async () => {
  const goods = ['Cola', 'Bread', 'Butter', 'Milk'].map((master_title, n) => aGoods({ master_id: n + 1, master_title }))
  const app = await open({ goods })
  // With nothing selected, the button only asks the user to select goods.
  await app.tap('common.delete')
  await app.see('pages.goods.goodsTip')
  for (const goods of ['Cola', 'Bread', 'Butter']) await app.tap(`选择：${goods}`)
  await app.fill('pages.goods.goodsNameTip', 'B')
  await app.press('Enter')
  await app.miss('Cola')
  await app.tap('删除(3)')
  await app.see('是否删除选中的3件商品？')
  // The search has hidden Cola's row, so this finds its name in the question.
  await app.see('Cola')
  // The confirming button has the same label as the one that opened the question.
  await app.tap('删除(3)')
  await app.miss('Bread')
  // A single request deletes all three. The goods in view come first (2, 3), then the hidden one
  // (1).
  expect(app.requests(remove).map(({ fields }) => fields.goods_id)).toEqual(['2,3,1'])
  expect(app.shows('删除(3)')).toBe(false)
})

it('deselects goods that a colleague has deleted, even if a search has hidden them', async () => {
  const app = await open()
  for (const goods of ['Cola', 'Bread', 'Butter']) await app.tap(`选择：${goods}`)
  // Removes Bread; the drag then reloads the list.
  app.world.goods.splice(1, 1)
  await app.drag()
  await app.see('删除(2)')
  await app.fill('pages.goods.goodsNameTip', 'B')
  await app.press('Enter')
  await app.miss('Cola')
  await app.see('删除(2)')
  // Removes Cola while the search for "B" hides it, so only Butter stays selected.
  app.world.goods.shift()
  await app.fill('pages.goods.goodsNameTip', '')
  await app.press('Enter')
  await app.see('删除(1)')
})

it('keeps goods selected that have moved to an unloaded page, until they are deleted', async () => {
  const goods = Array.from({ length: 50 }, (_, n) => aGoods({ master_id: n + 10, master_title: `Tea ${n}.` }))
  const app = await open({ goods })
  for (const title of ['Tea 18.', 'Tea 0.']) await app.tap(`选择：${title}`)
  // Moves "Tea 19." to "Tea 43." to the front. "Tea 0." is then at index 25 and "Tea 18." at 43,
  // both beyond the first page.
  app.world.goods.unshift(...app.world.goods.splice(19, 25)) // the server lists the last edited goods first
  await app.tap('pages.goods.addNewProduct')
  await app.at('managementItem_3/goodsAddNew/goodsAddNew')
  await app.back()
  await app.miss('Tea 18.')
  // Missing from the loaded rows is not the same as deleted: both still count.
  await app.see('删除(2)')
  const search = async (text: string) => {
    await app.fill('pages.goods.goodsNameTip', text)
    await app.press('Enter')
  }
  await search('Tea 0.')
  await app.miss('Tea 1.')
  await app.tap('删除(2)')
  // The server deletes the goods, but the app never hears of it. It has to find out by itself that
  // both are gone, also "Tea 18.", which the search doesn't cover.
  app.loseNextReply()
  await app.tap('删除(2)')
  await app.see('own.list.noMatch')
  await app.miss('删除(2)')
})

it('deselects the only result of a search once it is deleted', async () => {
  const goods = Array.from({ length: 50 }, (_, n) => aGoods({ master_id: n + 10, master_title: `Tea ${n}.` }))
  const app = await open({ goods })
  await app.fill('pages.goods.goodsNameTip', 'Tea 39.')
  await app.press('Enter')
  await app.miss('Tea 0.')
  await app.tap('选择：Tea 39.')
  // Ids start at 10, so 49 is "Tea 39.".
  app.world.goods = app.world.goods.filter(({ master_id }) => master_id !== 49)
  await app.drag()
  await app.see('own.list.noMatch')
  await app.miss('删除(1)')
})

it('deselects a deleted goods that only a search has shown, even after a lost reply', async () => {
  const goods = Array.from({ length: 110 }, (_, n) => aGoods({ master_id: n + 10, master_title: `Tea ${n}.` }))
  const app = await open({ goods })
  // "Tea 99." is far beyond the pages loaded at first, so only the search brings it into view.
  await app.fill('pages.goods.goodsNameTip', 'Tea 99.')
  await app.press('Enter')
  await app.miss('Tea 0.')
  await app.tap('选择：Tea 99.')
  await app.fill('pages.goods.goodsNameTip', '')
  await app.see('Tea 0.')
  // Scrolls far enough to load the second page, which still lacks "Tea 99.".
  app.list().scrollTo(0, 1500)
  await expect.poll(() => app.sent(list)?.page).toBe('2')
  await app.settled()
  // One request has confirmed that the selected goods exists, though no loaded page has it.
  expect(app.requests('/nomall/goods/goodsInfo')).toHaveLength(1) // loading page 2 doesn't request "Tea 99." again
  await app.tap('删除(1)')
  app.loseNextReply()
  await app.tap('删除(1)')
  await app.miss('删除(1)')
})

it('deselects a goods that a colleague deletes during a search in a long list', async () => {
  const goods = Array.from({ length: 50 }, (_, n) => aGoods({ master_id: n + 10, master_title: `Tea ${n}.` }))
  const app = await open({ goods })
  for (const title of ['Tea 3.', 'Tea 5.']) await app.tap(`选择：${title}`)
  const search = async (text: string) => {
    await app.fill('pages.goods.goodsNameTip', text)
    await app.press('Enter')
  }
  await search('Tea 39.')
  await app.miss('Tea 0.')
  // Deleted while the list shows only "Tea 39.", so the search result itself says nothing about
  // "Tea 3.".
  app.world.goods = app.world.goods.filter(({ master_title }) => master_title !== 'Tea 3.')
  await search('')
  await app.see('Tea 0.')
  await app.see('删除(1)')
})

it('keeps a goods selected that moves to the next page during a reload', async () => {
  const goods = Array.from({ length: 110 }, (_, n) => aGoods({ master_id: n + 10, master_title: `Tea ${n}.` }))
  const app = await open({ goods })
  await app.fill('pages.goods.goodsNameTip', 'Tea 39.')
  await app.press('Enter')
  await app.miss('Tea 0.')
  await app.tap('选择：Tea 39.')
  await app.fill('pages.goods.goodsNameTip', '')
  // Loads every page, so that the reload on return has several pages to go through.
  await app.scrollTo('Tea 109.')
  await app.tap('pages.goods.addNewProduct')
  await app.at('managementItem_3/goodsAddNew/goodsAddNew')
  // Moves "Tea 39." from the 40th place to the 41st, across the border of two pages.
  app.world.goods.unshift(aGoods({ master_id: 1, master_title: 'New' }))
  await app.back()
  await app.settled()
  await app.see('删除(1)')
})

it('opens the page that selects the machines in which to update a goods', async () => {
  const app = await open()
  await app.tap('Cola')
  await app.tap('operate.updateToDeviceEnd')
  await app.at('managementItem_12/salesPromotionAdd/salesSelectEquip')
  expect(app.query()).toEqual({ disabled: '0', update_goods: '1', goods_id: '1' })
})

it.each([
  [35, 'operate.productEdit'],
  [36, 'common.delete'],
  [37, 'operate.updateToDeviceEnd'],
])('offers only the action that the user may take: right %i, %s', async (right, action) => {
  const app = await open(withRights(33, right)) // 33: seeing goods
  await app.tap('Cola')
  // Adding is among the actions looked for, so each case also shows that its right doesn't include
  // adding.
  const all = ['operate.productEdit', 'operate.updateToDeviceEnd', 'common.delete', 'pages.goods.addNewProduct']
  expect(all.filter(app.shows)).toEqual([action])
})

it('lets a user who may not change goods select them, but offers him no actions', async () => {
  const app = await open(withRights(33))
  await app.see('Cola')
  // Without any action the row itself can't be tapped, while its selection box still can.
  expect(app.canTap('Cola')).toBe(false)
  await app.tap('选择：Cola')
  expect(app.isMarked('选择：Cola')).toBe(true)
})
