/*
 * Runs a shared check over the controls of three editors, then compares the simulated records with
 * the values that should have been stored. Each test supplies the records its editor needs, and
 * afterwards reads them back from the app's world.
 */
import { describe, expect, it } from 'vitest'
import { app } from '@kit'
import { aCoupon } from '../../../stand-in/records/marketing'
import { aLevel, aMember, aRechargePlan } from '../../../stand-in/records/members'
import { testEveryControl } from '../../../tests/everyControl'

const levels = [aLevel({ level_id: 4, level_name: 'Silver' }), aLevel({ level_id: 5, level_name: 'Gold' })]

describe('saves and reloads every control of', () => {
  it('a recharge plan', async () => {
    const plan = { recharge_id: 7, recharge_title: 'Summer', recharge_money: 100, recharge_free: 10 }
    // Two levels and two coupons exist, so that the plan can be given another one than the first:
    // level 5 and coupon 2 are expected below.
    await testEveryControl('/managementItem_7/addRecharge/addRecharge?recharge_item={"recharge_id":7}', {
      levels,
      coupons: [1, 2].map(coupon_id => aCoupon({ coupon_id, coupon_state: 2, coupon_title: `C${coupon_id}` })),
      rechargePlans: [aRechargePlan(plan)],
      elsewhere: { 'pages.refund.selectCoupon': ['C2'] },
    })
    await app.see('C2')
    expect(app.world.rechargePlans).toMatchObject([
      {
        recharge_title: 'Summer9',
        recharge_money: 101,
        recharge_free: 10,
        recharge_level_id: 5,
        recharge_coupon_id: '2',
      },
    ])
  })

  it('the referral settings', async () => {
    await testEveryControl('/managementItem_7/promotion/set', {
      says: 'tips.setSuccess',
    })
    // The stored picture has to be the uploaded file, whose name isn't known beforehand and is
    // therefore taken from the world's files.
    const [push_image] = Object.keys(app.world.files)
    expect(app.world.singles[7]!.promotion).toMatchObject({ point: '100', push_point: '21', push_image })
  })

  it('the level of a member', async () => {
    await testEveryControl('/managementItem_7/userDetail/vipDetail?user_id=5002', {
      levels,
      members: [aMember({ user_id: 5002, level_id: 4 })],
      except: ['own.vipDetail.reason'],
      // The reason is excluded from the checked controls, but the form still gets one through this
      // callback.
      needs: () => app.fill('own.vipDetail.reason', 'Birthday'),
      says: 'tips.changeSuccess',
    })
    // Calculated from today's date, so that the test doesn't expire: a run in 2030 expects a text
    // that contains '2031-'.
    const level_end = expect.stringContaining(`${new Date().getFullYear() + 1}-`) as string
    expect(app.world.members).toMatchObject([{ level_id: 5, level_end }])
  })
})
