import { expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { aCategory, aGoods } from '../../../../stand-in/records/goods'
import type { World } from '../../../../stand-in/world'

const take = '/new_admin/good/add_cloud_agent'
const open = (setup: Setup & Partial<World> = {}) =>
  openApp('/managementItem_3/cloudGoods/cloudGoods?phone=1', {
    cloudGoods: ['Juice', 'Nuts', 'Soup'].map((master_title, i) =>
      aGoods({
        master_id: 9001 + i,
        master_title,
        master_cate: i === 1 ? 2 : 4,
        master_cost_price: 3 + i,
        master_price: 5 + i,
      }),
    ),
    ...setup,
  })

it("copies selected goods of a category to the operator's library", async () => {
  const app = await open({ categories: [aCategory({ cate_id: 4, cate_title: 'Drinks' })] })
  await app.see('Nuts')
  expect(app.sent('/nomall/goods/yun_index')).toBeDefined() // the platform's categories, not the operator's
  await app.tap('common.all')
  await app.tap('Drinks')
  await app.tap('common.confirm')
  await app.miss('Nuts')
  expect(app.sent('/new_admin/good/cloud_list')).toMatchObject({ cate_id: '4', is_phone: '1' })
  await app.see('Juice 分类：Drinks 成本价 3.00 零售价 5.00')
  await app.tap('Drinks')
  await app.tap('common.all')
  await app.tap('common.confirm')
  await app.see('Nuts')
  await app.tap('Soup')
  await app.tap('Juice')
  await app.tap('添加至我的商品库(2)')
  await app.see('tips.addSuccess')
  expect(app.sent(take)).toMatchObject({ goods_id: '9001,9003' })
  expect(app.world.goods.map(goods => goods.master_title)).toEqual(expect.arrayContaining(['Juice', 'Soup']))
})

it('asks before it copies goods again after a lost reply', async () => {
  const app = await open({ replies: { [take]: () => Promise.reject(new TypeError('lost')) } })
  await app.tap('Soup')
  await app.tap('添加至我的商品库(1)')
  await app.see('请在“我的商品库”中确认')
  await app.tap('添加至我的商品库(1)')
  await app.see('own.request.makeAgain')
  expect(app.requests(take)).toHaveLength(1)
})

it('copies selected goods that a search has hidden, and then deselects them', async () => {
  const app = await open()
  await app.tap('pages.goods.addToMyProduct')
  await app.see('pages.goods.goodsTip')
  await app.tap('Soup')
  await app.fill('pages.goods.goodsNameTip', 'ut')
  await app.press('Enter')
  await app.miss('Soup')
  await app.tap('Nuts')
  await app.tap('添加至我的商品库(2)')
  await app.see('tips.addSuccess')
  await app.tap('Nuts')
  await app.tap('添加至我的商品库(1)')
  expect(app.requests(take).map(({ fields }) => fields.goods_id)).toEqual(['9002,9003', '9002'])
})

it('allows no selection without the right to copy goods', async () => {
  const app = await open(withRights(30))
  await app.see('Juice')
  expect(app.canTap('Juice') || app.shows('pages.goods.addToMyProduct')).toBe(false)
})
