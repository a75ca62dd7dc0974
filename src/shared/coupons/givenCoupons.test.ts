/*
 * Checks the list of given coupons twice: as a part on its own with a limit of 3, and inside the
 * gift and recharge plan editors with their own limits. The first test plays the parent that owns
 * the list, by writing the updates it receives back into `modelValue`.
 */
import { expect, it } from 'vitest'
import { openApp, showPart } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { notice } from '@/ui/notice'
import { aCoupon, activities } from '../../../stand-in/records/marketing'
import { aRechargePlan } from '../../../stand-in/records/members'
import GivenCoupons from './GivenCoupons.vue'
import type { GivenCoupon } from './pickCoupons'

it('puts repeats of a coupon next to it, up to the limit, and removes them one at a time', async () => {
  const coupons: GivenCoupon[] = ['A', 'B'].map((coupon_title, coupon_id) => ({ coupon_id, coupon_title }))
  const part = await showPart(GivenCoupons, {
    title: 'Coupons',
    limit: 3,
    modelValue: coupons,
    'onUpdate:modelValue': (now: GivenCoupon[]) => void (part.props.modelValue = now),
  })
  const names = () => part.props.modelValue.map(one => one.coupon_title).join('')
  await part.tap('common.add')
  expect(names()).toBe('AAB')
  await part.tap('common.add')
  // A fourth coupon is refused: the list stays at AAB and only the notice tells why.
  expect([names(), notice.value?.text]).toEqual(['AAB', '最多只能选择3张优惠券'])
  await part.tap('删除：A') // the label for screen readers
  await part.tap('删除：A')
  expect(names()).toBe('B')
})

it.each([
  ['a gift', 10, '/managementItem_12/payGift/payGiftDetail?active_id=7'],
  ['a recharge plan', 15, '/managementItem_7/addRecharge/addRecharge?recharge_item={"recharge_id":7}'],
])('%s contains %i coupons at most', async (_, most, page) => {
  // Nine 1s for a limit of 10, joined as "1,1,…", leave room for exactly one more.
  const given = Array<number>(most - 1)
    .fill(1)
    .join()
  const app = await openApp(page as PagePath, {
    coupons: [aCoupon({ coupon_id: 1, coupon_title: 'C1' })],
    activities: [activities.make({ active_id: 7, type: 3, coupon_id: given })],
    rechargePlans: [aRechargePlan({ recharge_id: 7, recharge_coupon_id: given })],
  })
  // The first tap fills the last place without a message, and the second is refused.
  for (const full of [false, true]) {
    await app.tap('添加：C1')
    expect(app.shows(`最多只能选择${most}张优惠券`)).toBe(full)
  }
})
