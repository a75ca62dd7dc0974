import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { notice } from '@/ui/notice'
import { aCategory, aGoods } from '../../../../stand-in/records/goods'
import type { World } from '../../../../stand-in/world'

const address = 'managementItem_3/setCategoryGoods/setCategoryGoods'
const goods = '/nomall/goods/index'
const categories = '/nomall/goods/cate_index'
const toCategory = '/nomall/goods/cate_set'
const toTag = '/nomall/goods/goodsLable'

/** 45 goods on three pages; every tenth is in category 3. */
const library = Array.from({ length: 45 }, (_, i) =>
  aGoods({ master_id: i + 1, master_title: `Goods ${i + 1}.`, master_cate: (i + 1) % 10 ? 0 : 3 }),
)
const open = (query: string, setup: Setup & Partial<World> = {}) =>
  openApp(`/${address}?${query}`, {
    categories: [aCategory({ cate_id: 3, cate_title: 'Drinks' }), aCategory({ cate_id: 4, cate_title: 'Toys' })],
    goods: library,
    ...setup,
  })
/** Only a category replaces the goods' former one. */
const confirm = async (app: Awaited<ReturnType<typeof open>>) => {
  await app.tap('common.confirm')
  await app.see(app.query().cate_id ? 'pages.goods.categorySetGoodsTip' : '是否要修改')
  await app.tap('common.confirm')
}

it('adds goods to a category without removing those that have not loaded', async () => {
  const app = await open('cate_id=3')
  await app.see('Goods 10. 分类：Drinks')
  await app.tap('Goods 2.')
  await confirm(app)
  await app.see('tips.setSuccess')
  expect(app.sent(toCategory)).toMatchObject({ cate_id: '3', goods_id: '2,10,20,30,40' })
})

it('keeps the selection during searches', async () => {
  const app = await open('cate_id=3')
  for (const n of [10, 45]) {
    await app.fill('pages.goods.goodsNameTip', `Goods ${n}`)
    await app.press('Enter')
    await app.tap(`Goods ${n}.`)
  }
  await confirm(app)
  expect(app.sent(toCategory)!.goods_id!.split(',').sort()).toEqual(['20', '30', '40', '45'])
})

it.each([0, null, undefined])('sends an empty category as -1 (its `count`: %s)', async count => {
  const app = await open('cate_id=4', {
    replies: {
      [goods]: ({ fields }) => pageOf(fields),
      [categories]: () => ({ state: 1, data: { list: [{ cate_id: 4, count }] } }),
    },
  })
  await app.see('Only one')
  await confirm(app)
  expect(app.sent(toCategory)).toMatchObject({ cate_id: '4', goods_id: '-1' })
})
/** The server returns nothing for an empty category. */
const pageOf = ({ cate_id }: Record<string, string>) =>
  cate_id ? { state: 0 } : { state: 1, data: { list: [aGoods({ master_title: 'Only one' })] } }

describe('a sub-account', () => {
  const mayAssign = withRights(43)
  it.each([
    ['an empty list', { state: 1, data: { list: [] } }],
    ['state 0', { state: 0 }],
  ])('that sees none of the goods in a category (%s) can add others, after a warning', async (_, none) => {
    const visible = { state: 1, data: { list: library.slice(0, 5) } }
    const replies: Setup['replies'] = { [goods]: ({ fields }) => (fields.cate_id ? none : visible) }
    const app = await open('cate_id=3', { ...mayAssign, replies })
    await app.tap('Goods 2.')
    await app.tap('common.confirm')
    await app.see('您看不到的4件商品也会从这里移除')
    expect(app.requests(toCategory)).toEqual([])
    await app.tap('common.confirm')
    await app.see('tips.setSuccess')
    expect(app.sent(toCategory)).toMatchObject({ goods_id: '2' })
  })
  it('can remove the tag from all goods that he sees, even if their last page is full', async () => {
    const visible = library.slice(0, 20).map((one, i) => ({ ...one, label: i ? '' : '7' }))
    const app = await open('tag_id=7', {
      ...withRights(35),
      replies: {
        [goods]: ({ fields }) => (fields.page === '1' ? { state: 1, data: { list: visible } } : { state: 0 }),
        '/nomall/goods/getLabel': () => ({ state: 1, data: { list: [{ label_id: 7, count: 3 }] } }),
      },
    })
    await app.tap('Goods 1.')
    await app.tap('common.confirm')
    await app.see('您看不到的2件商品也会从这里移除')
  })
  it("doesn't empty a category if the server returns no goods at all", async () => {
    const app = await open('cate_id=3', { ...mayAssign, replies: { [goods]: () => ({ state: 0 }) } })
    await app.tap('common.confirm')
    await app.see('own.request.notSaved')
    expect(app.requests(toCategory)).toEqual([])
  })
  it.each<[string, string, object?]>([
    ["the number of the category's goods fails to load", categories],
    ['that number is missing', categories, { state: 1, data: { list: [{ cate_id: 3 }] } }],
    ['the server suddenly refuses to list the goods', goods, { state: 0 }],
  ])('saves nothing if %s', async (_, path, reply) => {
    const app = await open('cate_id=3', mayAssign)
    await app.tap('Goods 2.')
    const late = app.hold(path)
    if (reply) late.reply(reply)
    else late.lose()
    await app.tap('common.confirm')
    await app.see('own.request.notSaved')
    expect(app.requests(toCategory)).toEqual([])
  })
})

