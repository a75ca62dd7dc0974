import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { dayOf } from '@/domain/dates'
import type { PagePath } from '@/navigation/pages'
import { adjustments, aLevel, aMember } from '../../../../stand-in/records/members'
import { accountOf } from '../../../../stand-in/world'

const save = '/nomall/coupon/log_add'
const detail = '/nomall/coupon/user_detail'
const levels = [aLevel({ level_id: 4, level_name: 'Silver' }), aLevel({ level_id: 5, level_name: 'Gold' })]
const today = dayOf()
const page = '/managementItem_7/userDetail/vipDetail?user_id=5002'
const member = (level_id: number, level_end = '0000-00-00') =>
  aMember({ user_id: 5002, name: 'Ann', level_id, level_end, create_date: '2025-01-01 08:00:00' })
const gold = member(5, '2030-06-30')

describe('the level of a member', () => {
  it.each<[what: string, who: typeof gold, taps: string[], question: string, sent: object]>([
    [
      'changes, and keeps its dates',
      gold,
      ['own.vipDetail.memberLevel', 'Silver', 'common.confirm'],
      'Gold · 2030-06-30 → Silver · 2030-06-30',
      { log_before: '5', log_after: '4', log_time_before: '2025-01-01', log_time_after: '2030-06-30' },
    ],
    [
      'can be unlimited',
      gold,
      ['pages.market.foreverValid'],
      'Gold · 2030-06-30 → Gold · 永久有效',
      { log_after: '5', log_time_after: '0000-00-00' },
    ],
    [
      'ends today by default when the user limits it',
      member(4),
      ['pages.market.foreverValid'],
      `Silver · 永久有效 → Silver · ${today}`,
      { log_time_before: today, log_time_after: today },
    ],
    ['becomes none if it no longer exists', member(9), [], '→ 无等级', { log_before: '9', log_after: '0' }],
  ])('%s', async (_, who, taps, question, sent) => {
    const app = await openApp(page, { levels, members: [who] })
    await app.see('Ann')
    for (const text of taps) await app.tap(text)
    await app.tap('common.confirm')
    await app.see('own.vipDetail.reasonTip')
    await app.fill('own.vipDetail.reason', 'Birthday')
    await app.tap('common.confirm')
    await app.see(question)
    await app.tap('common.confirm')
    await app.see('tips.changeSuccess')
    expect(app.requests(save)).toHaveLength(1)
    expect(app.sent(save)).toMatchObject({
      agent_id: '7',
      user_id: '5002',
      type: '1',
      log_remark: 'Birthday',
      ...sent,
    })
    expect(app.sent('/nomall/coupon/card_list')).toMatchObject({ state: '0' })
  })

  it('can be kept or removed if the server returns no levels', async () => {
    const known = {
      [detail]: () => ({
        state: 1,
        data: { list: { uid: 5002, balance: 0, name: 'Ann', card_level_id: 5, card_name: 'Gold' } },
      }),
    }
    const app = await openApp(page, { replies: { ...known, '/nomall/coupon/card_list': () => ({ state: 0 }) } })
    await app.fill('own.vipDetail.reason', 'Birthday')
    await app.tap('common.confirm')
    await app.see(`Gold · ${today} → Gold · ${today}`)
    await app.tap('common.cancel')
    await app.tap('own.vipDetail.memberLevel')
    await app.tap('own.vipDetail.noLevel')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    await app.tap('common.confirm')
    expect(app.sent(save)).toMatchObject({ log_before: '5', log_after: '0' })
  })

  it('is up to date in the question if a colleague has changed it', async () => {
    const app = await openApp(page, { levels, members: [gold] })
    await app.see('2030-06-30')
    await app.fill('own.vipDetail.reason', 'Birthday')
    await app.tap('pages.market.foreverValid')
    app.world.members = [member(4, '2031-01-31')]
    await app.tap('common.confirm')
    await app.see('Silver · 2031-01-31 → Silver · 永久有效')
  })

  it('stays if the levels fail to load', async () => {
    const lost = () => Promise.reject(new TypeError('lost'))
    const app = await openApp(page, { levels, members: [gold], replies: { '/nomall/coupon/card_list': lost } })
    await app.see('tips.loadFail')
    await app.fill('own.vipDetail.reason', 'Birthday')
    await app.tap('common.confirm')
    await app.see('Gold · 2030-06-30 → Gold · 2030-06-30')
    await app.tap('common.confirm')
    expect(app.sent(save)).toMatchObject({ log_before: '5', log_after: '5' })
  })
})

