import { describe, expect, it, onTestFinished, vi } from 'vitest'
import { openApp, withRights } from '@kit'
import { t } from '@/language'
import { getAgent } from '@/session/agent'
import { pauses } from '@/shared/page/useUpToDate'
import { accountOf } from '../../../stand-in/world'

const home = 'pages/index/index'
const total = '/new_admin/order/total'
const figures = (pay_money: unknown) => ({ state: 1, data: { list: { pay_money, pay_orders: 3, profit: 4 } } })

describe('the revenue card', () => {
  it.each([
    ['components.select.yesterday', '2024-02-29', '2024-02-29'],
    ['components.select.thisWeek', '2024-02-26', '2024-03-03'],
    ['components.select.thisMonth', '2024-03-01', '2024-03-31'],
  ])('loads the figures for %s', async (tab, first, last) => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date(2024, 2, 1, 12) })
    const app = await openApp(home)
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-03-01 00:00:00', end_time: '2024-03-01 23:59:59' })
    await app.tap(tab)
    expect(app.sent(total)).toMatchObject({ begin_time: `${first} 00:00:00`, end_time: `${last} 23:59:59` })
  })

  it('ignores a late reply for a period that is no longer selected', async () => {
    const app = await openApp(home, { replies: { [total]: () => figures('12.5') } })
    await app.see('营业额 12.50 订单数 3 利润 4.00')
    const late = app.hold(total)
    await app.tap('components.select.yesterday')
    await app.tap('components.select.today')
    late.reply(figures(99))
    await app.settled()
    expect(app.shows('99.00')).toBe(false)
    await app.miss('own.loading')
  })

  it("shows the server's reason if it has no figures", async () => {
    const replies = { [total]: () => figures('12.5') as object }
    const app = await openApp(home, { replies })
    await app.see('12.50')
    replies[total] = () => ({ state: 0, msg: 'Closed until noon' })
    await app.relaunch(home)
    await app.see('营业额 –')
    await app.see('Closed until noon')
    expect([app.shows('own.list.retry'), app.shows('0.00')]).toEqual([false, false])
  })

  it("hides the previous period's figures while loading, and offers a retry if that fails", async () => {
    const replies = { [total]: () => figures(1) as object }
    const app = await openApp(home, { replies })
    await app.see('1.00')
    const late = app.hold(total)
    await app.tap('components.select.thisMonth')
    expect(app.shows('1.00')).toBe(false)
    late.lose()
    await app.tap('own.list.retry')
    await app.see('1.00')
  })

  it('keeps its figures until new ones arrive, and reports a failed reload only while home is shown', async () => {
    const app = await openApp(home, { replies: { [total]: () => figures('12.5') } })
    await app.see('12.50')
    const leave = async () => {
      await app.tap('menu.equipmentList')
      await app.at('managementItem_2/machineList/machineList')
    }
    const comeBack = async () => {
      await leave()
      const late = app.hold(total)
      await app.back()
      expect(app.shows('12.50')).toBe(true)
      return late
    }
    const late = await comeBack()
    await leave()
    late.lose()
    await app.settled()
    expect(app.shows('tips.loadFail')).toBe(false)
    await app.back()
    ;(await comeBack()).lose()
    await app.see('tips.loadFail')
    expect(app.shows('12.50')).toBe(true)

    await app.miss('tips.loadFail')
    await comeBack()
    await app.tap('pages.login.changeAccount')
    await app.at('pages/login/login')
    await app.settled()
    expect(app.shows('tips.loadFail')).toBe(false)
  })

  it.each([
    ['with an event from the browser', () => dispatchEvent(new Event('online'))],
    ['without an event', () => undefined],
  ])('reports a missing connection, and reloads once it is back: %s', async (_, comesBack) => {
    const { first } = pauses
    pauses.first = 200 // ms before the first automatic retry
    onTestFinished(() => void (pauses.first = first))
    let isConnected = false
    const shownMeanwhile: boolean[] = []
    const reply = async () => {
      if (!isConnected) throw new TypeError('no network')
      await new Promise(requestAnimationFrame)
      shownMeanwhile.push(app.shows('own.request.offline'))
      return figures('12.5')
    }
    const app = await openApp(home, { replies: { [total]: reply } })
    await app.see('own.request.offline')
    isConnected = true
    comesBack()
    await app.see('12.50')
    expect(shownMeanwhile).toEqual([true])
  })

  it('loads no figures for clerks', async () => {
    const app = await openApp(home, { as: 'clerk' })
    await app.see('menu.replenish')
    expect(app.requests(total)).toEqual([])
  })

  it('switches to the new day at midnight', async () => {
    vi.useFakeTimers({ toFake: ['Date'], now: new Date('2024-03-01T12:00') })
    const app = await openApp(home)
    vi.setSystemTime(new Date('2024-03-01T23:59:59.900'))
    document.dispatchEvent(new Event('visibilitychange'))
    vi.setSystemTime(new Date('2024-03-02T00:00'))
    expect(app.sent(total)).toMatchObject({ begin_time: '2024-03-01 00:00:00' })
    await expect.poll(() => app.sent(total)).toMatchObject({ begin_time: '2024-03-02 00:00:00' })
  })

  it('is hidden from clerks, who get no warning of expiring machines either', async () => {
    const app = await openApp(home, { as: 'clerk' })
    await app.see('menu.equipmentList')
    expect(app.shows('pages.statistics.turnover')).toBe(false)
    expect(app.requests('/nomall/cardc/machine_check')).toEqual([])
  })
})

