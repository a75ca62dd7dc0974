/*
 * Runs the shared check of every control against five editors: a promotion, two kinds of gift, a
 * coupon and its stock. Each test starts from stored records, names the controls that need special
 * handling, and then compares the records in the app's world with the values expected after the
 * save.
 */
import { describe, expect, it } from 'vitest'
import { app } from '@kit'
import { aMachine } from '../../../stand-in/records/machines'
import { aCoupon, activities } from '../../../stand-in/records/marketing'
import { testEveryControl } from '../../../tests/everyControl'

const machines = [43, 44].map(machine_id => aMachine({ machine_id, machine_title: `M${machine_id}` }))
const coupons = [1, 2].map(coupon_id => aCoupon({ coupon_id, coupon_state: 2, coupon_title: `C${coupon_id}` }))
type Activity = Parameters<typeof activities.make>[0]
/**
 * The activity starts with machine 43 alone, which leaves M44 to be added by the tests. Fields in
 * `more` win over these defaults.
 */
const stored = (more: Activity) => ({
  machines,
  coupons,
  activities: [activities.make({ active_id: 7, active_title: 'Summer', active_machine_id: '43', ...more })],
})
/**
 * Matches by year only, so the tests don't depend on the day they run: in 2030, `inYears(1)`
 * accepts any text containing '2031-'.
 */
const inYears = (years: number) => expect.stringContaining(`${new Date().getFullYear() + years}-`) as string
const changedGift = {
  active_title: 'Summer9',
  active_time_start: inYears(1),
  active_time_end: inYears(3),
  active_machine_id: '43,44',
}
/**
 * The option to pick for the machines, which turns '43' into '43,44'.
 */
const M44 = { 'pages.market.activityMachine': ['M44'] }

describe('saves and reloads every control of', () => {
  it('a promotion', async () => {
    await testEveryControl('/managementItem_12/salesPromotionAdd/salesPromotionAdd?active_id=7', {
      ...stored({ active_first: 4, active_goods_id: '2' }),
      says: 'tips.addSuccess',
      except: ['pages.market.activityTarget'],
      elsewhere: { ...M44, 'pages.market.activityGoods': ['Fresh milk'] },
    })
    // Comparing the whole list also shows that the edit didn't create a second activity.
    expect(app.world.activities).toEqual([
      expect.objectContaining({
        active_title: 'Summer9',
        active_alias_title: '9',
        active_door_type: 2,
        active_door: 0,
        active_type: 4,
        active_discount: 1,
        active_time_start: inYears(1),
        active_time_end: inYears(3),
        active_spot_start: '01:00',
        active_spot_end: '02:00',
        active_cycle: '1,2,3,4,5,6,0',
        active_first: 5,
        active_style: 2,
        active_limit: 1,
        active_day: 1,
        active_machine_id: '43,44',
        active_goods_id: '2,3',
      }),
    ])
  })

  it('a gift after a purchase', async () => {
    await testEveryControl('/managementItem_12/payGift/payGiftDetail?active_id=7', {
      ...stored({ type: 3, coupon_id: '1' }),
      button: 'common.save',
      elsewhere: { ...M44, 'own.newUserGiftDetail.giftCoupon': ['C2'] },
    })
    // Picking C2 adds to the stored coupon 1 instead of replacing it, hence '1,2'.
    expect(app.world.activities).toEqual([
      expect.objectContaining({
        ...changedGift,
        active_door_type: 3,
        active_door: 1,
        active_limit: 1,
        active_day: 1,
        coupon_id: '1,2',
      }),
    ])
  })

  it('a gift for new users', async () => {
    await testEveryControl('/managementItem_12/newUserGift/newUserGiftDetail?active_id=7', {
      ...stored({ type: 2, coupon_id: '1' }),
      button: 'common.save',
      except: ['own.newUserGiftDetail.giftCoupon'],
      elsewhere: M44,
      // Adds the stored coupon a second time, which is why '1,1' is expected although the control
      // for choosing coupons is left out.
      before: () => app.tap('common.add'),
    })
    expect(app.world.activities).toEqual([expect.objectContaining({ ...changedGift, coupon_id: '1,1' })])
  })

  it('a coupon', async () => {
    await testEveryControl('/managementItem_12/couponAdd/couponAdd?coupon_id=1', {
      coupons,
      button: 'common.save',
      says: 'tips.setSuccess',
      except: ['pages.market.addNum'], // the test loses a reply; then the app can't tell whether coupons were added
    })
    expect(app.world.coupons[0]).toMatchObject({ coupon_limit: 1, coupon_num: 100 })
  })

  it("a coupon's stock", async () => {
    const page = '/managementItem_12/coupon/couponStock?coupon_id=1'
    await testEveryControl(page, { coupons, button: 'common.save' })
    // `coupon_num` is 100 as in the test above, while the stock is 101: the two are separate
    // fields.
    expect(app.world.coupons[0]).toMatchObject({ coupon_num: 100, coupon_stock: 101 })
  })
})
