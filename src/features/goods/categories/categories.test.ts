import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { aCategory, aGoods } from '../../../../stand-in/records/goods'
import type { World } from '../../../../stand-in/world'
import { loseCreation } from '../../../../tests/createAgain'

const address = 'managementItem_3/goodsCategory/goodsCategory'
const create = '/nomall/goods/cate_create'
const update = '/nomall/goods/cate_update'
const open = (setup: Setup & Partial<World> = {}) =>
  openApp(address, {
    categories: ['Milk tea', 'Tea', 'Coffee'].map((cate_title, i) =>
      aCategory({ cate_id: i + 1, cate_title, cate_alias_title: `${cate_title} 2` }),
    ),
    goods: [aGoods({ master_cate: 2 })],
    ...setup,
  })

it('finds names regardless of case', async () => {
  const app = await open()
  await app.see('1件商品')
  await app.fill('pages.goods.categoryNameTip', 'tea')
  await app.press('Enter')
  await app.miss('Coffee')
  expect([app.shows('Milk tea'), app.shows('Tea')]).toEqual([true, true])
})

it('renames a category, and lets the user select its goods', async () => {
  const app = await open()
  await app.tap('Coffee')
  await app.tap('common.edit')
  await app.fill('分类名称1', 'Cold coffee')
  await app.tap('common.confirm')
  await app.at(address)
  await app.see('Cold coffee')
  expect(app.sent(update)).toMatchObject({ cate_id: '3', cate_title: 'Cold coffee', cate_alias_title: 'Coffee 2' })
  expect(app.sent(update)).not.toHaveProperty('cate_img')
  await app.tap('Cold coffee')
  await app.tap('pages.goods.setGoods')
  await app.at('managementItem_3/setCategoryGoods/setCategoryGoods')
  expect(app.query()).toEqual({ cate_id: '3' })
})

it("keeps the user's and a colleague's changes if the category is opened again before the list has reloaded", async () => {
  const app = await open()
  await app.tap('Coffee')
  await app.tap('common.edit')
  await app.fill('分类名称1', 'Cold coffee')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  app.hold('/nomall/goods/cate_index')
  await app.at(address)
  app.world.categories[2]!.cate_img = '/cup.png'
  await app.tap('Coffee')
  await app.tap('common.edit')
  await app.fill('分类名称2', 'Кофе')
  await app.tap('common.confirm')
  await app.see('Cold coffee')
  expect(app.world.categories[2]).toMatchObject({
    cate_title: 'Cold coffee',
    cate_alias_title: 'Кофе',
    cate_img: '/cup.png',
  })
})

describe('a new category', () => {
  it('needs a name', async () => {
    const app = await open()
    await app.tap('operate.categoryAdd')
    await app.tap('common.confirm')
    await app.see('pages.goods.categoryNameTip')
    expect(app.requests(create)).toEqual([])
  })
  it('has a name in two languages and a picture, and is created again after a lost reply only if the user confirms', async () => {
    const app = await open({ phone: { pickPicture: async () => new File(['x'], 'a.png') } })
    await app.tap('operate.categoryAdd')
    await app.fill('分类名称1', 'Snacks')
    await app.fill('分类名称2', 'Закуски')
    await app.tap('pages.goods.categoryImg')
    await app.tap('pages.advertisement.selectFromAlbum')
    await loseCreation(create)
    expect(app.sent(create)).toMatchObject({ cate_title: 'Snacks', cate_alias_title: 'Закуски' })
    expect(app.sent(create)!.cate_img).toMatch(/\.png$/)
  })
})

it('deletes a category after a confirmation', async () => {
  const app = await open()
  await app.tap('Coffee')
  await app.tap('common.delete')
  await app.see('pages.goods.deleteCategoryTip1')
  await app.tap('common.confirm')
  await app.miss('Coffee')
})

it('offers only permitted actions', async () => {
  const app = await open(withRights(38, 42)) // the page, and deleting categories
  await app.tap('Coffee')
  await app.see('common.delete')
  expect(['common.edit', 'pages.goods.setGoods', 'operate.categoryAdd'].some(app.shows)).toBe(false)
  const guest = await open(withRights(38))
  await guest.see('Coffee')
  expect(guest.canTap('Coffee')).toBe(false)
})
