import { expect, it } from 'vitest'
import { showPart } from '@kit'
import { notice } from '@/ui/notice'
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
  expect([names(), notice.value?.text]).toEqual(['AAB', '最多只能选择3张优惠券'])
  await part.tap('删除：A') // the label for screen readers
  await part.tap('删除：A')
  expect(names()).toBe('B')
})
