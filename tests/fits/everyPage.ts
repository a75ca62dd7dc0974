// Every page in several languages and screen sizes: nothing may be cut off, covered or outside the screen.
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { page as screen } from 'vitest/browser'
import agreement from '@agreement'
import { openApp } from '@kit'
import { pageLoaders } from '@/app/pages'
import type { Locale } from '@/language'
import { langOptions } from '@/language/options'
import { entries } from '@/navigation/pageStack'
import type { PageAddress, PagePath } from '@/navigation/pages'
import { frame } from '../frames'

const texts = import.meta.glob('../../src/language/{packs,own}/*.json', { eager: true, import: 'default' })

/** Queries without which pages show nothing. */
export const queries: Partial<Record<PageAddress, string>> = {
  'managementItem_1/downloadReport/downloadReport': 'reportType=5&machine_code=860921043',
  'managementItem_1/rechargeStaDetail/rechargeStaDetail': 'orders_id=1',
  'managementItem_1/revenueDetail/revenueDetail':
    'orders_id=1&orders_out=DD0000000001&type=9&revenue_money=10&profit_money=4&rate=20&get=0.8',
  'managementItem_1/shareOrdersDetail/comOrdersDetail': 'orders_id=1&type=1&profit=4&share=0.8',
  'managementItem_12/coupon/coupon': 'recharge_gift=1',
  'managementItem_12/coupon/couponStock': 'coupon_id=1',
  'managementItem_12/newUserGift/newUserGiftDetail': 'active_id=53',
  'managementItem_12/payGift/payGiftDetail': 'active_id=56',
  'managementItem_12/salesPromotionAdd/salesPromotionAdd': 'active_id=6',
  'managementItem_12/salesPromotionAdd/salesSelectGoods': 'type=machine&machine_ids=43,140&goods_ids=[1]',
  'managementItem_15/abnormalOrders/abnormalOrdersDetail': 'orders_id=1&orders_type=6',
  'managementItem_15/order/detail': 'orders_id=1',
  'managementItem_15/refundOrderDetail/refundOrderDetail': 'orders_id=1&type=1&orders_out=DD0000000001',
  'managementItem_2/gameSetting/gameSetting': 'machine_code=860921043&machine_id=43',
  'managementItem_2/machineList/mikeTeaMachine': 'copy_msg={"type":5,"machine_dev":475,"machine_id":0,"col_id":27}',
  'managementItem_2/paraMessage/paraMessage':
    'machine_message={"machine_code":"860921043","machine_state":2,"machine_type":1}',
  'managementItem_2/replenish/machineCargoWay':
    'machine_id=43&machine_type=1&machine_dev=1&machine_code=860921043&machine_title=Hall',
  'managementItem_2/replenish/replenishOperate':
    'channel_goods=[{"machine_id":43,"machine_dev":1,"channel_name":"01","channel_device_type":1,"channel_state":1,"channel_goods_title":"可乐","channel_capacity":8}]',
  'managementItem_2/setMachineMessage/setMachineMessage': 'machine_id=392&machine_type=10&machine_state=1',
  'managementItem_2/staffMachine/machineRepOrder': 'machine_id=43',
  'managementItem_3/goodsAddNew/goodsAddNew': 'state=1&goods_id=1',
  'managementItem_3/preview/preview': 'rich=<h1>Cola</h1>',
  'managementItem_3/setCategoryGoods/setCategoryGoods': 'cate_id=1',
  'managementItem_5/channelDetail/channelDetail':
    'channel_goods={"machine_id":280,"machine_dev":1,"channel_device_type":6,"channel_id":280001,"channel_name":"01","new_channel_name":"01","channel_state":1,"channel_stock":5,"channel_capacity":8,"channel_goods_id":780001,"channel_goods_title":"可乐","channel_goods_price":3.5,"channel_compute_type":2,"channel_compute_weight":250}',
  'managementItem_5/channelFormwork/formworkMachine': 'formwork_id=11&machine_type=1&select_machine=[43,161]',
  'managementItem_5/formworkDetail/formworkDetail': 'formwork_id=11&type=1',
  'managementItem_5/formworkDetail/weighFormwork': 'formwork_id=13',
  'managementItem_5/machineChannel/machineChannel':
    'machine_code=860921420&machine_id=420&machine_type=15&machine_dev=0',
  'managementItem_5/machineChannel/machineChannelStock': 'machine_id=43&machine_type=1&machine_dev=1',
  'managementItem_5/machineChannel/mikeTeaChannel':
    'machine_code=860921118&machine_id=118&machine_type=5&machine_dev=475',
  'managementItem_5/machineChannel/coffeeChannel':
    'machine_code=860921364&machine_id=364&machine_type=8&machine_dev=2194&latte=2&machine_title=International Airport T2, coffee in the arrivals hall beside gate 12 (near the baggage claim)',
  'managementItem_5/machineChannel/remoteShipment':
    'machine_code=860921131&machine_id=131&machine_type=3&machine_dev=20',
  'managementItem_5/machineFollow/follow': 'machine_code=860921043',
  'managementItem_5/channelDetail/mikeTeaDetail':
    'machine_code=860921118&machine_id=118&machine_type=5&machine_dev=475&collocate_id=118000',
  'managementItem_5/channelDetail/coffeeDetail':
    'machine_code=860921364&machine_id=364&machine_type=8&machine_dev=2194&collocate_id=364000',
  'managementItem_5/machineChannel/collocateCargoWay':
    'machine_code=860921131&machine_id=131&machine_type=3&machine_dev=20',
  'managementItem_5/channelDetail/iceCreamCol': 'msg={"machineId":131,"machineType":3,"machineDev":20,"isChange":1}',
  'managementItem_5/channelDetail/cottonCandyCol':
    'msg={"machineId":140,"machineType":14,"machineDev":0,"isChange":2,"colId":140002}',
  'managementItem_7/addRecharge/addRecharge': 'recharge_item={"recharge_id":2}',
  'managementItem_7/userDetail/adjustRecord': 'user_id=5002&type=1',
  'managementItem_7/userDetail/balanceDetail': 'user_id=5002',
  'managementItem_7/userDetail/consumeRecord': 'user_id=5001',
  'managementItem_7/userDetail/orderDetail': 'user_id=5001&order_id=1&machine_type=1',
  'managementItem_7/userDetail/userDetail': 'user_id=5002',
  'managementItem_7/userDetail/vipDetail': 'user_id=5002',
  'managementItem_11/adDetail/adDetail': 'advert_id=5',
  'managementItem_11/advertisingPhoto/advertisingPhotoDetail': 'advert_id=10',
  'managementItem_11/productPush/productPushDetail': 'picture_id=5',
  'managementItem_17/serviceDetail/serviceDetail':
    'service_item={"customer_id":1,"customer_title":"Day support","customer_mobile":"13900139000","customer_time":"09001800"}',
  'managementItem_20/cloudRecipe/cloudChannel': 'recipe_id=8&col_dev=445&col_type=8',
  'managementItem_20/myRecipe/myChannel': 'recipe_id=32&col_dev=445&col_type=8',
  'managementItem_20/cloudChannelDetail/cloudChannelDetail':
    'channel={"channel_name":"06","goods_id":1,"goods_title":"Espresso beans","size":10,"water_size":0,"water1_size":30,"water2_size":20,"water3_size":"10.00","recipe_id":28,"col_dev":2194,"col_type":8}',
  'managementItem_20/channelDetail/channelDetail':
    'channel={"channel_name":"15","goods_id":1,"goods_title":"Espresso beans","size":10,"water_size":0,"water1_size":30,"water2_size":20,"water3_size":"10.00","recipe_id":28,"col_dev":2194,"col_type":8}',
  'managementItem_20/cloudChannelDetail/cloudColDetail': 'id=50001000&recipe_id=1&col_dev=203&col_type=5',
  'managementItem_20/cloudChannelDetail/cloudCoffeeDetail': 'id=50002000&recipe_id=2&col_dev=2144&col_type=8',
  'managementItem_20/channelDetail/colDetail': 'id=50027000&recipe_id=27&col_dev=475&col_type=5',
  'managementItem_20/channelDetail/coffeeColDetail': 'id=50028000&recipe_id=28&col_dev=2194&col_type=8',
  'managementItem_21/accountNum/accountNum': 'role_id=11&role_title=Store manager',
  'managementItem_21/accountNumDetail/accountNumDetail': 'id=12',
  'managementItem_21/roleDetail/roleDetail': 'role={"id":11}',
  'managementItem_8/addOfflineCard/addOfflineCard':
    'machine={"code":"860921118","id":118,"type":5,"dev":475}&machine_code=860921118&machine_title=Airport T2 departures',
  'managementItem_8/offlineCardDetail/offlineCardDetail': 'orders_id=90001&type=1',
  'profile/bank/bank': 'bank_type=1',
  'profile/dataFillIn/aomenTwData': 'area=Shanghai',
  'profile/dataFillIn/aomenTaiwanData': 'area=Aomen',
  'profile/renewalOrdersDetail/renewalOrdersDetail':
    'orders={"orders_id":1,"orders_out":"XF00000001","orders_time":"2026-01-02 12:00:00","orders_pay_time":"2026-01-02 12:00:00","orders_pay_method":"WeChat Pay","orders_trade":"4200001234202601","orders_pay_money":"60.00","orders_rate":"8","orders_discount":"12.00","orders_state":20,"orders_year":1,"count":2}',
}

