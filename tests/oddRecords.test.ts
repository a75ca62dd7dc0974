// Opening and saving a record must not change it, even if it holds values that no editor offers.
import { expect, it } from 'vitest'
import { openApp } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { roles, subAccounts } from '../stand-in/records/administration'
import { aCategory, aTag } from '../stand-in/records/goods'
import { aContact } from '../stand-in/records/machines'
import type { World } from '../stand-in/world'

const contact = aContact({
  customer_id: 4,
  customer_title: 'Day',
  customer_mobile: '139',
  customer_pic: '/1',
  customer_qr: '/2',
})
const role = roles.make({ id: 11, title: 'Cook' })
const account = subAccounts.make({ id: 1, nickname: 'Ann', mobile: '136000', avatar: '/1.svg', role_id: 11 })
const pages = {
  contact: '/managementItem_17/serviceDetail/serviceDetail?service_item={"customer_id":4}',
  account: '/managementItem_21/accountNumDetail/accountNumDetail?id=1',
  role: '/managementItem_21/roleDetail/roleDetail?role={"id":11}',
  category: '/managementItem_3/goodsCateDetail/goodsCateDetail?cate={"cate_id":1}',
  tag: '/managementItem_3/goodsTagDetail/goodsTagDetail?tag={"label_id":5}',
  'refund limit': '/managementItem_15/refundSetting/refundSetting',
} satisfies Record<string, PagePath>
const paths: Record<keyof typeof pages, string> = {
  contact: '/nomall/machine/machine_customer_create',
  account: '/new_admin/account/update',
  role: '/new_admin/role/update',
  category: '/nomall/goods/cate_update',
  tag: '/nomall/goods/labelSave',
  'refund limit': '/nomall/refund/get_refund_set',
}
/** A stored record that contradicts our types. */
const odd = (row: object, more: object) => [{ ...row, ...more }] as never

it.each<[what: string, page: keyof typeof pages, stored: Partial<World>, sent: object]>([
  [
    'a phone number and times stored as numbers',
    'contact',
    { contacts: odd(contact, { customer_mobile: 139, customer_time: 8301800 }) },
    { customer_mobile: '139', customer_time: '08301800' },
  ],
  [
    'empty texts stored as null',
    'contact',
    { contacts: odd(contact, { customer_remark: null, customer_time: null }) },
    { customer_remark: '', customer_time: '00000000' }, // from 00:00 to 00:00
  ],
  [
    'an unknown state',
    'account',
    { roles: [role], subAccounts: odd(account, { state: '0', role_id: '11' }) },
    { state: '0', role_id: '11' },
  ],
  ['an unknown state', 'role', { roles: odd(role, { state: 3, rule_id: '2,1' }) }, { state: '3', rule_id: '1,2' }],
  [
    'a missing second name',
    'category',
    { categories: odd(aCategory({ cate_id: 1, cate_title: 'Tea' }), { cate_alias_title: null, cate_img: null }) },
    { cate_title: 'Tea', cate_alias_title: '' },
  ],
  [
    'an opacity with three decimals',
    'tag',
    { tags: [aTag({ label_id: 5, label_title: 'Hot', label_colour: '255, 0, 10, 0.123' })] },
    { label_colour: '255,0,10,0.123' },
  ],
  ['an amount with three decimals', 'refund limit', { refundLimit: '12.345' as never }, { refund_set: '12.345' }],
  ['an amount of 0', 'refund limit', { refundLimit: '0.00' as never }, { refund_set: '0' }],
])('keeps %s in the %s', async (_, page, stored, sent) => {
  const app = await openApp(pages[page], stored)
  const button = page === 'tag' ? 'common.save' : 'common.confirm'
  await expect.poll(() => app.canTap(button)).toBe(true)
  await app.tap(button)
  await expect.poll(() => app.sent(paths[page])).toMatchObject(sent)
})
