import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { asIs, labelled, t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { tapLimits } from '@/ui/overlay/lastTap'
import '@/ui/form/typing' // the app loads it a moment after its first page
import { aCategory, aGoods } from '../../../../stand-in/records/goods'
import { loseCreation } from '../../../../tests/createAgain'

const address = 'managementItem_3/goodsAddNew/goodsAddNew'
const detail = '/nomall/goods/goodsInfo'
const update = '/nomall/goods/goods_update'
const create = '/nomall/goods/goods_create'

const cola = aGoods({
  master_id: 5,
  master_title: 'Cola',
  master_cost_price: 1.5,
  master_price: 12.5,
  master_discount_rate: 100,
  master_cate: 3,
  master_cover: '/cola.svg',
  master_show: '["/cola.svg","/cola-2.svg"]',
  master_distribution: 2,
  master_code: '690',
  master_desc: '<p>50% off</p>',
  master_alias_desc: '%3Cp%3E50%25%20off%3C%2Fp%3E',
  label: '1,2',
})
const open = (setup: Setup = {}) =>
  openApp(`/${address}?state=1&goods_id=5`, {
    goods: [cola],
    categories: [aCategory({ cate_id: 3, cate_title: 'Drinks' }), aCategory({ cate_id: 4, cate_title: 'Snacks' })],
    ...setup,
  })
/** Here "Drinks", the category of the goods, has no id. */
const odd = {
  '/nomall/goods/cate_index': () => ({
    state: 1,
    data: { list: [{ cate_title: 'Drinks' }, { cate_id: 4, cate_title: 'Snacks' }] },
  }),
}
const picture = (size: number) => ({ pickPicture: async () => new File([new Uint8Array(size)], 'new.png') })

it('saves despite a failed upload if "Confirm" is tapped again, but not on a double tap', async () => {
  const app = await open({ phone: picture(10) })
  app.hold('/nomall/wx/uploads').lose()
  await app.tap('更换商品图片')
  await app.tap('pages.advertisement.selectFromAlbum')
  await app.see('商品图片：上传失败')
  await app.tap('common.confirm')
  tapLimits.within = Infinity
  await app.tap('common.confirm')
  expect(app.shows('是否要修改')).toBe(false)
  tapLimits.within = -Infinity
  await app.tap('common.confirm')
  await app.see('是否要修改')
})

describe('a goods that is saved unchanged stays the same', () => {
  it.each([
    ['if the categories have loaded', {}],
    ['even if the categories fail to load', { '/nomall/goods/cate_index': () => ({ state: 0 }) }],
    ['even if its category has no id', odd],
  ])('%s', async (_, replies) => {
    const app = await open({ replies: { '/nomall/goods/getLabel': () => ({ state: 0 }), ...replies } })
    await app.tap('common.confirm')
    await app.see('是否要修改')
    await app.tap('common.confirm')
    await app.see('tips.changeSuccess')
    expect(app.world.goods).toEqual([cola])
  })
  it('even if the user confirms its rounded discount rate', async () => {
    const third = { ...cola, master_price: 300, master_promotion_price: 100, master_discount_rate: 33 }
    const app = await open({ goods: [third] } as Setup)
    await app.tap('33.33%')
    await app.press('Enter')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    await app.see('tips.changeSuccess')
    expect(app.world.goods).toEqual([third])
  })
})

it('saves changes, and returns to the previous page', async () => {
  const app = await openApp('managementItem_3/goodsList/goodsList', { goods: [cola] })
  await app.tap('Cola')
  await app.tap('operate.productEdit')
  await app.fill('商品名称 1', 'Cherry cola')
  await app.fill('pages.goods.costPrice', '2')
  await app.fill('pages.goods.discountPrice', '10')
  await app.fill('pages.goods.membershipPrice', '9,5')
  await app.see('80.00%')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.at('managementItem_3/goodsList/goodsList')
  await app.see('Cherry cola')
  expect(app.sent(update)).toMatchObject({
    goods_id: '5',
    goods_cost_price: '2',
    goods_promotion_price: '10',
    goods_discount_rate: '80',
    goods_member_price: '9.5',
  })
})

it('sets the discount price by a typed rate', async () => {
  const app = await open()
  await app.tap('100%')
  await app.fill('100.00', '75')
  await app.press('Enter')
  await app.see('75.04%')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  expect(app.sent(update)).toMatchObject({ goods_promotion_price: '9.38', goods_discount_rate: '75.04' })
})

it.each(['100', ''])('removes the discount price if the rate is typed as "%s"', async rate => {
  const app = await open({ goods: [{ ...cola, master_promotion_price: 10 }] } as Setup)
  await app.tap('80.00%')
  await app.fill('80.00', rate)
  await app.press('Enter')
  await app.see('100%')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  expect(app.sent(update)).toMatchObject({ goods_promotion_price: '0', goods_discount_rate: '0' })
})

it('keeps an invalid discount rate visible, and sends nothing until it is corrected', async () => {
  const app = await open()
  await app.tap('100%')
  await app.fill('100.00', '8.5.1')
  await app.tap('common.confirm')
  await app.see('折扣率不是数字')
  expect(app.requests(update)).toEqual([])
  await app.fill('8.5.1', '80')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  expect(app.sent(update)).toMatchObject({ goods_promotion_price: '10', goods_discount_rate: '80' })
})

describe('a new goods', () => {
  it('is created with its picture, and after a lost reply only if the user confirms', async () => {
    const app = await openApp(`/${address}?state=0`, { phone: picture(512_000) })
    await app.fill('请输入商品名称1', 'Tea')
    await app.fill('pages.goods.retailPrice', '4')
    await app.tap('pages.goods.goodsImg')
    await app.tap('pages.advertisement.selectFromAlbum')
    await loseCreation(create)
    await app.tap('common.confirm')
    await app.see('tips.addSuccess')
    const { goods_cover } = app.sent(create)!
    expect(app.sent(create)).toMatchObject({
      goods_title: 'Tea',
      goods_price: '4',
      goods_cate: '',
      goods_code: '',
      goods_desc: '',
      label: '',
      master_distribution: '3',
      master_show: JSON.stringify([goods_cover]),
    })
  })
  it('reports what is missing before it is sent', async () => {
    const app = await openApp(`/${address}?state=0`, { phone: picture(512_001) })
    const faultAfter = async (fault: string) => {
      await app.tap('common.confirm')
      await app.see(fault)
    }
    await faultAfter('pages.goods.goodsNameTip')
    await app.fill('请输入商品名称1', 'Tea')
    await faultAfter('pages.goods.retailPriceTip1')
    await app.fill('pages.goods.retailPrice', 'four')
    await faultAfter('零售价不是数字')
    await app.fill('pages.goods.retailPrice', '4')
    await faultAfter('pages.goods.lessChooseImgTip')
    await app.tap('pages.goods.goodsImg')
    await app.tap('pages.advertisement.selectFromAlbum')
    await app.see('tips.uploadImgTip1')
    expect(app.requests(create)).toEqual([])
  })
})

it.each([
  ['', 'Drinks', {}],
  [', even if the old category has no id', 'tips.plaeseSelect', odd],
])('chooses the category from a list%s', async (_, shown, replies) => {
  const app = await open({ replies })
  await app.tap(shown)
  await app.tap('Snacks')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.see('tips.changeSuccess')
  expect(app.sent(update)).toMatchObject({ goods_cate: '4' })
})

it("can't save a goods that failed to load", async () => {
  const app = await open({ replies: { [detail]: () => ({ state: 0 }) } })
  await app.see('tips.loadFail')
  expect(app.shows('common.confirm')).toBe(false)
})

it('reports a refused change, and keeps the form', async () => {
  const app = await open({ replies: { [update]: () => ({ state: 0, msg: '' }) } })
  await app.fill('商品名称 1', 'Tea')
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.see('tips.changeError')
  await app.at(address)
  expect(app.value('请输入商品名称1')).toBe('Tea')
})

it('names the changed goods if the page of another goods is open', async () => {
  const app = await open()
  await app.see('Drinks')
  const late = app.hold(update)
  await app.tap('common.confirm')
  await app.tap('common.confirm')
  await app.back()
  void nav.open('/managementItem_3/goodsAddNew/goodsAddNew?state=0')
  await app.at(address)
  late.reply()
  await app.see(labelled(asIs('Cola'), t('tips.changeSuccess')))
})
