/*
 * Tests the management page, its two scan actions and the signing page, mostly by driving the
 * whole app through `openApp`. A test taps labels by their text key, waits with `at` and `see`,
 * and then inspects the requests or the store. The options of `openApp` replace the phone's
 * functions, the accounts or the server's replies, so that scans and failures are under the test's
 * control. Only the checks of the catalogue at the top work without opening a page.
 */
import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { pages } from '@/navigation/pages'
import { nav } from '@/navigation/pageStack'
import { menuTable } from '@/session/menuTable'
import { store } from '@/session/store'
import { accountOf } from '../../../stand-in/world'
import { catalogue, shownModules, type Module } from './catalogue'

const management = 'pages/management/management'

describe('`shownModules` keeps', () => {
  // Only the keys matter to the filter, so the entries have no titles or addresses, and the cast
  // hides that. The entry with the key '' needs no right of its own, but still depends on its
  // group.
  const modules = [
    { key: 'machines', managementList: [{ key: 'list' }, { key: '' }] },
    { key: 'goods', managementList: [{ key: 'shelf' }] },
  ] as Module[]
  it.each<[string, 'agent' | string[], string[]]>([
    ['everything for the main account', 'agent', ['machines list', 'machines ', 'goods shelf']],
    ['no group whose entries are all hidden', ['goods'], []],
    ['an entry that needs no right, if the account has the right to its group', ['machines', 'shelf'], ['machines ']],
    ['nothing without rights', [], []],
  ])('%s', (_, rights, shown) =>
    expect(
      shownModules(modules, rights).flatMap(group => group.managementList.map(({ key }) => `${group.key} ${key}`)),
    ).toEqual(shown),
  )
})

it('each entry opens the page with its title, except for these', () => {
  const entries = catalogue.flatMap(({ managementList }) => managementList)
  const titles: Record<string, string> = pages
  // The pattern removes a leading slash and everything from the question mark on, so
  // '/managementItem_2/machineList/machineList?type=stock' is looked up as
  // 'managementItem_2/machineList/machineList'. A scan action matches no page, and so counts as an
  // exception.
  const others = entries.filter(({ title, url }) => titles[url.replace(/^\/|\?.*/g, '')] !== title)
  // The list must be complete: an entry whose title no longer equals that of its page fails here
  // until it is added, and so does an exception that no longer is one.
  expect(Object.fromEntries(others.map(({ title, url }) => [title, url]))).toEqual({
    'pages.machine.bindMachine': 'scan_bind_machine',
    'menu.goodsStock': '/managementItem_2/machineList/machineList?type=stock',
    'operate.channelList': 'managementItem_5/machineChannel/machine',
    'menu.advertisementList': '/managementItem_11/advertisingPlan/advertisingPlan',
    'menu.couponList': '/managementItem_12/coupon/coupon',
    'menu.offlineCoupon': '/managementItem_8/offlineCard/offlineCard',
    'own.management.voidCode': 'scan_cancel',
    'pages.refund.rechargePlan': '/managementItem_7/rechargeManagement/rechargeManagement',
    'menu.accountManagement': '/managementItem_21/accountNum/accountNum',
    'menu.roleManagement': '/managementItem_21/role/role',
    'own.management.signLink': 'pages/sign/sign',
  })
})

it.each([
  ['menu.customerServiceList', 'customerServiceList', 'managementItem_17/service/service'],
  ['own.management.creditAndPoints', 'consumption', 'managementItem_7/consumption/list'],
])('opens %s, and shows that name as the title', async (name, key, address) => {
  const app = await openApp(management)
  await app.tap(name)
  await app.at(address)
  await app.see(name)
  // The store remembers the key of the tapped entry, not its title or address.
  expect(store.nowManagement).toBe(key)
})

it('asks for the access code before it opens the lane templates', async () => {
  const app = await openApp(management)
  await app.tap('menu.freightChannelTemplate')
  await app.fill('pages.login.pleaseFillInPassword', '20260101')
  await app.tap('common.confirm')
  await app.at('managementItem_5/channelFormwork/channelFormwork')
})

// The first account holds the right of every node in the menu, so its empty page must come from
// the kind of account and not from a lack of rights.
it.each([
  [
    'a sub-account, whatever its rights',
    { account_id: 2, account_level: 2, rule_id: menuTable.map(node => node.mapid) },
  ],
  ['a clerk, whatever his level', { identity: 2, staff_id: 31 }],
])('shows nothing to %s', async (_, record) => {
  const app = await openApp(management, { accounts: [accountOf('demo', '', record)] })
  // Waiting for this text first gives the check below its meaning, since a page that is still
  // loading has no rows either.
  await app.see('tips.noData')
  expect(app.rows()).toEqual([])
})

