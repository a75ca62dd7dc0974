/*
 * Tests how coupons are created, edited and restocked. The first part calls `couponFaults` and
 * `newCoupon` directly, with variations of one valid form, and then creates a coupon on the page.
 * The rest edits stored coupons through the app, where `app.world` holds the server's data: a test
 * changes it midway to act as a colleague, and reads the requests to see what was saved. Lost
 * replies and incomplete records are tried too, since a top-up must not happen twice unnoticed and
 * a missing number must not be saved as a real one.
 */
import { describe, expect, it, vi } from 'vitest'
import { openApp, type Setup } from '@kit'
import { dayOf } from '@/domain/dates'
import type { World } from '../../../../stand-in/world'
import { aCoupon } from '../../../../stand-in/records/marketing'
import { createAgain } from '../../../../tests/createAgain'
import { blankCoupon, couponFaults, newCoupon, type CouponForm } from './couponForm'

const list = 'managementItem_12/coupon/coupon'
const editor = 'managementItem_12/couponAdd/couponAdd'
const update = '/new_admin/coupon/update'

/**
 * This form passes all checks, and each case overrides only what it is about. Its period stays
 * blank, which means today.
 */
const filled = {
  ...blankCoupon(),
  title: 'Two off',
  off: '2.00',
  threshold: '10.00',
  total: '100',
  limit: { isLimited: true, count: '1' },
}
const today = dayOf()
/**
 * The first and last day are equal, which is the shortest period that is valid.
 */
const period = { first: '2026-06-01', last: '2026-06-01' }

describe('a new coupon', () => {
  it.each<[what: string, changed: Partial<CouponForm>, at: string | undefined]>([
    ['is valid if complete', {}, undefined],
    ['needs a name', { title: '' }, 'title'],
    ['must take something off', { off: '0.00' }, 'off'],
    ['needs the amount of its threshold', { threshold: '' }, 'threshold'],
    ["can't take off more than the threshold", { threshold: '1.99' }, 'threshold'],
    ['can take off as much as the threshold', { threshold: '2.00' }, undefined],
    ['can be without a threshold', { hasThreshold: false, threshold: '' }, undefined],
    ['can be without a threshold, whatever was typed before', { hasThreshold: false, threshold: '1.00' }, undefined],
    ['can be valid for a single day', { period }, undefined],
    ["can't end before it begins", { period: { ...period, last: '2026-05-31' } }, 'period'],
    ["can't be valid for 0 days", { afterReceipt: true, days: '0' }, 'period'],
    ['needs a total of at least 1', { total: '0' }, 'total'],
    ['must allow at least one per person', { limit: { isLimited: true, count: '0' } }, 'limit'],
    ['needs no limit', { limit: { isLimited: false, count: '' } }, undefined],
  ])('%s', (_, changed, at) => {
    // A check that passes leaves false in the list, so the first truthy item is the topmost error
    // on the page. A threshold of '1.99' with '2.00' off fails because 1.99 is less than 2, while
    // '2.00' passes.
    const fault = couponFaults({ ...filled, ...changed }).find(Boolean)
    expect(fault ? fault.at : undefined).toBe(at)
  })

  // This is what `filled` turns into: the amounts become numbers, and the blank period becomes
  // today for both ends.
  const sent = {
    title: 'Two off',
    online: 0,
    cycle: 0,
    time_start: today,
    time_end: today,
    door: 10,
    discount: 2,
    num: 100,
    limit: 1,
  }
  // A value typed for an option that is switched off must not reach the server. So `days: '7'`
  // without `afterReceipt` still sends a `cycle` of 0, and a count of '1' without a limit sends 0.
  it.each<[changed: Partial<CouponForm>, sends: object]>([
    [{}, {}],
    [
      { afterReceipt: true, days: '7' },
      { cycle: 7, time_start: '0000-00-00', time_end: '0000-00-00' },
    ],
    [{ days: '7', isOffline: true }, { online: 1 }],
    [
      { hasThreshold: false, limit: { isLimited: false, count: '1' } },
      { door: 0, limit: 0 },
    ],
  ])('is sent with only the values that apply: %j', (changed, sends) =>
    expect(newCoupon({ ...filled, ...changed })).toEqual({ ...sent, ...sends }),
  )

  it('is valid from today, even if its page was opened yesterday', () => {
    // The form is made before the clock jumps, like a page that stays open overnight. Its empty
    // days must be resolved when it is sent, not when it is created.
    const form = blankCoupon()
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2099-06-01T08:00') })
    expect(newCoupon(form)).toMatchObject({ time_start: '2099-06-01', time_end: '2099-06-01' })
    // The empty first day counts as today, here 2099-06-01, so a period that lasts until
    // 2099-05-31 ends before it begins.
    const yesterday = { first: '', last: '2099-05-31' }
    expect(couponFaults({ ...filled, period: yesterday }).find(Boolean)).toMatchObject({ at: 'period' })
  })

  it('is created on the page', async () => {
    const app = await openApp(list, { coupons: [] })
    await app.tap('pages.market.createCoupon')
    await app.fill('pages.market.couponName', 'Two off')
    await app.tap('pages.market.offline')
    for (const words of ['pages.market.reduce', 'own.coupon.orderFrom', 'own.coupon.atMost'] as const)
      await app.see(words)
    // A comma is accepted as the decimal point, and 2.5 is sent.
    await app.fill('pages.market.discountLimit', '2,5')
    await app.fill('pages.market.useThreshold', '20')
    await app.tap('领取后n天内有效')
    // This is less than one day, so the first save must stop at the tip for the validity.
    await app.fill('pages.market.validity', '0.5')
    await app.fill('pages.market.issueTotalAmount', '30')
    await app.fill('pages.market.everyoneLimitRecive', '2')
    await app.tap('common.save')
    await app.see('pages.market.validWithinDaysTip')
    // The fraction is dropped: '3.5' becomes 3 days, both in the list and in the request.
    await app.fill('pages.market.validity', '3.5')
    await createAgain('/new_admin/coupon/create', 'common.save')
    await app.see('tips.setSuccess')
    await app.at(list)
    await app.see('3 days from receipt')
    await app.see('线下 · save 2.5 from 20')
    // The two dates are zeros because the validity counts from receipt, and `cycle` carries the
    // days instead.
    expect(app.sent('/new_admin/coupon/create')).toMatchObject({
      title: 'Two off',
      online: '1',
      cycle: '3',
      time_start: '0000-00-00',
      time_end: '0000-00-00',
      door: '20',
      discount: '2.5',
      num: '30',
      limit: '2',
    })
  })
})