/** The accounts for the pages that the default account, `demo`, can't use. `null`: signed out. */
export const visitors: Partial<Record<PageAddress, string | null>> = {
  'pages/login/login': null,
  'managementItem_2/staffMachine/machineRepOrder': 'clerk',
  'profile/dataFillIn/checkJhData': 'aggregated',
  'profile/dataFillIn/lusvekData': 'aggregated',
}

export const addresses = Object.keys(pageLoaders) as PageAddress[]

const name = (element: Element) =>
  `<${element.tagName.toLowerCase()} class="${element.className}"> ${(element as HTMLElement).innerText?.slice(0, 40)}`
const top = () => document.querySelector('.page:not(.under)')!

/** Texts that are cut off, except in `.cut`, which shortens long names. */
const cutOff = () =>
  [...top().querySelectorAll<HTMLElement>('*')].filter(element => {
    const { overflowX, fontSize } = getComputedStyle(element)
    if (overflowX !== 'hidden' || !element.innerText || element.closest('.cut') || !element.checkVisibility())
      return false
    // At the end of a line, the blank half of a Chinese punctuation mark may overflow.
    const hanging = /[）」】、。，]/.test(element.innerText) ? parseFloat(fontSize) / 2 : 0
    return element.scrollWidth > element.clientWidth + 1 + hanging
  })

