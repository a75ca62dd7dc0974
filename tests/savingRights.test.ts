// Users can open any page by its address, but may save there only with the page's permission.
import { expect, it } from 'vitest'
import { openApp, withRights } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { menuTable } from '@/session/menuTable'
import { anOrder } from '../stand-in/records/sales'
import { accountOf } from '../stand-in/world'

/** Either of these permissions is enough to change lanes and drinks. */
const laneRights = [11, 12]

it.each<[page: PagePath, right: number, button: string]>([
  ['/managementItem_15/refundSetting/refundSetting', 119, 'common.confirm'],
  ['/managementItem_3/goodsAddNew/goodsAddNew', 34, 'common.confirm'],
  ['/managementItem_3/goodsAddNew/goodsAddNew?state=1&goods_id=1', 35, 'common.confirm'],
  ['/managementItem_3/goodsCateDetail/goodsCateDetail', 40, 'common.confirm'],
  ['/managementItem_3/goodsCateDetail/goodsCateDetail?cate={"cate_id":1}', 41, 'common.confirm'],
  ['/managementItem_3/setCategoryGoods/setCategoryGoods?cate_id=1', 43, 'common.confirm'],
  ['/managementItem_3/setCategoryGoods/setCategoryGoods?tag_id=1', 35, 'common.confirm'],
  ['/managementItem_3/goodsTags/goodsTags', 35, 'own.goodsTags.addTag'],
  ['/managementItem_3/goodsTagDetail/goodsTagDetail', 35, 'common.save'],
  ['/managementItem_12/salesPromotionAdd/salesSelectEquip?group_id=1', 19, 'common.confirm'],
  ['/managementItem_12/salesPromotionAdd/salesSelectEquip?service_id=1', 114, 'common.confirm'],
  ['/managementItem_12/salesPromotionAdd/salesSelectEquip?update_goods=1&goods_id=1', 37, 'common.update'],
  ['/managementItem_12/couponAdd/couponAdd', 70, 'common.save'],
  ['/managementItem_12/couponAdd/couponAdd?coupon_id=1', 71, 'common.save'],
  ['/managementItem_12/coupon/couponStock?coupon_id=1', 71, 'common.save'],
  ['/managementItem_12/newUserGift/newUserGiftDetail', 65, 'common.save'],
  ['/managementItem_12/payGift/payGiftDetail?active_id=56', 66, 'common.save'],
  ['/managementItem_12/salesPromotionAdd/salesPromotionAdd', 65, 'common.confirm'],
  ['/managementItem_12/salesPromotionAdd/salesPromotionAdd?active_id=1', 66, 'common.confirm'],
  ['/managementItem_11/adDetail/adDetail', 50, 'common.confirm'],
  ['/managementItem_11/adDetail/adDetail?advert_id=1', 51, 'common.confirm'],
  ['/managementItem_11/advertisingPhoto/advertisingPhotoDetail', 48, 'common.confirm'],
  ['/managementItem_11/productPush/productPushDetail', 48, 'common.confirm'],
  ['/managementItem_14/messageSettings/messageSettings', 103, 'common.save'],
  ['/managementItem_17/serviceDetail/serviceDetail', 111, 'common.confirm'],
  ['/managementItem_17/serviceDetail/serviceDetail?service_item={"customer_id":1}', 112, 'common.confirm'],
  [
    '/managementItem_8/addOfflineCard/addOfflineCard?machine={"code":"860921043","id":43,"type":1,"dev":0}',
    87,
    'pages.market.generateCardCoupon',
  ],
  ['/managementItem_2/setMachineMessage/setMachineMessage?machine_id=43&machine_type=1', 13, 'common.confirm'],
  ['/managementItem_2/remoteControl/remoteControl?machine_code=860921043&machine_type=1', 15, 'machine.restartSystem'],
  [
    '/managementItem_5/machineChannel/remoteShipment?machine_code=860921043&machine_id=43&machine_type=1&machine_dev=1',
    15,
    'common.confirm',
  ],
  [
    '/managementItem_2/paraMessage/paraMessage?machine_message={"machine_code":"860921043","machine_type":1}',
    14,
    'common.confirm',
  ],
  ['/managementItem_2/gameSetting/gameSetting?machine_code=860921043&machine_id=43', 14, 'common.confirm'],
  ['/managementItem_5/machineFollow/follow?machine_code=860921043', 9, 'pages.machine.progressVideo'],
  ['/managementItem_5/formworkDetail/formworkDetail?type=1', 24, 'common.confirm'],
  ['/managementItem_5/formworkDetail/formworkDetail?type=1&formwork_id=11', 26, 'common.confirm'],
  ['/managementItem_5/formworkDetail/weighFormwork', 24, 'common.confirm'],
  ['/managementItem_5/formworkDetail/weighFormwork?formwork_id=13', 26, 'common.confirm'],
  ['/managementItem_5/channelFormwork/formworkMachine?formwork_id=11&machine_type=1', 25, 'common.confirm'],
  [
    '/managementItem_5/channelDetail/mikeTeaDetail?machine_code=860921118&machine_id=118&machine_type=5&machine_dev=475',
    11,
    'common.confirm',
  ],
  [
    '/managementItem_5/machineChannel/collocateCargoWay?machine_code=860921131&machine_id=131&machine_type=3',
    12,
    'pages.machine.addNewFormula',
  ],
  ['/managementItem_5/machineChannel/machineChannel?machine_id=43&machine_type=1', 12, 'common.batchOperation'],
  [
    '/managementItem_5/channelDetail/channelDetail?channel_goods={"machine_id":43,"machine_dev":1,"channel_device_type":1,"channel_name":"01","new_channel_name":"01"}',
    12,
    'common.confirm',
  ],
  [
    '/managementItem_5/machineChannel/mikeTeaChannel?machine_code=860921118&machine_id=118&machine_type=5&machine_dev=475',
    12,
    'pages.machine.pasteToOtherMachine',
  ],
  [
    '/managementItem_2/machineList/mikeTeaMachine?copy_msg={"type":5,"machine_dev":475,"machine_id":118}',
    12,
    'common.confirm',
  ],
  ['/managementItem_2/replenish/machine', 142, 'pages.replenish.oneClickReplenishment'],
  ['/managementItem_2/replenish/machineCargoWay?machine_id=43&machine_type=1', 142, 'common.batchOperation'],
  [
    '/managementItem_2/replenish/replenishOperate?channel_goods=[{"machine_id":43,"machine_dev":1,"channel_name":"01","channel_goods_title":"Cola"}]',
    142,
    'pages.replenish.confirmReplenish',
  ],
  ['/managementItem_21/roleDetail/roleDetail', 139, 'common.confirm'],
  ['/managementItem_21/roleDetail/roleDetail?role={"id":11}', 140, 'common.confirm'],
  ['/profile/serviceRenewal/serviceRenewal', 130, 'pages.personal.confirmPay'],
  ['/managementItem_21/accountNum/accountNum?role_id=11', 140, '确认(29)'],
  ['/managementItem_21/accountNumDetail/accountNumDetail', 134, 'common.confirm'],
  ['/managementItem_21/accountNumDetail/accountNumDetail?id=12', 135, 'common.confirm'],
])('%s: its button needs permission %i', async (page, right, button) => {
  const permitted = await openApp(page, withRights(right))
  await expect.poll(() => permitted.canTap(button)).toBe(true)
  const enough = laneRights.includes(right) ? laneRights : [right]
  const others = menuTable.map(({ mapid }) => mapid).filter(one => !enough.includes(one))
  const other = await openApp(page, withRights(...others))
  expect(other.canTap(button)).toBe(false)
})

