import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { nav } from '@/navigation/pageStack'
import { menuTable } from '@/session/menuTable'
import { store } from '@/session/store'
import { accountOf } from '../../../stand-in/world'
import { shownModules, type Module } from './catalogue'

const management = 'pages/management/management'

describe('what an account sees', () => {
  const modules = [
    { key: 'machines', managementList: [{ key: 'list' }, { key: '' }] },
    { key: 'goods', managementList: [{ key: 'shelf' }] },
  ] as Module[]
  it.each<[string, 'agent' | string[], string[]]>([
    ['the main account', 'agent', ['machines list', 'machines ', 'goods shelf']],
    ['a group without the right to any of its entries', ['goods'], []],
    ['an entry for everybody, in a group that shows', ['machines', 'shelf'], ['machines ']],
    ['no rights', [], []],
  ])('%s', (_, rights, shown) =>
    expect(
      shownModules(modules, rights).flatMap(group => group.managementList.map(({ key }) => `${group.key} ${key}`)),
    ).toEqual(shown),
  )
})

it.each([
  ['menu.customerServiceList', 'customerServiceList', 'managementItem_17/service/service'],
  ['own.management.creditAndPoints', 'consumption', 'managementItem_7/consumption/list'],
])('%s opens a page of that name and says which one it is', async (name, key, address) => {
  const app = await openApp(management)
  await app.tap(name)
  await app.at(address)
  await app.see(name)
  expect(store.nowManagement).toBe(key)
})

it('the lane templates ask for their access code here, too', async () => {
  const app = await openApp(management)
  await app.tap('menu.freightChannelTemplate')
  await app.fill('pages.login.pleaseFillInPassword', '20260101')
  await app.tap('common.confirm')
  await app.at('managementItem_5/channelFormwork/channelFormwork')
})

it.each([
  ['staff, whatever the menu grants', { account_id: 2, account_level: 2, rule_id: menuTable.map(node => node.mapid) }],
  ['a clerk, whatever his level', { identity: 2, staff_id: 31 }],
])('%s: nothing is here', async (_, record) => {
  const app = await openApp(management, { accounts: [accountOf('demo', '', record)] })
  await app.see('tips.noData')
  expect(app.rows()).toEqual([])
})

describe('a machine is bound by its code', () => {
  it('and found in the machine list', async () => {
    const app = await openApp(management, { phone: { scanCode: async () => '860921043' } })
    await app.tap('pages.machine.bindMachine')
    await app.see('tips.bindMachineSuccess')
    await app.tap('menu.equipmentList')
    await app.at('managementItem_2/machineList/machineList')
  })
  it('or not, when nobody knows the code', async () => {
    const app = await openApp(management, { phone: { scanCode: async () => 'x+1' } })
    await app.tap('pages.machine.bindMachine')
    await app.see('tips.machineIDError')
    expect(app.shows('common.cancel')).toBe(false)
  })
})

it('pick-up codes are made void one after another', async () => {
  const path = '/nomall/cardc/set'
  const scanCode = vi.fn<() => Promise<string | undefined>>().mockResolvedValueOnce('A1').mockResolvedValueOnce('B2')
  const app = await openApp(management, {
    phone: { scanCode },
    replies: { [path]: ({ fields }) => ({ state: fields.id === 'A1' ? 0 : 1 }) },
  })
  await app.tap('own.management.voidCode')
  await app.see('tips.scanQrCodeError')
  await app.tap('common.scanAgain')
  await app.see('tips.orderScanSuccess')
  await app.tap('common.continue') // the third time the user gives up
  await app.miss('tips.orderScanSuccess')
  expect(app.requests(path).map(({ fields }) => `${fields.id} ${fields.state}`)).toEqual(['A1 3', 'B2 3'])
})

it('a code may be void although no reply came', async () => {
  const app = await openApp(management, { phone: { scanCode: async () => 'A1' } })
  const late = app.hold('/nomall/cardc/set')
  await app.tap('own.management.voidCode')
  await app.see('own.loading')
  late.lose()
  await app.see('操作可能已生效，请在“取货码”中确认')
  expect(app.shows('common.continue')).toBe(false)
})

describe('the signing page', () => {
  const below = management
  async function openSign(copy: (text: string) => Promise<boolean>) {
    const app = await openApp(below, { phone: { copy } })
    void nav.open('pages/sign/sign')
    await app.at('pages/sign/sign')
    await app.see('common.tip')
    expect(document.title).toBe('tolvo') // it has no title of its own
    return app
  }

  it('copies the link of the operator and goes back two seconds later', async () => {
    const copy = vi.fn(async () => true)
    const app = await openSign(copy)
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
    app.element('sign.copy')!.click()
    await vi.advanceTimersByTimeAsync(1900)
    expect([app.shows('sign.copySuccess'), app.shows('sign.signTip')]).toEqual([true, true])
    await vi.advanceTimersByTimeAsync(200)
    vi.useRealTimers()
    await app.at(below)
    expect(copy).toHaveBeenCalledExactlyOnceWith(`${location.origin}/agent_2/w_sign.html?agent_id=7`)
  })
  it('stays when the link could not be copied', async () => {
    const app = await openSign(async () => false)
    await app.tap('sign.copy')
    await app.see('tips.operateError')
    await app.miss('common.tip')
    await app.at('pages/sign/sign')
  })
  it('does not get in the way when the app moves on', async () => {
    const app = await openSign(async () => true)
    await app.relaunch('profile/profile/profile')
    await app.at('profile/profile/profile')
    await app.settled()
    await app.at('profile/profile/profile')
  })
  it.each([
    ['cancel', (app: Awaited<ReturnType<typeof openSign>>) => app.tap('sign.cancel')],
    ['a step back', async () => history.back()],
  ])('%s leaves it', async (_, leave) => {
    const app = await openSign(async () => true)
    await leave(app)
    await app.at(below)
    await app.settled()
    await app.at(below)
  })
})
