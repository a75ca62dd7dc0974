/*
 * Tests the list of coupons in its two uses, as a picker that a caller waits for and as the
 * operator's list with actions. For the picker, `ask` opens the app on a different page, calls
 * `pickCoupons` and hands back a promise of the chosen ids, which settles when the user confirms
 * or goes back. For the list, `open` starts with an online, an offline and an ended coupon, and
 * the tests compare what is offered with the coupon's state and the account's rights.
 */
import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { pickCoupons, type GivenCoupon } from '@/shared/coupons/pickCoupons'
import { aCoupon } from '../../../../stand-in/records/marketing'
import { scanCode } from '../../../../tests/scanCode'

const page = 'managementItem_12/coupon/coupon'
/**
 * The tests use four states: 1 isn't put out yet, 2 is running, 4 is paused and 5 has ended.
 */
const coupon = (coupon_id: number, coupon_state = 2) =>
  aCoupon({ coupon_id, coupon_state, coupon_title: `C${coupon_id}` })
const given = (...ids: number[]): GivenCoupon[] => ids.map(id => ({ coupon_id: id, coupon_title: `C${id}` }))
const titles = /C\d+/

/** Lets the user choose coupons. 25 are running, of which 20 load at first. */
async function ask(chosen: GivenCoupon[], setup: Setup = {}) {
  const coupons = [coupon(90, 5), coupon(91, 1), ...Array.from({ length: 25 }, (_, n) => coupon(n + 1))]
  const app = await openApp('profile/bank/bank', { coupons, ...setup })
  const answer = pickCoupons({ chosen })
  await app.at(page)
  await app.settled()
  // The promise is returned inside an object. Returned bare from an async function, it would make
  // the caller wait for the user's choice before the test could make it.
  return { app, ids: answer.then(them => them?.map(one => one.coupon_id)) }
}

describe('choosing coupons returns', () => {
  it('those chosen before, in their order, then the new ones', async () => {
    const { app, ids } = await ask(given(25, 2, 90, 2, 1)) // 25 and 90 aren't visible
    expect(app.marked(titles)).toEqual(['C1', 'C2'])
    expect(app.shows('选定： 2张')).toBe(true)
    await app.tap('C4')
    await app.fill('pages.market.couponNameTip', '3')
    await app.press('Enter')
    await app.miss('C4')
    await app.tap('C3')
    await app.tap('确认(7)')
    // The 7 are the five from before, where 2 counts twice, and the two new ones. The old ones
    // keep their order and their duplicate, while the new ones don't follow the taps, since C4 was
    // tapped before C3.
    expect(await ids).toEqual([25, 2, 90, 2, 1, 3, 4])
    await app.at('profile/bank/bank')
  })

  it('an empty list if the user has deselected all', async () => {
    // Coupon 2 was chosen twice, but a single tap removes both.
    const { app, ids } = await ask(given(2, 1, 2))
    await app.tap('C2')
    await app.tap('C1')
    await app.tap('common.confirm')
    expect(await ids).toEqual([])
  })

  it('15 at most, including duplicates, and nothing if the user goes back', async () => {
    // Fourteen times C1, with C2 and C3, makes 16, which is one too many.
    const { app, ids } = await ask(given(...Array<number>(14).fill(1)))
    await app.tap('C2')
    await app.tap('C3')
    await app.tap('确认(16)')
    await app.see('最多只能选择15张优惠券')
    await app.at(page)
    await app.back()
    // Going back gives undefined, so a caller can tell it from an empty list, which means that the
    // user wants no coupons.
    expect(await ids).toBeUndefined()
  })
})

it('choosing coupons begins with the running ones, and keeps the selection on other tabs', async () => {
  const { app, ids } = await ask([])
  expect(app.shows('C91')).toBe(false)
  await app.tap('C1')
  await app.tap('pages.advertisement.notPut')
  expect(app.rows(titles)).toEqual(['C91'])
  await app.tap('common.all')
  await app.see('C90')
  await app.tap('C90')
  await app.tap('确认(2)')
  expect(await ids).toEqual([90, 1])
})