/** These scroll sideways. */
const moves = '.tab-bar, .table .line, .cabinet'
export const offScreen = (): HTMLElement[] => {
  const { left, right } = top().getBoundingClientRect()
  return [...top().querySelectorAll<HTMLElement>('button, input, textarea, h1, h2, b, span, p')].filter(element => {
    if (!element.checkVisibility() || element.closest(moves)) return false
    const box = element.getBoundingClientRect()
    return box.width > 0 && (box.left < left - 1 || box.right > right + 1)
  })
}

/** The part of a control that its list shows. */
function shown(control: Element) {
  const { left, right, top, bottom } = control.getBoundingClientRect()
  const list = control.closest('.scroll-list')?.getBoundingClientRect()
  return { left, right, top: Math.max(top, list?.top ?? top), bottom: Math.min(bottom, list?.bottom ?? bottom) }
}

const overlapping = () => {
  const controls = [...top().querySelectorAll<HTMLElement>('button, input, textarea')]
    .filter(control => control.checkVisibility())
    .map(control => ({ control, place: shown(control), stays: control.closest('.page-foot, .bar') }))
  return controls
    .filter(({ control, place: a, stays }, i) =>
      controls
        .slice(i + 1)
        .some(
          ({ control: other, place: b, stays: otherStays }) =>
            !stays &&
            !otherStays &&
            Math.min(a.right, b.right) - Math.max(a.left, b.left) > 2 &&
            Math.min(a.bottom, b.bottom) - Math.max(a.top, b.top) > 2 &&
            !control.contains(other) &&
            !other.contains(control),
        ),
    )
    .map(({ control }) => control)
}

/** Fields marked as invalid before the user has typed anything. */
const markedInvalid = () =>
  [...top().querySelectorAll('.field, .unit-field, input, textarea, .form-fault')].filter(field => {
    const { borderColor, boxShadow } = getComputedStyle(field)
    return field.matches('.form-fault') || `${borderColor} ${boxShadow}`.includes('rgb(192, 52, 43)') // --bad
  })

/** Fields into which phone browsers zoom. */
const zoomed = () =>
  [...top().querySelectorAll('input:not([type=checkbox], [type=radio]), textarea')].filter(
    field => parseFloat(getComputedStyle(field).fontSize) < 16,
  )

/** Headings that skip a level. Users of screen readers navigate by them. */
const skipped = () =>
  [...top().querySelectorAll('h1, h2, h3, h4')].filter((heading, i, all) => {
    const level = (at?: Element) => Number(at?.tagName[1] ?? 0)
    return level(heading) > level(all[i - 1]) + 1
  })
/** Controls without a name for screen readers. A placeholder counts only without a label. */
const nameless = () =>
  [...top().querySelectorAll<HTMLInputElement>('button, input, textarea, [role=button]')].filter(control => {
    const ids = control.getAttribute('aria-labelledby')?.split(' ') ?? []
    const parts = [control, ...(control.labels ?? []), ...ids.map(id => document.getElementById(id))]
    const texts = parts.map(part => part?.innerText || part?.querySelector('img')?.alt)
    const hint = control.labels?.length ? '' : control.placeholder
    return (
      control.checkVisibility({ visibilityProperty: true }) &&
      ![control.ariaLabel, hint, ...texts].some(text => text?.trim())
    )
  })
