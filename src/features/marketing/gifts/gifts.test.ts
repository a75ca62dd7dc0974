/*
 * Tests gifts from the stored record to the request that saves them. Most tests open the app on a
 * list, act as a user would and then read the fields sent or the records in the app's world, while
 * two groups call `readGift` and `giftFaults` directly to see which error comes first. The last
 * test follows a coupon and a gift through their whole life, so its steps depend on each other.
 */
import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import type { ActivityDetail } from '@/api/marketing'
import { dayOf } from '@/domain/dates'
import { aMachine } from '../../../../stand-in/records/machines'
import { aCoupon, activities } from '../../../../stand-in/records/marketing'
import { createAgain } from '../../../../tests/createAgain'
import { blankGift, giftFaults, readGift, thresholds, type GiftForm, type Threshold } from './giftForm'

const lists = {
  newUser: 'managementItem_12/newUserGift/newUserGift',
  paid: 'managementItem_12/payGift/payGift',
} as const
const path = '/nomall/Active/index'
type App = Awaited<ReturnType<typeof openApp>>
/** The requests of a `req_type`, such as 1 to save. */
const sent = (app: App, req_type: number) =>
  app.requests(path).flatMap(({ fields }) => (fields.req_type === String(req_type) ? [fields] : []))

type Gift = Parameters<typeof activities.make>[0]
/**
 * By default a gift after a purchase with a single coupon; a test passes only the fields that
 * matter to it.
 */
const gift = (more: Gift = {}) =>
  activities.make({
    active_id: 7,
    type: 3,
    active_title: 'Summer',
    active_machine_id: '43,99999', // the second one isn't in the list of machines
    coupon_id: '1',
    ...more,
  })
const coupons = [1, 2, 3].map(coupon_id => aCoupon({ coupon_id, coupon_state: 2, coupon_title: `C${coupon_id}` }))
const machines = [43, 44].map(machine_id => aMachine({ machine_id, machine_title: `M${machine_id}` }))

/**
 * Opens the stored gift in its editor by way of the list, which has to suit the type: 2 is found
 * among the gifts for new users, the others among those after a purchase. It returns only once the
 * app has settled, so that a test doesn't type into a form that is still loading.
 */
async function edit(stored: Gift = {}, setup: Setup = {}) {
  const list = lists[stored?.type === 2 ? 'newUser' : 'paid']
  const app = await openApp(list, { activities: [gift(stored)], coupons, machines, ...setup })
  await app.tap('Summer')
  await app.tap('common.edit')
  await app.see('own.newUserGiftDetail.giftCoupon')
  await app.settled()
  return app
}

// Saving without a change must send back what was stored, even machine 99999, which the list
// doesn't know. Both languages expect the same text, such as 12.5 with a point.
describe.each(['zh', 'fr'] as const)('saves an unchanged gift, in %s,', language => {
  // The server's dates for an open start and end. A case that stores a day of its own replaces the
  // one here.
  const always = { active_time_start: '0000-00-00', active_time_end: '0000-00-00' }
  const asRead = {
    active_id: '7',
    active_agent_id: '7',
    active_title: 'Summer',
    active_machine_id: '43,99999',
    active_range: '1',
    ...always,
  }
  // What is sent for a gift without a minimum purchase and without a limit.
  const free = { active_door_type: '1', active_door: '0', active_limit: '0', active_day: '0' }

  // The stored fields of a case are also its expectation. The less obvious ones are the order and
  // repeats of '2,1,2,2', the third decimal of 12.345 and the range 2, all of which must survive.
  it.each<[what: string, stored: object]>([
    ['given after every purchase', {}],
    ['with a minimum amount', { active_door_type: 3, active_door: 12.5 }],
    ['with a minimum number of pieces', { active_door_type: 4, active_door: 2 }],
    ['with a limit per day', { active_limit: 2, active_day: 1 }],
    ['with a limit in total', { active_limit: 5 }],
    ['with a first and a last day', { active_time_start: '2026-06-01', active_time_end: '2026-08-31' }],
    ['with an open end', { active_time_start: '2026-06-01' }],
    ['with an open start', { active_time_end: '2026-08-31' }],
    ['with a coupon given three times', { coupon_id: '2,1,2,2' }],
    ['with a minimum amount of three decimals', { active_door_type: 3, active_door: 12.345 }],
    ['with communities instead of machines', { active_range: 2, active_machine_id: '1,2' }],
  ])('%s', async (_, stored) => {
    const app = await edit(stored, { language })
    await app.tap('common.save')
    await app.see('tips.operateSuccess')
    // Sent fields are text, so 12.5 is expected as '12.5'. Spread last below, these entries
    // replace the defaults, for example '3' in place of door type '1'.
    const texts = Object.entries(stored).map(([name, value]) => [name, String(value)])
    expect(sent(app, 1)).toEqual([
      expect.objectContaining({ ...asRead, ...free, coupon_id: '1', type: '3', ...Object.fromEntries(texts) }),
    ])
  })

  it('for new users', async () => {
    const app = await edit({ type: 2, coupon_id: '3,3' }, { language })
    await app.tap('common.save')
    await app.see('tips.operateSuccess')
    expect(sent(app, 1)[0]).toMatchObject({ ...asRead, type: '2', coupon_id: '3,3' })
    // `storedGift` leaves out threshold and times unless the gift is for a purchase.
    expect(sent(app, 1)[0]).not.toHaveProperty('active_door_type')
  })
})