describe('the balance of a member', () => {
  const balance = '/managementItem_7/userDetail/balanceDetail?user_id=5002'
  const typed = async (amount: string | undefined) => {
    const app = await openApp(balance)
    if (amount !== undefined) await app.fill('own.balanceDetail.newBalance', amount)
    await app.fill('own.vipDetail.reason', 'Stuck can')
    await app.tap('common.confirm')
    return app
  }

  it.each([
    [undefined, '0', '0.00'],
    ['12,3', '12.30', '12.30'],
    ['', '0', '0.00'],
  ])('becomes the typed amount, or 0 without one: %j', async (amount, log_after, shown) => {
    const app = await typed(amount)
    await app.see(`是否确认将余额由37.50调整为${shown}？`)
    await app.tap('common.confirm')
    await app.see('tips.changeSuccess')
    expect(app.sent(save)).toMatchObject({ type: '2', log_before: '37.5', log_after, log_remark: 'Stuck can' })
    expect(app.sent(save)).not.toHaveProperty('log_time_before')
    await app.relaunch(balance)
    await app.see(`当前余额 ${shown}`)
  })

  it.each([
    ['1.2.3', '不是数字'],
    ['-1', 'own.balanceDetail.newBalanceTip1'],
  ])("can't be %s", async (amount, fault) => {
    const app = await typed(amount)
    await app.see(fault)
    expect([app.shows('common.cancel'), app.requests(save).length]).toEqual([false, 0])
  })

  it("appears in the question as stored if it isn't a plain number", async () => {
    const list = { uid: 5002, balance: '1,234' }
    const app = await openApp(balance, { replies: { [detail]: () => ({ state: 1, data: { list } }) } })
    await app.fill('own.vipDetail.reason', 'Stuck can')
    await app.tap('common.confirm')
    await app.see('是否确认将余额由1,234调整为0.00？')
  })

  it("isn't taken for 0 if the server omits it", async () => {
    const app = await openApp(balance, { replies: { [detail]: () => ({ state: 1, data: { list: { uid: 5002 } } }) } })
    await app.see('tips.loadFail')
    expect(app.shows('common.confirm')).toBe(false)
  })

  it('is reloaded before the question, and stays unchanged if that fails', async () => {
    const app = await openApp(balance)
    await app.fill('own.balanceDetail.newBalance', '40')
    await app.tap('common.confirm')
    await app.see('own.vipDetail.reasonTip')
    await app.fill('own.vipDetail.reason', 'Stuck can')
    app.world.members.find(({ user_id }) => user_id === 5002)!.balance = 137.5
    await app.tap('common.confirm')
    await app.see('是否确认将余额由137.50调整为40.00？')
    await app.tap('common.cancel')
    await app.see('137.50')
    app.hold(detail).lose()
    await app.tap('common.confirm')
    await app.see('own.request.notSaved')
    expect(app.requests(save)).toEqual([])
  })

  it('reloads after a lost reply', async () => {
    const app = await typed('50')
    const late = app.hold(save)
    await app.tap('common.confirm')
    app.world.members.find(({ user_id }) => user_id === 5002)!.balance = 50 // the change was made
    late.lose()
    await app.see('当前余额 50.00')
  })

  it("isn't changed twice if the user leaves and returns during the save", async () => {
    const app = await typed('50')
    const late = await app.comeBackDuring(save, () => app.tap('common.confirm'))
    await app.tap('common.confirm')
    late.lose()
    await app.see('own.request.unknown')
    expect(app.requests(save)).toHaveLength(1)
  })
})

it.each([
  ['vipDetail', 'Gold · 2030-06-30 →', { level_id: 4 }, 'Silver · 2030-06-30 →'],
  ['balanceDetail', '由37.50调整为', { balance: 17.5 }, '由17.50调整为'],
])('asks again in %s if the member has changed since the question', async (address, before, change, now) => {
  const members = [{ ...gold, balance: 37.5 }]
  const app = await openApp(`/managementItem_7/userDetail/${address}?user_id=5002` as PagePath, { levels, members })
  await app.fill('own.vipDetail.reason', 'Stuck can')
  await app.tap('common.confirm')
  await app.see(before)
  Object.assign(app.world.members[0]!, change)
  await app.tap('common.confirm')
  await app.see(now)
  expect(app.requests(save)).toEqual([])
})

/** A clerk with the `account_level` of a main account. */
const clerk = { accounts: [accountOf('demo', '', { identity: 2, staff_id: 31, account_level: 1 })] }
it.each(['vipDetail?user_id=5002', 'balanceDetail?user_id=5002'])('lets only the owner save in %s', async address => {
  for (const setup of [{ as: 'office' }, clerk]) {
    const app = await openApp(`/managementItem_7/userDetail/${address}` as PagePath, setup)
    await app.see('5002')
    expect(app.shows('common.confirm')).toBe(false)
  }
})

it('shows the log of manual changes page by page, and the log of balances only to the owner', async () => {
  const log = Array.from({ length: 21 }, (_, n) =>
    adjustments.make({ log_id: n, user_id: 7, log_time: `T${n}.`, log_before: '1', log_after: '2.5' }),
  )
  const level = adjustments.make({
    log_id: 90,
    user_id: 7,
    type: 1,
    log_after: 'Gold',
    log_time_before: '2026-06-30',
    log_time_after: '0000-00-00',
  })
  const address = '/managementItem_7/userDetail/adjustRecord?user_id=7&type=' // 1 levels, 2 balances
  const app = await openApp(`${address}2`, { adjustments: [...log, level] })
  await app.see('own.adjustRecord.balanceRecord')
  await app.see('余额： 1.00 → 2.50')
  await app.scrollTo('T20.')
  await app.see('21/21')
  await app.relaunch(`${address}1`)
  for (const text of ['own.adjustRecord.levelRecord', '会员等级： 无等级 → Gold', '2026-06-30 → 不限', '1/1'])
    await app.see(text)
  const staff = await openApp(`${address}2`, { adjustments: log, as: 'office' })
  await staff.see('tips.noData')
  expect(staff.requests('/nomall/coupon/log_list')).toEqual([])
})