it.each<[page: PagePath, button: string]>([
  ['/managementItem_20/cloudRecipe/cloudRecipe', 'pages.recipe.addToMyRecipeLibrary'],
  ['/managementItem_20/myRecipe/myRecipe', 'pages.recipe.addPlan'],
  ['/managementItem_20/addRecipe/addRecipe', 'common.confirm'],
  ['/managementItem_20/myRecipe/myChannel?recipe_id=32&col_dev=445&col_type=8', 'common.batchOperation'],
  [
    '/managementItem_20/channelDetail/channelDetail?channel={"channel_name":"01","recipe_id":32,"col_dev":445,"col_type":8}',
    'common.confirm',
  ],
  ['/managementItem_20/channelDetail/colDetail?id=50027000&recipe_id=27&col_dev=475&col_type=5', 'common.confirm'],
  [
    '/managementItem_2/machineList/mikeTeaMachine?copy_msg={"type":5,"machine_dev":475,"machine_id":0,"col_id":27}',
    'common.confirm',
  ],
  ['/managementItem_15/abnormalOrders/abnormalOrdersDetail?orders_id=1&orders_type=6', 'pages.order.cancelOrder'],
  ['/managementItem_7/promotion/set', 'common.confirm'],
  ['/managementItem_7/vipCardDetail/vipCardDetail', 'common.save'],
])('%s: only the owner can use its button', async (page, button) => {
  const orders = [anOrder({ id: 1, machine_id: 301, orders_state: 10, pay_money: 0 })]
  const owner = await openApp(page, { orders })
  await expect.poll(() => owner.canTap(button)).toBe(true)
  const other = await openApp(page, { orders, ...withRights(...menuTable.map(({ mapid }) => mapid)) })
  expect(other.canTap(button)).toBe(false)
  const clerk = await openApp(page, { orders, accounts: [accountOf('demo', '', { identity: 2 })] }) // has all rights of the menu
  expect(clerk.canTap(button)).toBe(false)
})

it.each([
  ['to stop its use', 22, ['pages.machine.stopUse']],
  ['to give it to more machines', 25, ['pages.machine.addMachine']],
  ['to edit it', 26, ['common.edit']],
  ['to delete it', 27, ['common.delete']],
])('the only action on a lane template is %s, with permission %i alone', async (_, right, offers) => {
  const app = await openApp('managementItem_5/channelFormwork/channelFormwork', withRights(right))
  await app.see('pages.machine.addMachineTemplateTip')
  await app.tap('common.confirm')
  await app.tap('Standard with 40 lanes')
  const actions = ['common.edit', 'pages.machine.addMachine', 'common.delete']
  const switches = ['pages.machine.stopUse', 'pages.machine.takeEffect']
  expect([...actions, ...switches].filter(app.canTap)).toEqual(offers)
  expect(app.shows('pages.machine.addTemplate')).toBe(false)
})
