import { describe, expect, it, vi } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { aCoupon } from '../../../../stand-in/records/marketing'
import { aLevel, aRechargePlan, recharges } from '../../../../stand-in/records/members'
import { createAgain } from '../../../../tests/createAgain'

const list = 'managementItem_7/rechargeManagement/rechargeManagement'
const editor = 'managementItem_7/addRecharge/addRecharge'
const save = '/nomall/coupon/recharge_add'
const coupons = [1, 2, 3].map(coupon_id => aCoupon({ coupon_id, coupon_state: 2, coupon_title: `C${coupon_id}` }))
const levels = [aLevel({ level_id: 4, level_name: 'Silver' }), aLevel({ level_id: 5, level_name: 'Gold' })]

type Plan = Parameters<typeof aRechargePlan>[0]
const plan = (more: Plan = {}) =>
  aRechargePlan({ recharge_id: 7, recharge_title: 'Summer', recharge_money: 100, recharge_free: 10, ...more })

async function edit(stored: Plan = {}, setup: Setup = {}) {
  const app = await openApp(list, { rechargePlans: [plan(stored)], coupons, levels, ...setup })
  await app.tap('Summer')
  await app.tap('common.edit')
  await app.at(editor)
  await app.settled()
  return app
}

describe('the list', () => {
  const plans = [
    plan(),
    plan({ recharge_id: 8, recharge_title: 'Winter', recharge_state: 2 }),
    plan({ recharge_id: 9, recharge_title: 'Old summer', recharge_state: 3 }),
  ]
  const names = /Summer|Winter|Old summer/

  it('shows a plan even if its amount is invalid', async () => {
    const recharge_money = true as unknown as number
    const app = await openApp(list, { rechargePlans: [plan({ recharge_money })] })
    await app.see('Summer')
  })

  it('filters by state and name together', async () => {
    const bought = [70, 50].map(money => recharges.make({ recharge_id: 7, money }))
    const app = await openApp(list, { rechargePlans: plans, recharges: bought })
    await app.see('Summer 已启用 充值100.00到账110.00 累计充值次数：2 累计充值金额：120.00 Winter 已暂停')
    expect(app.rows(names)).toEqual(['Summer', 'Winter', 'Old summer'])
    await app.tap('pages.advertisement.paused')
    expect(app.rows(names)).toEqual(['Winter'])
    await app.fill('pages.refund.rechargePlanNameTip', 'SUMMER')
    await app.press('Enter')
    expect(app.rows(names)).toEqual([])
    await app.tap('pages.machine.enabled')
    expect(app.rows(names)).toEqual(['Summer'])
  })

  it.each([
    ['Summer', 'pages.advertisement.pause', 'pages.refund.rechargePlanTip', '7', '2'],
    ['Old summer', 'pages.machine.enable', 'pages.refund.rechargePlanTip1', '9', '1'],
    ['Winter', 'common.delete', 'pages.refund.rechargePlanTip2', '8', '-1'],
  ])('changes a plan after a confirmation (%s: %s)', async (name, action, question, recharge_id, recharge_state) => {
    const app = await openApp(list, { rechargePlans: plans })
    await app.tap(name)
    await app.tap(action)
    await app.see(question)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent('/nomall/coupon/recharge_status')).toMatchObject({ recharge_id, recharge_state })
    expect(app.requests('/nomall/coupon/recharge')).toHaveLength(3)
  })

  it("doesn't pause a plan that a colleague has deleted", async () => {
    const app = await openApp(list, { rechargePlans: plans })
    await app.tap('Summer')
    app.world.rechargePlans = plans.slice(1)
    await app.tap('pages.advertisement.pause')
    await app.see('own.request.gone')
    await expect.poll(() => app.rows(names)).toEqual(['Winter', 'Old summer'])
    expect(app.requests('/nomall/coupon/recharge_status')).toEqual([])
  })

  it('offers no changes without the right `rechargePlan`', async () => {
    const app = await openApp(list, { rechargePlans: plans, ...withRights(68) })
    await app.see('Summer')
    expect([app.canTap('Summer'), app.shows('common.addNew')]).toEqual([false, false])
    await app.relaunch(`/${editor}`)
    await app.see('pages.refund.giftBag')
    expect(app.shows('common.confirm')).toBe(false)
  })
})

