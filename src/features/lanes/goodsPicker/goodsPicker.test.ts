import { expect, it } from 'vitest'
import { openApp } from '@kit'
import { pickGoods } from '@/shared/goods/pickGoods'
import { aCategory, aGoods } from '../../../../stand-in/records/goods'

const page = 'managementItem_5/changeGoods/changeGoods'
const list = '/new_admin/good/cloud_agent_list'

const world = {
  categories: [aCategory({ cate_id: 3, cate_title: 'Drinks' })],
  goods: [
    aGoods({ master_id: 1, master_title: 'Cola', master_cate: 3, master_price: 3.5 }),
    aGoods({ master_id: 2, master_title: 'Bread' }),
  ],
}
/** Opens the picker from another page. */
async function ask(given?: Parameters<typeof pickGoods>[0]) {
  const app = await openApp('/profile/bank/bank', world)
  const picked = pickGoods(given)
  await app.at(page)
  return { ...app, picked }
}

it('returns the selected goods to the page that asked', async () => {
  const app = await ask()
  await app.tap('common.confirm')
  await app.see('pages.goods.goodsTip')
  await app.tap('Bread')
  await app.tap('Cola')
  await app.tap('common.confirm')
  expect(await app.picked).toMatchObject({
    master_id: 1,
    master_title: 'Cola',
    goods_cate_name: 'Drinks',
    master_discount_rate: 0,
  })
  await app.at('profile/bank/bank')
})

it('returns nothing if the user goes back', async () => {
  const app = await ask({ phone: true })
  await app.tap('Cola')
  expect(app.requests(list)[0]!.fields).toMatchObject({ page: '1', keyword: '', cate_id: '0', is_phone: '1' })
  await app.back()
  expect(await app.picked).toBeUndefined()
})

it('filters by category and name, and drops a selection that this hides', async () => {
  const app = await ask()
  await app.tap('Bread')
  await app.tap('common.all')
  await app.tap('Drinks')
  await app.tap('common.confirm')
  await app.miss('Bread')
  expect(app.sent(list)).toMatchObject({ cate_id: '3', keyword: '' })
  await app.tap('common.confirm')
  await app.see('pages.goods.goodsTip')
  await app.fill('pages.goods.goodsNameTip', 'Col')
  await app.press('Enter')
  expect(app.sent(list)).toMatchObject({ cate_id: '3', keyword: 'Col' })
})

it('stays open on "Confirm" if a search that was just typed hides the selected goods', async () => {
  const app = await ask()
  await app.tap('Bread')
  await app.fill('pages.goods.goodsNameTip', 'Col')
  await app.tap('common.confirm')
  await app.miss('Bread')
  await app.at(page)
  await app.tap('Cola')
  await app.tap('common.confirm')
  expect(await app.picked).toMatchObject({ master_title: 'Cola' })
})

it('returns the selected goods once a search that was just typed has found them', async () => {
  const app = await ask()
  await app.tap('Cola')
  await app.fill('pages.goods.goodsNameTip', 'Col')
  await app.tap('common.confirm')
  expect(await app.picked).toMatchObject({ master_title: 'Cola' })
})
