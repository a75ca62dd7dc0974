// Two users edit each of these records at once. The type `TwoPeople` explains the options.
import { drinks } from '../../stand-in/records/drinks'
import { aMachine } from '../../stand-in/records/machines'
import { aCoupon, activities, adverts, materials, pushes } from '../../stand-in/records/marketing'
import { aLevel, aMember, aRechargePlan } from '../../stand-in/records/members'
import type { World } from '../../stand-in/world'
import { testConcurrentEdits } from './concurrentEdits'

/**
 * Two machines whose titles follow from their ids: 43 becomes M43 and 44 becomes M44. The records
 * below are stored with machine 43, while `elsewhere` names M44, so ids and titles have to stay in
 * step. The array is shared by several editors; the promotion needs another type and therefore
 * copies each machine instead of changing it here.
 */
const machines = [43, 44].map(machine_id =>
  aMachine({ machine_id, machine_title: `M${machine_id}`, machine_has_type: 5 }),
)
/**
 * Coupon 1 (C1) is the one that the activities and the recharge plan refer to, and the one that
 * the coupon page opens. Coupon 2 (C2) exists so that `elsewhere` can name a different one.
 */
const coupons = [1, 2].map(coupon_id => aCoupon({ coupon_id, coupon_state: 2, coupon_title: `C${coupon_id}` }))
/**
 * The member below is stored with level 4, so Gold is the one other level in this data that a user
 * can change to.
 */
const levels = [aLevel({ level_id: 4, level_name: 'Silver' }), aLevel({ level_id: 5, level_name: 'Gold' })]
const pictures = [1, 2].map(source_id => materials.make({ source_id }))

/** Ranges of dates and times. */
const spans = [/日期段|有效期/, /时间段/]
/** Weekdays that the test doesn't toggle, so that at least one stays selected. */
const otherDays = /整周|周[三四五六日]/
/**
 * Builds the world for one activity that uses machine 43 and coupon 1. `more` is spread last, so
 * it can add fields or replace the defaults. Keys written after `...activity()` in an editor win
 * in the same way, which is how the promotion swaps in its own machines. Id 7 must match
 * `active_id=7` in the pages.
 */
const activity = (more: Parameters<typeof activities.make>[0]): Partial<World> => ({
  machines,
  coupons,
  activities: [
    activities.make({ active_id: 7, active_title: 'Summer', active_machine_id: '43', coupon_id: '1', ...more }),
  ],
})
/**
 * Both machines sell a drink with the same title but another id: 1 on machine 43, 2 on machine 44.
 * After a change of machine, `needs` can thus look for "Tea" and tap it whichever machine is
 * selected.
 */
const tea = (collocation_id: number) => drinks.make({ collocation_id, collocation_title: 'Tea' })

// Each key names a group of tests that share one editor, opened by the first test that needs it.
// The id in `page` must be that of the record given beside it. Four tests run for each editor, and
// a fifth where `isDeletable` is set. One pattern in `together` must match both names to join
// them: with /会员/, a change to one control that matches makes the test expect the user's values
// for all that match.
testConcurrentEdits({
  'a promotion': {
    isDeletable: true,
    page: '/managementItem_12/salesPromotionAdd/salesPromotionAdd?active_id=7',
    ...activity({
      active_first: 4,
      active_goods_id: '6',
      active_discount: 8,
      active_cycle: '1,3',
      active_spot_start: '08:00',
      active_spot_end: '20:00',
    }),
    machines: machines.map(machine => ({ ...machine, machine_has_type: 8 })), // sell two products
    says: 'tips.addSuccess',
    together: [...spans, /门槛|优惠方式|打 折|半价/, /参与/],
    except: ['pages.market.activityTarget', /件半价/, otherDays],
    elsewhere: { 'pages.market.activityMachine': ['M44'], 'pages.market.activityGoods': ['Caffè latte'] },
  },
  'a gift after a purchase': {
    isDeletable: true,
    page: '/managementItem_12/payGift/payGiftDetail?active_id=7',
    ...activity({ type: 3 }),
    button: 'common.save',
    together: [...spans, /门槛/, /参与次数/],
    elsewhere: { 'pages.market.activityMachine': ['M44'], 'own.newUserGiftDetail.giftCoupon': ['C2'] },
  },
  'a coupon': {
    isDeletable: true,
    page: '/managementItem_12/couponAdd/couponAdd?coupon_id=1',
    coupons,
    button: 'common.save',
    says: 'tips.setSuccess',
    together: [/每人限领/],
    except: ['pages.market.addNum'], // empty whenever the editor opens
  },
  'an ad': {
    isDeletable: true,
    page: '/managementItem_11/adDetail/adDetail?advert_id=7',
    machines,
    materials: pictures,
    adverts: [
      adverts.make({
        advert_id: 7,
        advert_first: 4,
        advert_title: 'Summer',
        machine_id: '43',
        source_id: '1',
        advert_cycle: '1,3',
        advert_start_time: '08:00',
        advert_end_time: '20:00',
      }),
    ],
    together: spans,
    except: ['pages.advertisement.materialsType', otherDays],
    elsewhere: { 'pages.advertisement.putMachine': ['M44'], 'pages.advertisement.material': ['图片2'] },
  },
  'a recommendation': {
    isDeletable: true,
    page: '/managementItem_11/productPush/productPushDetail?picture_id=7',
    machines,
    materials: pictures,
    drinks: { 43: [tea(1)], 44: [tea(2)] },
    pushes: [
      pushes.make({
        picture_id: 7,
        picture_first: 4,
        picture_title: 'Summer',
        picture_machine_id: 43,
        picture_goods_id: 1,
        picture_source_id: 1,
        picture_cycle: '1,3',
        picture_start_time: '08:00',
        picture_end_time: '20:00',
      }),
    ],
    together: spans,
    except: [otherDays],
    elsewhere: { 'pages.advertisement.putMachine': ['M43', 'M44'], 'common.image': ['图片1', '图片2'] },
    // Another machine has other drinks, so one must be selected again.
    needs: async app => void (app.marked(/Tea/).length || (await app.tap('Tea'))),
  },
  'a recharge plan': {
    page: '/managementItem_7/addRecharge/addRecharge?recharge_item={"recharge_id":7}',
    isDeletable: true,
    levels,
    coupons,
    rechargePlans: [
      aRechargePlan({
        recharge_id: 7,
        recharge_title: 'Summer',
        recharge_money: 100,
        recharge_free: 10,
        recharge_coupon_id: '1',
      }),
    ],
    together: [/金额/, /会员/],
    elsewhere: { 'pages.refund.selectCoupon': ['C2'] },
  },
  'the rewards of referrals': { page: '/managementItem_7/promotion/set', says: 'tips.setSuccess' },
  'the level of a member': {
    page: '/managementItem_7/userDetail/vipDetail?user_id=5002',
    levels,
    members: [aMember({ user_id: 5002, level_id: 4 })],
    says: 'tips.changeSuccess',
    together: [/有效/],
    except: ['own.vipDetail.reason'],
    // `except` keeps the test from changing the reason, so it is filled in here, with the same
    // text for both users.
    needs: app => app.fill('own.vipDetail.reason', 'Birthday'),
  },
})
