// A successful reply can lack the record, its id or a valid price. Nothing may be saved then.
import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'

const drink = 'machine_code=860921118&machine_id=118&machine_type=5&machine_dev=475&collocate_id=118000'
const editors: [page: PagePath, path: string][] = [
  ['/managementItem_11/productPush/productPushDetail?picture_id=5', '/nomall/source/advert_picture_select'],
  ['/managementItem_11/adDetail/adDetail?advert_id=5', '/nomall/source/advert_select'],
  ['/managementItem_12/salesPromotionAdd/salesPromotionAdd?active_id=6', '/nomall/Active/index'],
  ['/managementItem_2/setMachineMessage/setMachineMessage?machine_id=43', '/nomall/machine/machine_select'],
  ['/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1', '/nomall/goods/goodsInfo'],
  [`/managementItem_5/channelDetail/mikeTeaDetail?${drink}`, '/dev'],
  ['/managementItem_21/roleDetail/roleDetail?role={"id":11}', '/new_admin/role/info'],
  ['profile/license/changeLicense', '/nomall/agent/gen_agent'],
]

it('offers no actions for a row without an id', async () => {
  const list = [{ cate_title: 'Drinks' }, { cate_title: 'Snacks', cate_id: 7 }]
  const app = await openApp('managementItem_3/goodsCategory/goodsCategory', {
    replies: { '/nomall/goods/cate_index': () => ({ state: 1, msg: '', data: { list } }) },
  })
  await app.see('Drinks')
  expect([app.canTap('Drinks'), app.canTap('Snacks')]).toEqual([false, true])
})

it("shows an invalid price as received, and doesn't save until the user has corrected it", async () => {
  const goods = { master_title: 'Tea set', master_price: '1,234', master_cate: 1, master_cover: '/1.png', label: [] }
  const save = '/nomall/goods/goods_update'
  const app = await openApp('/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1', {
    replies: { '/nomall/goods/goodsInfo': () => ({ state: 1, msg: '', data: goods }) },
  })
  await app.see('不是数字')
  expect(app.value('pages.goods.retailPrice')).toBe('1,234')
  await app.tap('common.confirm')
  expect(app.requests(save)).toEqual([])
  await app.fill('pages.goods.retailPrice', '1234.5')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  expect(app.sent(save)).toMatchObject({ goods_price: '1234.5' })
})

it("doesn't save an invalid price that arrives while the page is open", async () => {
  let master_price = '900.00'
  const goods = { master_title: 'Tea set', master_cate: 1, master_cover: '/1.png', label: [] }
  const app = await openApp('/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1', {
    replies: { '/nomall/goods/goodsInfo': () => ({ state: 1, msg: '', data: { ...goods, master_price } }) },
  })
  await expect.poll(() => app.canTap('common.confirm')).toBe(true)
  master_price = '1,200'
  await app.tap('common.confirm')
  await app.see('不是数字')
  expect([app.canTap('common.cancel'), app.requests('/nomall/goods/goods_update')]).toEqual([false, []])
})

describe.each([{ list: [] }, { list: {} }, { list: null }, null])('after a successful reply with the data %j', data => {
  it.each(editors)('offers to reload %s', async (page, path) => {
    const app = await openApp(page, { replies: { [path]: () => ({ state: 1, msg: '', data }) } })
    await app.see('own.list.retry')
    expect([app.canTap('common.confirm'), app.canTap('common.save')]).toEqual([false, false])
  })
})