it('gives goods a tag even if there are no categories', async () => {
  const app = await open('tag_id=7', { replies: { [categories]: () => ({ state: 0 }) } })
  await app.tap('Goods 2.')
  await confirm(app)
  await app.see('tips.setSuccess')
  expect(app.sent(toTag)).toMatchObject({ master_id: '2' })
})

it('names the tag to a user who has left the page while it saved', async () => {
  const app = await open('tag_id=7&tag_title=Hot')
  await app.tap('Goods 2.')
  const late = app.hold(toTag)
  await confirm(app)
  await expect.poll(() => app.requests(toTag)).toHaveLength(1)
  await app.back()
  late.reply()
  await expect.poll(() => notice.value?.text).toContain('Hot：')
})

it('sends nothing if the rest of the category fails to load', async () => {
  const app = await open('cate_id=3')
  await app.tap('Goods 2.')
  await app.tap('common.confirm')
  const rest = app.hold(goods)
  await app.tap('common.confirm')
  rest.lose()
  await app.see('tips.setFail')
  expect(app.requests(toCategory)).toEqual([])
})

it("doesn't empty a category if the server suddenly returns nothing", async () => {
  const app = await open('cate_id=3')
  await app.tap('Goods 2.')
  await app.tap('common.confirm')
  for (const path of [goods, categories]) app.hold(path).reply({ state: 1, data: null })
  await app.tap('common.confirm')
  await app.see('tips.setFail')
  expect(app.requests(toCategory)).toEqual([])
})

describe('state 0 for the third page', () => {
  const third = ({ fields }: { fields: Record<string, string> }) =>
    fields.page === '3'
      ? { state: 0 }
      : { state: 1, data: { list: library.slice(+fields.page! * 20 - 20).slice(0, 20) } }
  const tagged = (count: number) => ({
    replies: {
      [goods]: third,
      '/nomall/goods/getLabel': () => ({ state: 1, data: { list: [{ label_id: 7, count }] } }),
    },
  })
  it.each([
    ['is a refusal if the tag has goods that have not loaded', 1, 'tips.setFail', undefined],
    ['is the end of the list if the tag has no goods', 0, 'tips.setSuccess', '2'],
  ])('%s', async (_, count, says, sent) => {
    const app = await open('tag_id=7', tagged(count))
    await app.tap('Goods 2.')
    await confirm(app)
    await app.see(says)
    expect(app.sent(toTag)?.master_id).toBe(sent)
  })
})

it('leaves the tag on all its goods, even if the server counts too few', async () => {
  const many = library.map(one => ({ ...one, label: [1, 22, 45].includes(one.master_id) ? '7' : '' }))
  const counts = () => ({ state: 1, data: { list: [{ label_id: 7, count: 1 }] } })
  const app = await open('tag_id=7', { goods: many, replies: { '/nomall/goods/getLabel': counts } })
  await app.tap('Goods 2.')
  await confirm(app)
  await app.see('tips.setSuccess')
  expect(app.sent(toTag)!.master_id!.split(',').sort()).toEqual(['1', '2', '22', '45'])
})

it('allows no sixth tag for a goods', async () => {
  const labels = ['7', '1,2,3,4,5', '1,2,3,4', '1,2,3,4,7', '']
  const app = await open('tag_id=7', {
    goods: labels.map((label, i) => aGoods({ master_id: i + 1, master_title: `Goods ${i + 1}.`, label })),
  } as Setup)
  await app.see('Goods 5.')
  expect([1, 2, 3, 4, 5].filter(n => !app.canTap(`Goods ${n}.`))).toEqual([2])
  for (const n of [1, 3]) await app.tap(`Goods ${n}.`)
  await confirm(app)
  expect(app.sent(toTag)).toMatchObject({ label_id: '7', master_id: '3,4' })
})
