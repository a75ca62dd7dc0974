// Opens each page twice: for a user with a single permission, and for a user with all except this one.
import { expect, it } from 'vitest'
import { openApp, withRights } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { menuTable } from '@/session/menuTable'
import { roles, subAccounts } from '../stand-in/records/administration'
import { aCategory, aTag } from '../stand-in/records/goods'
import { aContact, aGroup, aMachine } from '../stand-in/records/machines'
import { aRechargePlan } from '../stand-in/records/members'
import { pickupCodes } from '../stand-in/records/pickupCodes'
import { anOrder } from '../stand-in/records/sales'

const pages = {
  roles: 'managementItem_21/role/role',
  accounts: 'managementItem_21/accountNum/accountNum',
  contacts: 'managementItem_17/service/service',
  categories: 'managementItem_3/goodsCategory/goodsCategory',
  tags: 'managementItem_3/goodsTags/goodsTags',
  groups: 'managementItem_2/machineGroup/machineGroup',
  machines: 'managementItem_2/machineList/machineList',
  codes: 'managementItem_8/offlineCard/offlineCard',
  refunds: 'managementItem_15/refundMessage/refundMessage',
  rechargePlans: 'managementItem_7/rechargeManagement/rechargeManagement',
} satisfies Record<string, PagePath>
/** One row on each page. */
const world = {
  roles: [roles.make({ id: 11, title: 'Hall' })],
  subAccounts: [subAccounts.make({ id: 1, nickname: 'Hall' })],
  contacts: [aContact({ customer_id: 4, customer_title: 'Hall' })],
  categories: [aCategory({ cate_id: 1, cate_title: 'Hall' })],
  tags: [aTag({ label_id: 1, label_title: 'Hall' })],
  groups: [aGroup({ group_id: 1, group_title: 'Hall' })],
  machines: [aMachine({ machine_id: 7, machine_title: 'Hall' })],
  pickupCodes: [pickupCodes.make({ machine_id: 7 })],
  orders: [anOrder({ id: 1, machine_id: 7, orders_state: 21, asked_money: 10 })],
  rechargePlans: [aRechargePlan({ recharge_id: 7, recharge_title: 'Hall' })],
}

/** `isAction`: offered once the row is tapped. */
it.each<[page: keyof typeof pages, right: number, offers: string[], isAction?: true]>([
  ['roles', 139, ['operate.roleAdd']],
  ['roles', 140, ['common.edit', 'pages.system.assignAccount', 'pages.advertisement.pause'], true],
  ['roles', 141, ['common.delete'], true],
  ['accounts', 134, ['pages.system.addNewAccount']],
  ['accounts', 135, ['common.edit', 'pages.login.changePassword', 'pages.advertisement.pause'], true],
  ['accounts', 136, ['common.delete'], true],
  ['contacts', 111, ['operate.customerServiceAdd']],
  ['contacts', 112, ['common.edit'], true],
  ['contacts', 113, ['common.delete'], true],
  ['contacts', 114, ['operate.distributionEquipment'], true],
  ['categories', 40, ['operate.categoryAdd']],
  ['categories', 41, ['common.edit'], true],
  ['categories', 42, ['common.delete'], true],
  ['categories', 43, ['pages.goods.setGoods'], true],
  ['tags', 35, ['own.goodsTags.addTag']],
  ['tags', 35, ['common.edit', 'pages.market.selectGoods', 'common.delete'], true],
  ['groups', 18, ['operate.groupAdd']],
  ['groups', 19, ['operate.distributionEquipment'], true],
  ['groups', 20, ['common.edit'], true],
  ['groups', 21, ['common.delete'], true],
  ['machines', 13, ['operate.editInfo'], true],
  ['machines', 14, ['pages.login.changePassword'], true],
  ['machines', 15, ['operate.remoteControl'], true],
  ['codes', 87, ['pages.market.createOrder']],
  ['codes', 89, ['common.batchOperation']],
  ['refunds', 118, ['pages.message.refuse', 'pages.order.onClickRefund', 'pages.order.manualRefund'], true],
  ['refunds', 119, ['pages.refund.refundSet']],
  ['rechargePlans', 145, ['common.addNew']],
  ['rechargePlans', 145, ['common.edit', 'pages.advertisement.pause', 'common.delete'], true],
])('in %s, only permission %i offers %j', async (page, right, offers, isAction) => {
  const open = async (...held: number[]) => {
    const app = await openApp(pages[page], { ...world, ...withRights(...held) })
    await app.see('Hall')
    if (page === 'refunds' && isAction) await app.tap('订单号：DD0000000001')
    else if (isAction && app.canTap('Hall')) await app.tap('Hall')
    return app
  }
  const holder = await open(right)
  await holder.see(offers[0]!)
  expect(offers.filter(holder.canTap)).toEqual(offers)
  const asking = isAction && offers.find(offer => ['common.delete', 'pages.advertisement.pause'].includes(offer))
  if (asking) {
    await holder.tap(asking)
    await holder.see('common.confirm')
    expect(document.querySelector('[role=alertdialog] h2')?.textContent).toBe('Hall') // names the row
    await holder.tap('common.cancel')
  }
  const other = await open(...menuTable.map(({ mapid }) => mapid).filter(one => one !== right))
  expect(offers.filter(other.canTap)).toEqual([])
})