describe('an unchanged plan is saved with', () => {
  it.each<[what: string, stored: object, sent: object]>([
    [
      'its amounts to the cent',
      { recharge_money: 100.1, recharge_free: 20.2 },
      { recharge_money: '100.1', recharge_free: '20.2' },
    ],
    [
      'its amounts if they were stored as texts, even with fractions of a cent',
      { recharge_money: '33.335', recharge_free: '0.00' },
      { recharge_money: '33.335', recharge_free: '0' },
    ],
    ['a bonus of 0 if none was stored', { recharge_free: '' }, { recharge_free: '0' }],
    ['its level', { recharge_level_id: 5 }, { card_id: '5', coupon_id: '' }],
    ['its level, even one that is no longer listed', { recharge_level_id: 6 }, { card_id: '6' }],
    ['its coupons in their order, with duplicates', { recharge_coupon_id: '3,1,3,2' }, { coupon_id: '3,1,3,2' }],
    ['its coupons, even one that no longer exists', { recharge_coupon_id: '3,9,1' }, { coupon_id: '3,9,1' }],
    ['no coupons if 0 was stored', { recharge_coupon_id: '0' }, { card_id: '0', coupon_id: '' }],
  ])('%s', async (_, stored, sent) => {
    const app = await edit(stored)
    await app.tap('common.confirm')
    await app.at(list)
    expect(app.sent(save)).toMatchObject({ agent_id: '7', recharge_id: '7', recharge_title: 'Summer', ...sent })
  })

  it.each([
    ['refused', () => ({ state: 2 })],
    ['empty', () => ({ state: 0 })],
    ['lost', () => Promise.reject(new TypeError('lost'))],
  ])('its level if the list of levels is %s', async (_, reply) => {
    const app = await edit({ recharge_level_id: 5 }, { replies: { '/nomall/coupon/card_list': reply } })
    await app.tap('common.confirm')
    await app.at(list)
    expect(app.sent(save)).toMatchObject({ card_id: '5' })
  })
})

it('shows a level that is no longer listed by its number, until the user chooses another', async () => {
  const app = await edit({ recharge_level_id: 6 })
  await app.see('6号')
  await app.tap('own.vipDetail.memberLevel')
  await app.tap('Gold')
  await app.tap('common.confirm')
  await app.see('Gold')
  await app.tap('common.confirm')
  await app.at(list)
  expect(app.sent(save)).toMatchObject({ card_id: '5' })
})

it('suggests the first level when the user adds one', async () => {
  const app = await edit()
  await app.tap('pages.refund.rechargeReceiveVIP')
  await app.see('Silver')
  await app.tap('common.confirm')
  await app.at(list)
  expect(app.sent(save)).toMatchObject({ card_id: '4' })
  expect(app.sent('/nomall/coupon/card_list')).toMatchObject({ state: '1' })
})

it("doesn't let the user add a level to a plan if the levels failed to load", async () => {
  const app = await edit({}, { replies: { '/nomall/coupon/card_list': () => ({ state: 2 }) } })
  await app.tap('pages.refund.rechargeReceiveVIP')
  await app.tap('common.confirm')
  await app.see('请选择会员等级')
  expect(app.requests(save)).toEqual([])
})

it('shows an invalid stored amount, but refuses to save it', async () => {
  const app = await openApp(list, { rechargePlans: [plan({ recharge_money: '1,000' } as object)] })
  await app.see('充值1,000到账–')
  await app.tap('Summer')
  await app.tap('common.edit')
  await app.at(editor)
  expect(app.value('pages.statistics.rechargeAmount')).toBe('1,000')
  await app.tap('common.confirm')
  await app.see('不是数字')
  expect(app.sent(save)).toBeUndefined()
})