/** Lists that can't be scrolled by keyboard: Safari requires that the list, or an element in it, can get the focus. */
const notScrollable = () =>
  [...top().querySelectorAll<HTMLElement>('.scroll-list, .frame')].filter(
    list =>
      list.tabIndex < 0 &&
      !list.querySelector('a, :is(button, input, textarea):enabled, [contenteditable], [tabindex="0"]'),
  )

const chinese = (text: string) => text.match(/\p{Script=Han}+/gu) ?? []
const said = (part: Element) =>
  ['placeholder', 'aria-label', 'alt', 'value'].map(name => part.getAttribute(name) ?? '').join('\n')

const ofLanguage = (language: Locale) => Object.entries(texts).filter(([file]) => file.endsWith(`/${language}.json`))
/** The Chinese words that any page may show, from the language's texts and the stand-in's data. */
const everywhere = new Map<Locale, Set<string>>()

/** The page's Chinese words that lack a translation. */
function untranslated(language: Locale, data: unknown) {
  if (!everywhere.has(language))
    everywhere.set(language, new Set(chinese(JSON.stringify([agreement, ofLanguage(language), langOptions, data]))))
  const page = top() as HTMLElement
  const shown = chinese([page.innerText, ...[...page.querySelectorAll('*')].map(said)].join('\n'))
  const others = shown.filter(word => !everywhere.get(language)!.has(word))
  // Words from the page's query, or from records that were created when the page opened.
  const known = new Set(others.length ? chinese(JSON.stringify([data, entries.at(-1)!.query])) : [])
  return others.filter(word => !known.has(word))
}

/** The text that a page shows instead of its content, if any. */
export const textOfEmptyPage = () => {
  const face = top().querySelector<HTMLElement>('.status-face')
  if (face) return face.innerText
  const content = [...top().querySelectorAll<HTMLElement>(':scope > :not(.bar)')]
  return content.some(part => part.innerText.trim() || part.querySelector('img, input, textarea'))
    ? undefined
    : 'a blank page'
}

/** Waits until the text stays the same: long lists measure before they render rows. */
async function drawn() {
  for (let still = 0, last = ''; still < 3; still++) {
    await frame()
    const now = (top() as HTMLElement).innerText
    if (now !== last) still = 0
    last = now
  }
}

/** Enlarges texts but not boxes, as a phone's text size does. */
function enlarge(rules: CSSRuleList, by: number) {
  for (const rule of rules) {
    if ('cssRules' in rule) enlarge(rule.cssRules as CSSRuleList, by)
    if (!(rule instanceof CSSStyleRule)) continue
    rule.style.cssText = rule.style.cssText.replace(/(?<![\w-])(?:font|font-size|line-height):[^;]+/g, size =>
      size.replace(/([\d.]+)px/g, (_, px: string) => `${Number(px) * by}px`),
    )
  }
}

export function useTextSize(size: number) {
  const sheets = () => [...document.styleSheets].map(sheet => sheet.cssRules)
  beforeAll(() => sheets().forEach(rules => enlarge(rules, size)))
  afterAll(() => sheets().forEach(rules => enlarge(rules, 1 / size)))
}

/** Called once per file, since files run in parallel. */
export const everyPageFits = (language: Locale, width: number, textSize = 1) =>
  describe(`in ${language} at ${width} px`, () => {
    useTextSize(textSize)
    beforeAll(() => screen.viewport(width, 844))

    it.each(addresses)('%s fits', async address => {
      const app = await openApp(`/${address}?${queries[address] ?? ''}` as PagePath, {
        language,
        as: visitors[address],
      })
      await expect.poll(() => entries.at(-1)?.address).toBe(address)
      await expect
        .poll(textOfEmptyPage, { message: 'the page shows no content. Does it need a query in `queries`?' })
        .toBeUndefined()
      await drawn()
      await expect
        .poll(() => ({
          cutOff: cutOff().map(name),
          offScreen: offScreen().map(name),
          overlapping: overlapping().map(name),
          markedInvalid: markedInvalid().map(name),
          zoomed: zoomed().map(name),
          skipped: skipped().map(name),
          nameless: nameless().map(name),
          notScrollable: notScrollable().map(name),
        }))
        .toEqual({
          cutOff: [],
          offScreen: [],
          overlapping: [],
          markedInvalid: [],
          zoomed: [],
          skipped: [],
          nameless: [],
          notScrollable: [],
        })
      expect(untranslated(language, app.world)).toEqual([])
    })
  })
