// Types valid and invalid amounts into editors, and checks what they send.
import { expect, it } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'

const typed = ['7..20', '1,000', '', '1.000', '2,5', '0'] as const
type Sent = Record<(typeof typed)[number], number | 'nothing'>
/** Every editor sends the same for these texts. */
const numbers = { '7..20': 'nothing', '1,000': 'nothing', '1.000': 1, '2,5': 2.5 } as const

interface Kind {
  what: string
  page: PagePath
  /** Taps that lead from the page to the field. */
  taps?: string[]
  field: string
  save?: string
  path: string
  sends: string
  /** Sent for an emptied field: nothing, 0 or the old value. */
  empty: number | 'nothing'
  zero: number | 'nothing'
}
const lanes = 'managementItem_5/machineChannel/machineChannel'
const drinks = 'managementItem_5/channelDetail'
const kinds: Kind[] = [
  {
    what: 'the member price of goods',
    page: '/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1',
    field: 'pages.goods.membershipPrice',
    path: '/nomall/goods/goods_update',
    sends: 'goods_member_price',
    empty: 2.98,
    zero: 0,
  },
  {
    what: 'the price of a lane',
    page: `/${lanes}?machine_id=43&machine_type=1&machine_dev=1`,
    taps: ['货道号：01'],
    field: 'pages.goods.retailPrice',
    path: '/new_admin/channel/update',
    sends: 'price',
    empty: 9.9,
    zero: 'nothing',
  },
  {
    what: 'the price of a cold pizza',
    page: `/${lanes}?machine_id=392&machine_type=10&machine_dev=0`,
    taps: ['货道号：01'],
    field: 'pages.goods.refrigeratePrice',
    path: '/new_admin/channel/update',
    sends: 'cold_price',
    empty: 0,
    zero: 0,
  },
  {
    what: 'the cost price of a milk tea',
    page: `/${drinks}/mikeTeaDetail?machine_code=860921118&machine_id=118&machine_type=5&machine_dev=475&collocate_id=118000`,
    field: 'pages.goods.costPrice',
    path: '/nomall/goods/collocation_update',
    sends: 'cost_price',
    empty: 3.6,
    zero: 0,
  },
  {
    what: 'the discount price of a coffee',
    page: `/${drinks}/coffeeDetail?machine_code=860921364&machine_id=364&machine_type=8&machine_dev=2194&collocate_id=364000`,
    field: 'pages.goods.discountPrice',
    path: '/nomall/goods/collocation_update',
    sends: 'discount_price',
    empty: 0,
    zero: 0,
  },
  {
    what: 'the price of latte art',
    page: '/managementItem_5/machineChannel/coffeeChannel?machine_code=860921364&machine_id=364&machine_type=8&machine_dev=2194',
    taps: ['pages.machine.latteArt'],
    field: 'pages.machine.latteArtPrice',
    save: 'common.save',
    path: '/new_admin/machine/stamp_price_save',
    sends: 'stamp_price',
    empty: 'nothing',
    zero: 0,
  },
  {
    what: 'the limit of automatic refunds',
    page: '/managementItem_15/refundSetting/refundSetting',
    field: 'pages.refund.maxRefundMoney',
    path: '/nomall/refund/get_refund_set',
    sends: 'refund_set',
    empty: 'nothing',
    zero: 'nothing',
  },
  {
    what: "a promotion's discount",
    page: '/managementItem_12/salesPromotionAdd/salesPromotionAdd?active_id=1',
    field: 'pages.market.discountWay',
    path: '/nomall/Active/index',
    sends: 'active_discount',
    empty: 'nothing',
    zero: 0,
  },
]

it.each(kinds)(
  'sends $what only if it is valid',
  async ({ page, taps = [], field, save = 'common.confirm', path, sends, empty, zero }) => {
    const app = await openApp(page, { refundLimit: 50 })
    for (const text of taps) await app.tap(text)
    const sentValues = () => app.requests(path).flatMap(({ fields }) => fields[sends] ?? [])
    const sent: Partial<Sent> = {}
    for (const text of typed) {
      const before = sentValues().length
      app.hold(path, { [sends]: /^/ }).reply({ state: 0 }) // a refusal keeps the editor open
      await app.fill(field, text)
      await app.tap(save)
      if (app.shows('是否要修改')) await app.tap('common.confirm')
      sent[text] = sentValues().length > before ? Number(sentValues().at(-1)) : 'nothing'
    }
    expect(sent).toEqual({ ...numbers, '': empty, '0': zero })
  },
)