describe('an existing coupon', () => {
  // Opens the editor directly at coupon 7. `stored` changes fields of the server's record, while
  // `setup` comes last and can replace the replies or even the whole list.
  const edit = (stored = {}, setup: Setup & Partial<World> = {}) =>
    openApp(`/${editor}?coupon_id=7&received=0`, {
      coupons: [aCoupon({ coupon_id: 7, coupon_title: 'C7', ...stored })],
      ...setup,
    })
  // Saving an existing coupon takes two taps, since the editor asks before it sends anything.
  const save = async (app: Awaited<ReturnType<typeof edit>>) => {
    await app.tap('common.save')
    await app.tap('common.confirm')
  }

  // A limit of 0 is how no limit is stored, so both kinds of coupon must come back as they were.
  it.each([0, 3])('stays the same if it is saved unchanged, with a limit of %i', async coupon_limit => {
    const app = await edit({ coupon_limit })
    await app.see('pages.market.addNum')
    await save(app)
    await app.see('tips.setSuccess')
    // `num` is what is added to the total and not the total itself, so an unchanged form sends it
    // empty.
    expect(app.sent(update)).toMatchObject({ id: '7', title: 'C7', num: '', limit: String(coupon_limit) })
  })

  it("is topped up, and keeps the user's new limit if a colleague removes the old one", async () => {
    const app = await openApp(list, { coupons: [aCoupon({ coupon_id: 7, coupon_title: 'C7', coupon_limit: 3 })] })
    await app.tap('C7')
    await app.tap('common.edit')
    await app.see('pages.market.addNum')
    await app.fill('pages.market.everyoneLimitRecive', '5')
    await app.fill('pages.market.addNum', '50')
    // The record changes after the editor has loaded it. The save must send the colleague's title
    // 'Winter', which the user never touched, together with the user's own '5' and '50', so
    // untouched fields have to come from a fresh copy.
    Object.assign(app.world.coupons[0]!, { coupon_title: 'Winter', coupon_limit: 0 })
    await save(app)
    await app.see('tips.setSuccess')
    expect(app.sent(update)).toMatchObject({ title: 'Winter', num: '50', limit: '5' })
  })

  it("can't be saved without a name", async () => {
    const app = await edit({ coupon_title: '' })
    await app.tap('common.save')
    await app.see('pages.market.couponNameTip')
    await expect.poll(() => document.activeElement!.ariaInvalid).toBe('true') // the error is at its field
    await app.fill('pages.market.couponName', 'Two off')
    await save(app)
    await app.see('tips.setSuccess')
    // The refused save has sent nothing, so there is a single request, with the new name.
    expect(app.requests(update).map(({ fields }) => fields.title)).toEqual(['Two off'])
  })

  it('is topped up again after a lost reply only if the user confirms it', async () => {
    const app = await edit()
    // A top-up of less than 1 is refused, although an empty one is fine.
    await app.fill('pages.market.addNum', '0.5')
    await app.tap('common.save')
    await app.see('pages.market.addNumTip')
    await app.fill('pages.market.addNum', '50')
    const late = app.hold(update)
    await save(app)
    late.lose()
    // The 50 may have been added already, and sending them again could add 100 in all. So the next
    // save asks about this first, and cancelling leaves it at one request.
    await app.see('own.request.unknownNew')
    await app.tap('common.save')
    await app.see('own.request.makeAgain')
    await app.tap('common.cancel')
    expect(app.requests(update)).toHaveLength(1)
    // Emptying the field gives up the top-up, and the second request carries '' as `num`.
    await app.fill('pages.market.addNum', '')
    await save(app)
    await app.see('tips.setSuccess')
    expect(app.requests(update).map(({ fields }) => fields.num)).toEqual(['50', ''])
  })

  it('gets a new stock after a question that names the current one', async () => {
    const summer = { coupon_time_start: '2026-06-01', coupon_time_end: '2026-08-31' }
    const app = await openApp(list, {
      coupons: [aCoupon({ coupon_id: 7, coupon_title: 'C7', coupon_stock: 8, ...summer }), aCoupon({ coupon_id: 8 })],
    })
    await app.tap('C7')
    await app.tap('own.pageTitles.couponStock')
    await app.see('有效期： 2026-06-01至2026-08-31 剩余库存： 8张')
    await app.tap('own.numberBox.less')
    app.world.coupons[0]!.coupon_stock = 5 // three were given out meanwhile
    await app.tap('common.save')
    // The user lowered the 8 on the screen to 7. The question must name the fresh stock of 5, and
    // the save sets the stock to 7 instead of taking one from 5.
    await app.see('是否确认将剩余库存由5调整为7？')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.world.coupons[0]).toMatchObject({ coupon_stock: 7 })
  })

  it("can't be saved if it failed to load", async () => {
    const app = await edit({}, { replies: { '/new_admin/coupon/info': () => ({ state: 0 }) } })
    await app.see('own.list.retry')
    // Without a loaded record the form has nothing true to show, and saving it could overwrite the
    // coupon with blanks.
    expect(app.shows('common.save')).toBe(false)
  })

  it('needs a limit if the server omits it', async () => {
    // The reply holds a title and nothing else. If the missing limit were read as 0, the save
    // would make the coupon unlimited.
    const app = await edit(
      {},
      { replies: { '/new_admin/coupon/info': () => ({ state: 1, data: { list: { coupon_title: 'C7' } } }) } },
    )
    await app.tap('common.save')
    await app.see('pages.market.everyoneLimitReciveTip')
  })

  it('needs a stock if the server omits it', async () => {
    const stock = '/nomall/Coupon/index'
    const app = await openApp('/managementItem_12/coupon/couponStock?coupon_id=7', {
      replies: { [stock]: () => ({ state: 1, data: { list: { coupon_title: 'C7', coupon_stock: null } } }) },
    })
    // An unknown stock appears as a dash and can't be saved as it is. One tap on the plus button
    // then starts it at 1.
    await app.see('–张')
    expect(app.canTap('common.save')).toBe(false)
    await app.tap('own.numberBox.more')
    await save(app)
    await app.see('tips.operateSuccess')
    expect(app.sent(stock)).toMatchObject({ coupon_stock: '1' })
  })

  it('keeps its stock if the reload before a save omits it', async () => {
    const stock = '/nomall/Coupon/index'
    const app = await openApp('/managementItem_12/coupon/couponStock?coupon_id=7', {
      coupons: [aCoupon({ coupon_id: 7, coupon_cycle: 7, coupon_stock: 8 })],
    })
    await app.see('领取后7天内有效')
    // Loads and saves go to the same address and differ in `req_type`. The page has loaded by now,
    // so this reply answers the reload that precedes the save, and its missing stock must stop the
    // save.
    app.hold(stock).reply({ state: 1, data: { list: { coupon_title: 'C7', coupon_stock: null } } })
    await app.tap('common.save')
    await app.see('own.request.notSaved')
    expect(app.requests(stock).map(({ fields }) => fields.req_type)).toEqual(['2', '2']) // two loads, no save
  })
})