describe('the menu', () => {
  const own = ['设备绑定', '商品库存']

  it("offers the main account everything, with the home page's own entries last in their group", async () => {
    const app = await openApp(home)
    expect(app.rows().slice(4, 10)).toEqual(['设备列表', '补货', '设备分组', '货道模板', ...own])
    expect(app.rows()).toContain('服务续费')
    await app.tap('menu.goodsStock')
    await app.at('managementItem_2/machineList/machineList')
    expect(app.query()).toEqual({ type: 'stock' })
  })

  it("has no service renewal for the platform's own operator", async () => {
    const accounts = [accountOf('demo', '', { agent_id: 10086 })]
    for (const page of [home, 'pages/management/management'] as const) {
      const app = await openApp(page, { accounts })
      await app.see('menu.personalCenter')
      expect(app.shows('menu.serviceRenewal')).toBe(false)
    }
  })

  // Right 8 is a menu group, which contains 9 (machine list) and 142 (restocking). The home page's own entries come with 9.
  it.each([
    { rights: [8, 9, 142], shows: ['设备列表', ...own, '补货'] },
    { rights: [9], shows: [] },
    { rights: [8, 142], shows: ['补货'] },
  ])('offers an account with the rights $rights only $shows', async ({ rights, shows }) => {
    const app = await openApp(home, withRights(...rights))
    expect(app.rows()).toEqual(shows)
    expect(app.requests('/nomall/cardc/machine_check')).toEqual([]) // only the main account renews machines
  })
})

it.each([
  ['demo', 'own.home.allFunctions', 'pages/management/management', 'own.management.title'],
  ['clerk', 'own.home.ownMachines', 'managementItem_2/staffMachine/staffMachine', 'menu.equipmentList'],
] as const)('offers the account "%s" a page below the menu: %s', async (as, row, page, title) => {
  const app = await openApp(home, { as })
  await app.tap(row)
  await app.at(page)
  expect(document.querySelector('.page:last-child h1')!.textContent).toBe(t(title))
})