it('stores the amount that was confirmed last, if an earlier typo is still unsent', async () => {
  const app = await edit()
  await app.fill('pages.market.amountReceived', '1100')
  const late = await app.comeBackDuring('/nomall/coupon/recharge', () => app.tap('common.confirm'))
  expect(app.value('pages.market.amountReceived')).toBe('110.00')
  vi.spyOn(performance, 'now').mockReturnValue(performance.now() + 1000) // no double tap
  await app.tap('common.confirm')
  await app.at(list)
  vi.restoreAllMocks()
  late.reply()
  await app.settled()
  expect(app.requests(save).map(({ fields }) => fields.recharge_free)).toEqual(['10'])
})

it('ignores stale values in the address', async () => {
  const old = JSON.stringify(plan({ recharge_free: 90 }))
  const app = await openApp(`/${editor}?recharge_item=${old}`, { rechargePlans: [plan()] })
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.sent(save)).toMatchObject({ recharge_free: '10' })
})

it("doesn't restore a coupon that a colleague has removed while the user was adding another", async () => {
  const app = await edit({ recharge_coupon_id: '1,2' })
  await app.tap('pages.refund.selectCoupon')
  await app.tap('C3')
  await app.tap('确认(3)')
  app.world.rechargePlans[0]!.recharge_coupon_id = '2'
  await app.tap('common.confirm')
  await app.at(list)
  expect(app.sent(save)).toMatchObject({ coupon_id: '2,3' })
})

it('saves a plan without coupons only if their switch is off', async () => {
  const app = await edit({ recharge_coupon_id: '1' })
  await app.tap('删除：C1')
  await app.tap('common.confirm')
  await app.see('own.newUserGiftDetail.couponTip')
  expect(app.requests(save)).toEqual([])
  await app.tap('pages.refund.rechargeReceiveCoupon')
  await app.tap('common.confirm')
  await app.at(list)
  expect(app.sent(save)).toMatchObject({ coupon_id: '' })
})

it('hides the choice of coupons until the stored ones have loaded, and offers a retry', async () => {
  const app = await openApp(list, { rechargePlans: [plan({ recharge_coupon_id: '3' })], coupons })
  const late = app.hold('/nomall/Coupon/index')
  await app.tap('Summer')
  await app.tap('common.edit')
  await app.see('pages.refund.giftBag')
  expect(app.shows('pages.refund.selectCoupon')).toBe(false)
  late.lose()
  await app.tap('own.list.retry')
  await app.see('C3')
  await app.tap('common.confirm')
  await app.at(list)
  expect(app.sent(save)).toMatchObject({ coupon_id: '3' })
})

it('reports what a new plan lacks, and creates it with a level and coupons', async () => {
  const app = await openApp(list, { rechargePlans: [], coupons, levels })
  await app.tap('common.addNew')
  for (const [field, text, fault] of [
    ['pages.goods.name', 'Autumn', 'pages.refund.rechargePlanNameTip'],
    ['pages.statistics.rechargeAmount', '0.01', 'pages.refund.rechargePlanTip3'],
    ['pages.statistics.rechargeAmount', '1.2.3', '充值金额不小于0.02元'],
    ['pages.statistics.rechargeAmount', '120.3', '不是数字'],
    ['pages.market.amountReceived', '100', 'pages.market.amountReceivedTip'],
    ['pages.market.amountReceived', '140,5', 'pages.refund.rechargePlanTip4'],
  ] as const) {
    await app.tap('common.confirm')
    await app.see(fault)
    await app.fill(field, text)
  }
  await app.tap('pages.refund.rechargeReceiveVIP')
  await app.tap('own.vipDetail.memberLevel')
  await app.tap('Gold')
  await app.tap('common.confirm')
  await app.tap('pages.refund.rechargeReceiveCoupon')
  await app.tap('common.confirm')
  await app.see('own.newUserGiftDetail.couponTip')
  await app.tap('pages.refund.selectCoupon')
  await app.tap('C2')
  await app.tap('确认(1)')
  await app.at(editor)
  await app.tap('common.add')
  await createAgain(save)
  await app.at(list)
  await app.see('充值120.30到账140.50')
  expect(app.sent(save)).toMatchObject({
    recharge_id: '0',
    recharge_title: 'Autumn',
    recharge_money: '120.3',
    recharge_free: '20.2',
    card_id: '5',
    coupon_id: '2,2',
  })
})