it("merges a colleague's changes with those of the user", async () => {
  const app = await edit({ active_machine_id: '43,44', active_limit: 2, coupon_id: '1,2' })
  await app.fill('pages.market.joinCount', '5')
  await app.tap('own.newUserGiftDetail.giftCoupon')
  await app.tap('C3')
  // The 3 counts coupons 1 and 2 from before as well as C3.
  await app.tap('确认(3)')
  // The colleague's change has to come after the form has loaded and before the save, or there
  // would be nothing to merge.
  Object.assign(app.world.activities[0]!, {
    active_door_type: 4,
    active_door: 3,
    active_time_end: '2099-08-31',
    active_machine_id: '44',
    coupon_id: '2',
  })
  await app.tap('common.save')
  await app.see('tips.operateSuccess')
  // The user's limit of 5 stays, while fields the user left alone take the colleague's values. For
  // the coupons both changes apply: from 1,2 the user added 3 and the colleague removed 1, which
  // gives 2,3.
  expect(sent(app, 1)[0]).toMatchObject({
    active_limit: '5',
    active_door_type: '4',
    active_door: '3',
    active_time_end: '2099-08-31',
    active_machine_id: '44',
    coupon_id: '2,3',
  })
})

it("requires another threshold if the stored one isn't offered", async () => {
  // Kind 2 is none of 1, 3 and 4, so `readGift` makes it 0. The least amount for kind 0 is
  // Infinity, which no amount reaches, so the user has to choose another threshold.
  const app = await edit({ active_door_type: 2, active_door: 2 })
  await app.tap('common.save')
  await app.see('pages.market.activityThresholdTip')
  await app.tap('pages.market.unThreshold')
  await app.tap('common.save')
  await app.see('tips.operateSuccess')
  // A single entry also proves that the first attempt to save sent nothing.
  expect(sent(app, 1).map(gift => [gift.active_door_type, gift.active_door])).toEqual([['1', '0']])
})

it.each([
  ['a promotion', 'as a gift', '/managementItem_12/payGift/payGiftDetail?active_id=7'],
  ['a gift', 'as a promotion', '/managementItem_12/salesPromotionAdd/salesPromotionAdd?active_id=7'],
] as const)("doesn't open %s %s", async (what, _, address) => {
  const isPromotion = what === 'a promotion'
  const stored = gift(isPromotion ? { type: 1, coupon_id: '', active_goods_id: '2' } : {})
  const app = await openApp(address, { activities: [stored], coupons })
  await app.see('own.list.retry')
  // Neither label of a saving button may show, because saving would write the fields of one kind
  // over an activity of the other.
  expect(['common.save', 'common.confirm'].some(app.shows)).toBe(false)
})

it('suggests the first day as the last day if the end is open', async () => {
  // A day in the next year lies ahead whenever the test runs.
  const start = `${new Date().getFullYear() + 1}-06-01`
  const app = await edit({ active_time_start: start })
  await app.tap('pages.market.unLimit') // the last day
  // Confirms without picking a day, so the suggested one is taken.
  await app.tap('common.confirm')
  await app.tap('common.save')
  await app.see('tips.operateSuccess')
  expect(sent(app, 1)[0]).toMatchObject({ active_time_start: start, active_time_end: start })
})

it.each([
  ['the minimum amount', { active_door_type: 3, active_door: null }, 'activityThresholdTip'],
  ['the kind of threshold', { active_door_type: null }, 'activityThresholdTip'],
  ['the number of times', { active_limit: null }, 'joinCountTip'],
  ['a coupon', { coupon: [] }, 'couponTip'],
])('requires %s if the server omits it', (_, lacks, tip) => {
  // `readGift` takes machines and coupons from the lists `detail` and `coupon`, not from the
  // joined ids, so the record needs them too. An omitted kind is null, which `Number` turns into
  // 0; that matches no threshold and is refused like an unknown kind.
  const stored = { ...gift(), active_title: 'Summer', detail: [43], goods: [], coupon: [coupons[0]!], ...lacks }
  const fault = giftFaults(readGift(stored as unknown as ActivityDetail), true).find(Boolean)
  expect(fault && fault.text.split('.').at(-1)).toBe(tip)
})