it('opens the lane templates only with the access code', async () => {
  const app = await openApp(home)
  await app.tap('menu.freightChannelTemplate')
  await app.fill('pages.login.pleaseFillInPassword', '12345678')
  await app.tap('common.confirm')
  await app.see('pages.login.passwordError')
  expect(app.value('pages.login.pleaseFillInPassword')).toBe('')
  await app.fill('pages.login.pleaseFillInPassword', '20260101')
  await app.tap('common.confirm')
  await app.at('managementItem_5/channelFormwork/channelFormwork')
})

describe('binding a machine by its code', () => {
  it.each([
    ['accepts a known machine', async () => '860921043', 'tips.bindMachineSuccess'],
    ['refuses an unknown machine', async () => 'x+1', 'tips.machineIDError'],
    ['refuses an unreadable code', () => Promise.reject(new Error('unreadable')), 'tips.scanQrCodeError'],
  ])('%s', async (_, scanCode, text) => {
    const app = await openApp(home, { phone: { scanCode } })
    await app.tap('pages.machine.bindMachine')
    await app.see(text)
  })
  it('reports an unknown outcome after a lost reply', async () => {
    const app = await openApp(home, { phone: { scanCode: async () => '860921043' } })
    const late = app.hold('/nomall/template/machine_bind')
    await app.tap('pages.machine.bindMachine')
    await app.see('own.loading')
    late.lose()
    await app.see('操作可能已生效，请在“设备列表”中确认')
    await app.tap('common.confirm')
    expect(app.shows('common.confirm')).toBe(false) // neither an error nor a success follows
  })
  it('sends nothing if the user cancels the scan', async () => {
    const app = await openApp(home, { phone: { scanCode: async () => undefined } })
    await app.tap('pages.machine.bindMachine')
    expect(app.requests('/nomall/template/machine_bind')).toEqual([])
  })
})

it('warns the main account of machines whose service expires', async () => {
  const app = await openApp(home, { replies: { '/nomall/cardc/machine_check': () => ({ state: 1 }) } })
  await app.see('pages.machine.machineExpirationTip')
  await app.tap('pages.personal.renew')
  await app.at('profile/serviceRenewal/serviceRenewal')
})

it("doesn't show a late warning of expiring machines on another page", async () => {
  const app = await openApp(home)
  const late = app.hold('/nomall/cardc/machine_check')
  await app.relaunch(home)
  await app.tap('menu.messageSettings')
  await app.at('managementItem_14/messageSettings/messageSettings')
  late.reply({ state: 1 })
  await app.settled()
  expect(app.shows('pages.machine.machineExpirationTip')).toBe(false)
})

it('shows the id of a sub-account beside its name, but none for the main account', async () => {
  await (await openApp(home, withRights(1))).see('demo ID：2')
  expect((await openApp(home)).shows('ID：')).toBe(false)
})

it('opens the sign-in page to switch accounts, without signing in automatically', async () => {
  const app = await openApp(home)
  await app.tap('pages.login.changeAccount')
  await app.at('pages/login/login')
  expect(getAgent()).toMatchObject({ sign_out: 0, username: 'demo' })
  expect(app.requests('/nomall/wx/agent_login')).toEqual([])
})

it('switches accounts even if the storage is full, without signing in automatically', async () => {
  const app = await openApp(home)
  const full = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  await app.tap('pages.login.changeAccount')
  full.mockRestore()
  await app.at('pages/login/login')
  await app.settled()
  expect(app.requests('/nomall/wx/agent_login')).toEqual([])
})

describe("the native shell's update service", () => {
  it.each([
    [true, 1, undefined],
    [false, 0, 'pages.app.upgradeErrorTip'],
  ])('applies a new version if it is ready: %s', async (ready, applied, text) => {
    const apply = vi.fn()
    const app = await openApp(home, {
      phone: { updates: { onNewVersion: found => found(), ready: async () => ready, apply } },
    })
    await app.see('pages.app.upgradeAppVersionTip')
    await app.tap('common.confirm')
    if (text) await app.see(text)
    expect(apply).toHaveBeenCalledTimes(applied)
  })
})