describe('the list of coupons', () => {
  // The numbers fit together: 10 used of 40 is a rate of 25 percent.
  const online = aCoupon({
    coupon_id: 1,
    coupon_state: 2,
    coupon_title: 'C1',
    coupon_code: 'YHQ1',
    coupon_cycle: 7,
    coupon_money: 68.5,
    coupon_num: 40,
    coupon_stock_use: 10,
    coupon_stock_rate: 25,
  })
  const offline = aCoupon({ coupon_id: 2, coupon_state: 4, coupon_title: 'C2', coupon_online: 1, coupon_stock: 2 })
  const over = coupon(3, 5)
  const open = (setup: object = {}) => openApp(page, { coupons: [online, offline, over], ...setup })

  // Rights: 71 edits coupons, 72 ends them, 68 only opens the list.
  it.each([
    [
      'C1',
      [71, 72],
      ['common.edit', 'own.pageTitles.couponStock', 'pages.market.createQrCode', 'pages.advertisement.end'],
    ],
    ['C2', [71], ['common.edit', 'own.pageTitles.couponStock', 'common.download']],
    ['C2', [72], ['pages.advertisement.end']],
    ['C3', [71, 72], ['common.edit', 'own.pageTitles.couponStock', 'pages.market.createQrCode']],
  ])('offers only possible and permitted actions for %s, with the rights %j', async (title, rights, offers) => {
    const app = await open(withRights(...rights))
    await app.tap(title)
    // What is offered depends on the coupon as well as on the rights. The QR code is for online
    // coupons, the download for offline ones, and C3 can't be ended again even with the right 72.
    const all = [
      'common.edit',
      'own.pageTitles.couponStock',
      'pages.market.createQrCode',
      'common.download',
      'pages.advertisement.end',
    ]
    expect(all.filter(app.canTap)).toEqual(offers)
    // Neither 71 nor 72 includes the right to create a coupon.
    expect(app.canTap('pages.market.createCoupon')).toBe(false)
  })

  it('shows how much each was used, and offers no actions without a right to one', async () => {
    const app = await open(withRights(68))
    await app.see('累计订单金额： 68.50 有效期： 7 days from receipt 总量： 40张 已使用： 10张 使用率： 25.00%')
    expect(app.sent('/new_admin/coupon/list')).toMatchObject({ page: '2' }) // an empty page ends the list
    // A row without a permitted action can't be tapped at all.
    expect(app.canTap('C1')).toBe(false)
  })

  it('shows the QR code of an online coupon, and copies a link to the codes of an offline one', async () => {
    const copied: string[] = []
    // `push` returns the new length, which is never 0 here, so this stores the link and reports
    // success in one step.
    const app = await open({ phone: { copy: async (text: string) => Boolean(copied.push(text)) } })
    await app.tap('C1')
    await app.tap('pages.market.createQrCode')
    await app.see('pages.market.saveToLoacl')
    // Reads the picture back, to show that it contains the `coupon_code` of C1.
    expect(await scanCode()).toBe('YHQ1')
    await app.press('Escape')
    await app.tap('C2')
    await app.tap('common.download')
    await app.tap('common.copy')
    await app.see('tips.copySuccess')
    // C2 has a stock of 2, and the text behind the copied link names its code twice.
    expect((await (await fetch(copied[0]!)).text()).match(/YHQ2/g)).toHaveLength(2)
  })

  it("reports why a coupon can't be ended, and still lists an ended one", async () => {
    const app = await open()
    const end = async () => {
      await app.tap('C1')
      await app.tap('pages.advertisement.end')
      await app.see('own.coupon.end')
      await app.tap('common.confirm')
    }
    // Only the next request gets this refusal, so the second call of `end` reaches the usual reply
    // and succeeds.
    app.hold('/new_admin/coupon/cope').reply({ state: 0, msg: 'in use' })
    await end()
    await app.see('in use')
    expect(app.world.coupons[0]).toMatchObject({ coupon_state: 2 })
    await end()
    await app.see('tips.operateSuccess')
    await app.tap('pages.advertisement.alreadyPut')
    await app.miss('C1')
    await app.tap('pages.advertisement.paused')
    await app.see('C2 已暂停')
    await app.tap('common.all')
    await app.see('C1 已结束')
  })
})