describe('the first error of a gift', () => {
  // Complete except for the times, whose count is still empty. Cases about machines and coupons
  // must therefore add `times('1')`, as the times are checked before them and their error would
  // come first.
  const sound = { ...blankGift(), title: 'Summer', targets: { range: 1, ids: [43] }, coupons: [coupons[0]!] }
  // Fills both amounts with the same text, since `leastOf` reads only the one that belongs to the
  // kind.
  const threshold = (kind: Threshold, typed = '') => ({ threshold: { kind, money: typed, pieces: typed } })
  const times = (count: string, isCounted = true) => ({ times: { isCounted, count, isDaily: true } })
  const { money, pieces } = thresholds
  it.each<[what: string, changed: Partial<GiftForm>, tip?: string]>([
    ['none if it is complete', times('1')],
    ['no name', { title: '' }, 'activityNameTip'],
    ['no minimum amount', threshold(money), 'activityThresholdTip'],
    ['a minimum amount of 0', threshold(money, '0.00'), 'activityThresholdTip'],
    ['a minimum of 0 pieces', threshold(pieces, '0'), 'activityThresholdTip'],
    ['none for a minimum of one piece', { ...threshold(pieces, '1'), ...times('2') }],
    ['no number of times', times(''), 'joinCountTip'],
    ['a limit of 0 times', times('0'), 'joinCountTip'],
    ['none if the number of times is unlimited', times('', false)],
    [
      'a last day before the first',
      { ...times('1'), days: { limited: true, first: '2026-06-02', last: '2026-06-01' } },
      'dateTip',
    ],
    ['no machine', { ...times('1'), targets: { range: 1, ids: [] } }, 'selectMachineTip'],
    ['no coupon', { ...times('1'), coupons: [] }, 'couponTip'],
  ])('%s', (_, changed, tip) => {
    // Each changed field replaces the whole field of `sound`. Checks that pass leave false in the
    // list, so `find(Boolean)` gives the first real error.
    const fault = giftFaults({ ...sound, ...changed }, true).find(Boolean)
    expect(fault ? fault.text.split('.').at(-1) : undefined).toBe(tip)
  })
  it("doesn't depend on threshold and times if the gift is for new users", () =>
    expect(giftFaults({ ...sound, ...threshold(money), ...times('') }, false).filter(Boolean)).toEqual([]))
})

// One long path through both features: the gift needs the coupon created first, and the coupon is
// ended only after the gift is gone.
it('creates a coupon and a gift that includes it, starts, pauses and deletes the gift, and ends the coupon', async () => {
  const app = await openApp('managementItem_12/coupon/coupon', { coupons: [], activities: [], machines })
  await app.tap('pages.market.createCoupon')
  await app.fill('pages.market.couponName', 'Two off')
  await app.fill('pages.market.discountLimit', '2')
  await app.tap('pages.market.unThreshold')
  const [today, nextYear] = [dayOf(), new Date().getFullYear() + 1]
  await app.tap(`结束时间：${today}`)
  await app.tap(String(nextYear))
  await app.tap('common.confirm')
  await app.fill('pages.market.issueTotalAmount', '30')
  await app.fill('pages.market.everyoneLimitRecive', '1')
  await app.tap('common.save')
  await app.at('managementItem_12/coupon/coupon')
  // `slice(4)` drops the year from today's date and keeps month and day, so the end is the same
  // day one year on.
  expect(app.sent('/new_admin/coupon/create')).toMatchObject({
    time_start: today,
    time_end: `${nextYear}${today.slice(4)}`,
  })

  await app.relaunch(lists.paid)
  await app.tap('pages.market.addNewActivity')
  await app.fill('pages.market.activityName', 'Thanks')
  await app.tap('满 件')
  // Pieces are whole numbers: the 2.5 typed here is expected as '2' in the request.
  await app.fill('pages.market.activityThreshold', '2.5')
  await app.tap('pages.market.foreverValid')
  await app.fill('pages.market.joinCount', '3')
  await app.tap('pages.market.activityMachine')
  await app.tap('M44')
  await app.tap('common.confirm')
  await app.tap('own.newUserGiftDetail.giftCoupon')
  await app.tap('Two off')
  await app.tap('确认(1)')
  // Gives the chosen coupon once more, so its id is expected twice.
  await app.tap('common.add')
  await createAgain(path, 'common.save')
  await app.at(lists.paid)
  // The coupon was created by this test, so its id is read from the world instead of being written
  // down.
  const [coupon_id] = app.world.coupons.map(coupon => String(coupon.coupon_id))
  // Looks at the last save, since there may be several by now. The id '0' stands for a gift that
  // doesn't exist yet.
  expect(sent(app, 1).at(-1)).toMatchObject({
    active_id: '0',
    active_door_type: '4',
    active_door: '2',
    active_limit: '3',
    active_day: '0',
    active_machine_id: '44',
    coupon_id: `${coupon_id},${coupon_id}`,
  })

  // Starting comes before pausing, and each round opens the gift's actions anew from the list.
  for (const [action, state] of [
    ['pages.advertisement.put', 2],
    ['pages.advertisement.pause', 4],
  ] as const) {
    await app.tap('Thanks')
    await app.tap(action)
    await app.see('tips.operateSuccess')
    expect(app.world.activities[0]).toMatchObject({ active_state: state })
  }
  await app.tap('Thanks')
  await app.tap('common.delete')
  await app.tap('common.confirm')
  await app.miss('Thanks')
  expect(app.world.activities).toEqual([])

  await app.relaunch('managementItem_12/coupon/coupon')
  await app.tap('Two off')
  await app.tap('pages.advertisement.end')
  await app.tap('common.confirm')
  await app.see('Two off 已结束')
})