describe('binding a machine by its code', () => {
  it('offers to open the machine list', async () => {
    const app = await openApp(management, { phone: { scanCode: async () => '860921043' } })
    const icon = app.element('pages.machine.bindMachine')!.closest('button')!.querySelector('img')
    expect(icon!.src).toContain('/tolvoImg/item_37.png')
    await app.tap('pages.machine.bindMachine')
    await app.see('tips.bindMachineSuccess')
    // Sent fields are compared as texts, hence '7' and not 7.
    expect(app.sent('/nomall/template/machine_bind')).toMatchObject({ agent_id: '7', code: '860921043' })
    await app.tap('menu.equipmentList')
    await app.at('managementItem_2/machineList/machineList')
  })
  it('refuses an unknown code', async () => {
    const app = await openApp(management, { phone: { scanCode: async () => 'x+1' } })
    await app.tap('pages.machine.bindMachine')
    await app.see('tips.machineIDError')
    // The refusal is a notice and no question, so it has nothing to cancel. Confirming it must not
    // lead on to the message of success.
    expect(app.shows('common.cancel')).toBe(false)
    await app.tap('common.confirm')
    expect(app.shows('tips.bindMachineSuccess')).toBe(false)
  })
})

it('voids pick-up codes one after another', async () => {
  const path = '/nomall/cardc/set'
  // Each queued result serves one scan. The third call finds none left and gives undefined, which
  // acts as the cancelled scan.
  const scanCode = vi.fn<() => Promise<string | undefined>>().mockResolvedValueOnce('A1').mockResolvedValueOnce('B2')
  // 'A1' gets the state 0 and is refused, 'B2' gets 1 and is accepted. Both answers offer another
  // scan, so this single run covers both ways through the loop in `scanToVoid`.
  const app = await openApp(management, {
    phone: { scanCode },
    replies: { [path]: ({ fields }) => ({ state: fields.id === 'A1' ? 0 : 1 }) },
  })
  await app.tap('own.management.voidCode')
  await app.see('tips.scanQrCodeError')
  await app.tap('common.scanAgain')
  await app.see('tips.orderScanSuccess')
  await app.tap('common.continue') // the user cancels the third scan
  await app.miss('tips.orderScanSuccess')
  // There is one request per scanned code, in the order of the scans, and none for the cancelled
  // scan.
  expect(app.requests(path).map(({ fields }) => `${fields.id} ${fields.state}`)).toEqual(['A1 3', 'B2 3'])
})

it('reports an unknown outcome if the reply about a voided code is lost', async () => {
  const app = await openApp(management, { phone: { scanCode: async () => 'A1' } })
  // The reply is held before the tap, so that it can be lost while the request is still under way.
  const late = app.hold('/nomall/cardc/set')
  await app.tap('own.management.voidCode')
  await app.see('own.loading')
  late.lose()
  await app.see('操作可能已生效，请在“取货码”中确认')
  // After a lost reply `scanToVoid` returns without its usual question, so the user is told to
  // check this code and isn't invited to scan the next one.
  expect(app.shows('common.continue')).toBe(false)
})

describe('the signing page', () => {
  const below = management
  // Opens the signing page on top of the management page, so that closing it has a page to return
  // to. It waits for the dialog, because the tests act on that.
  async function openSign(copy: (text: string) => Promise<boolean>) {
    const app = await openApp(below, { phone: { copy } })
    void nav.open('pages/sign/sign')
    await app.at('pages/sign/sign')
    await app.see('common.tip')
    expect(document.title).toBe('tolvo') // this page has no title
    return app
  }

  it("copies the operator's link, and closes two seconds later", async () => {
    const copy = vi.fn(async () => true)
    const app = await openSign(copy)
    // The timers are faked only now, after `openSign` has done its waiting, and are real again
    // before `at` waits for the page below.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    app.element('sign.copy')!.click()
    // After 1900 ms the message and the dialog must both still be there. The next 200 ms make it
    // 2100, just past the two seconds.
    await vi.advanceTimersByTimeAsync(1900)
    expect([app.shows('sign.copySuccess'), app.shows('sign.signTip')]).toEqual([true, true])
    await vi.advanceTimersByTimeAsync(200)
    vi.useRealTimers()
    await app.at(below)
    expect(copy).toHaveBeenCalledExactlyOnceWith(`${location.origin}/agent_2/w_sign.html?agent_id=7`)
  })
  it("stays open if the link can't be copied", async () => {
    const app = await openSign(async () => false)
    await app.tap('sign.copy')
    await app.see('tips.operateError')
    // The dialog goes away after the failure, but that alone must not close the page.
    await app.miss('common.tip')
    await app.at('pages/sign/sign')
  })
  it("doesn't go back when its dialog closes because the app opens another page", async () => {
    const app = await openSign(async () => true)
    await app.relaunch('profile/profile/profile')
    await app.at('profile/profile/profile')
    // The address is checked again once the app is at rest, because a late step back by the
    // closing dialog would show only then.
    await app.settled()
    await app.at('profile/profile/profile')
  })
  it.each([
    ['cancel', (app: Awaited<ReturnType<typeof openSign>>) => app.tap('sign.cancel')],
    ['going back', async () => history.back()],
  ])('closes on %s', async (_, leave) => {
    const app = await openSign(async () => true)
    await leave(app)
    await app.at(below)
    // The second look catches one step back too many, which would leave the management page as
    // well.
    await app.settled()
    await app.at(below)
  })
})
