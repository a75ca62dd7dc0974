import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { nav } from '@/navigation/pageStack'
import { accountOf, makeWorld } from '../../../../stand-in/world'

const centre = 'profile/profile/profile'
const binding = '/nomall/agent/email_add'
const passwordPath = '/nomall/replenishment/replenishment_password_update'
const refused = () => ({ state: 0, msg: 'no' })

it('hides the wallet, phone and e-mail rows from everybody but the operator', async () => {
  const app = await openApp(centre, { as: 'office' })
  expect(app.rows()).toEqual([
    '运营资质',
    '修改密码',
    '帮助',
    expect.stringMatching(/^语言/),
    '货币单位',
    '温度单位 ℃',
    '退出登录',
  ])
})

describe('"My wallet"', () => {
  const record = '/new_admin/huifu/find'
  it('waits for the records that decide which page it opens', async () => {
    const app = await openApp('pages/management/management', { as: 'second' })
    const late = app.hold(record)
    void nav.open('/profile/profile/profile')
    await app.tap('pages.personal.myWallet')
    expect(app.query()).toEqual({}) // nothing has opened: the wallet's address has a query
    late.reply({ state: 1, data: { list: { agent_is_new: 1, state: 2, mobile: '' } } })
    await app.at('profile/myWallet/myWallet')
  })
  it('opens nothing if a reply is lost, but works at the next tap', async () => {
    const app = await openApp('pages/management/management', { as: 'newcomer' })
    const late = app.hold(record)
    void nav.open('/profile/profile/profile')
    await app.tap('pages.personal.myWallet')
    late.lose()
    await app.see('tips.loadFail')
    await app.tap('pages.personal.myWallet')
    await app.at('profile/areaSelect/areaSelect')
  })
  it("reports a failure if a reply doesn't tell whether the operator uses the second payment provider", async () => {
    const replies = { [record]: () => ({ state: 1, data: { list: { mobile: '138' } } }) }
    const app = await openApp(centre, { as: 'newcomer', replies })
    await app.tap('pages.personal.myWallet')
    await app.see('tips.loadFail')
  })
  it.each([
    ['the payment aggregator', 'aggregated', [record, '/adapay/merchant/getLicence']],
    ['the second payment provider', 'second', ['/adapay/merchant/getLicence', '/nomall/agent/gen_agent']],
  ])('opens the wallet as soon as one record shows that the operator uses %s', async (_, as, others) => {
    const app = await openApp('pages/management/management', { as })
    for (const path of others) app.hold(path)
    void nav.open('/profile/profile/profile')
    await app.tap('pages.personal.myWallet')
    await app.at('profile/myWallet/myWallet')
  })
})

describe('a phone number', () => {
  it('can be bound and unbound', async () => {
    const app = await openApp(centre, { as: 'newcomer' })
    await app.see('common.none')
    await app.tap('pages.personal.bindPhone')
    await app.tap('common.confirm')
    await app.see('tips.pleaseFillInPhone')
    await app.fill('tips.pleaseFillInPhone', '138 0013 8008')
    await app.tap('common.confirm')
    expect(app.sent(binding)).toMatchObject({ type: '1', add_id: '8', phone: '13800138008' })
    await app.see('联系电话：13800138008')
    await app.tap('pages.personal.unbindPhone')
    await app.tap('common.confirm')
    expect(app.sent(binding)).toMatchObject({ phone: '0' })
    await app.see('common.none')
    expect(app.requests(binding)).toHaveLength(2)
  })
  it.each(['refused', 'cancelled'])('is cleared from its field if the binding is %s', async how => {
    const app = await openApp(centre, { as: 'newcomer', replies: { [binding]: refused } })
    await app.tap('pages.personal.bindPhone')
    await app.fill('tips.pleaseFillInPhone', '13800000001')
    await app.tap(how === 'refused' ? 'common.confirm' : 'common.cancel')
    if (how === 'refused') await app.see('tips.bindError')
    else await app.tap('pages.personal.bindPhone')
    expect(app.value('tips.pleaseFillInPhone')).toBe('')
  })
  it("can't be bound or unbound before it has loaded", async () => {
    const app = await openApp('pages/management/management')
    const late = app.hold('/nomall/agent/gen_agent')
    void nav.open('/profile/profile/profile')
    await app.see('pages.personal.bindEmail')
    expect(['pages.personal.bindPhone', 'pages.personal.unbindPhone'].map(app.shows)).toEqual([false, false])
    await app.tap('pages.personal.contactNumber')
    late.reply()
    await app.see('pages.personal.unbindPhone')
    await app.miss('own.loading')
    expect(app.shows('tips.ifUnBind')).toBe(false)
  })
  it('stays bound if the server refuses to unbind it', async () => {
    const app = await openApp(centre, { replies: { [binding]: refused } })
    await app.tap('pages.personal.unbindPhone')
    await app.tap('common.confirm')
    await app.see('tips.bindError')
    expect(app.shows('13800138000')).toBe(true)
    expect(app.shows('pages.personal.unbindPhone')).toBe(true)
  })
})

describe('an e-mail address', () => {
  it.each(['a@b', ''])('is invalid as "%s"', async address => {
    const app = await openApp(centre)
    await app.tap('pages.personal.bindEmail')
    await app.fill('tips.pleaseFillInEmail', address)
    await app.tap('common.confirm')
    await app.see('tips.emailFormatError')
    expect(app.requests(binding)).toEqual([])
  })
  it("can't be changed while it is being sent", async () => {
    const app = await openApp(centre)
    await app.tap('pages.personal.bindEmail')
    await app.fill('tips.pleaseFillInEmail', 'sam@example.co')
    const late = app.hold(binding)
    await app.press('Enter')
    await app.press('m')
    expect(app.value('tips.pleaseFillInEmail')).toBe('sam@example.co')
    late.reply()
    await app.see('tips.bindSuccess')
  })
  it('is suggested again, but not to another account on the same phone', async () => {
    const app = await openApp(centre)
    const offered = async () => {
      await app.tap('pages.personal.bindEmail')
      const text = app.value('tips.pleaseFillInEmail')
      await app.tap('common.cancel')
      return text
    }
    await app.tap('pages.personal.bindEmail')
    await app.fill('tips.pleaseFillInEmail', 'first.last@mail.example.co')
    await app.tap('common.confirm')
    expect(app.sent(binding)).toMatchObject({ email: 'first.last@mail.example.co' })
    await app.see('tips.bindSuccess')
    expect(await offered()).toBe('first.last@mail.example.co')

    for (const [name, password, text] of [
      ['demo', 'secret1', 'first.last@mail.example.co'],
      ['second', 'secret1', ''],
    ] as const) {
      await app.tap('common.exit')
      await app.fill('pages.login.pleaseFillInAccount', name)
      await app.fill('pages.login.pleaseFillInPassword', password)
      await app.tap('pages.login.signIn')
      await app.at('pages/index/index')
      await app.relaunch(`/${centre}`)
      expect(await offered()).toBe(text)
    }
  })
})

describe('an account of the messaging platform', () => {
  it("can't be bound if the phone has no access to it", async () => {
    const app = await openApp(centre)
    await app.tap('pages.personal.bindWechat')
    await app.see('tips.notSupportedNow')
  })
  it('is bound on this phone, and can be unbound', async () => {
    const app = await openApp(centre, { phone: { accountProfile: async () => ({ nickName: 'Ming' }) } })
    await app.tap('pages.personal.bindWechat')
    await app.see('Ming（demo）')
    await app.relaunch(`/${centre}`)
    await app.tap('pages.personal.unbindWechat')
    await app.tap('common.confirm')
    await app.miss('Ming')
    await app.relaunch(`/${centre}`)
    await app.see('pages.personal.bindWechat')
  })
})

describe('a new password', () => {
  const enter = async (password: string, repeated: string, setup = {}) => {
    const app = await openApp(centre, setup)
    await app.tap('pages.login.changePassword')
    await app.fill('pages.login.pleaseFillInPassword', password)
    await app.fill('tips.pleaseFillInAgainPd', repeated)
    await app.tap('common.confirm')
    return app
  }
  it.each([
    ['123456', '', 'pages.login.pleaseFillInPassword'],
    ['12345', '12345', 'tips.passwordFormat'],
    ['123456', '123457', 'tips.passwordNotSame'],
  ])('is rejected if typed as "%s" and "%s": %s', async (password, repeated, says) => {
    const app = await enter(password, repeated)
    await app.see(says)
    expect(app.shows('tips.ifChangePassword')).toBe(false)
  })
  it('ends the session', async () => {
    const office = accountOf('office', '', { account_id: 12, account_level: 2, rule_id: [1] })
    const app = await enter('123456', '123456', {
      as: 'office',
      accounts: [...makeWorld().accounts.slice(0, 1), office],
    })
    await app.see('tips.ifChangePassword')
    await app.tap('common.confirm')
    expect(app.sent(passwordPath)).toMatchObject({ ident: '1', staff_id: '12', password_confirm: '123456' })
    await app.see('tips.changeSuccessReLogin')
    await app.tap('common.confirm')
    await app.at('pages/login/login')
    expect(localStorage.agent).not.toContain('123456')
  })
  const enterAs = (record: Parameters<typeof accountOf>[2]) =>
    enter('123456', '123456', {
      as: 'ming',
      accounts: [...makeWorld().accounts.slice(0, 1), accountOf('ming', 'old123', { rule_id: [1], ...record })],
    })
  it.each([
    ['a clerk', { identity: 2, staff_id: 31 }, { ident: '2', staff_id: '31' }],
    ['a clerk with an `account_id`', { identity: 2, staff_id: 31, account_id: 14 }, { ident: '1', staff_id: '14' }],
    ['an account of level 4', { account_level: 4, account_id: 14 }, { ident: '1', staff_id: '14' }],
  ])("is that of %s, not the operator's", async (_, record, sent) => {
    const app = await enterAs(record)
    await app.tap('common.confirm')
    await app.see('tips.changeSuccessReLogin')
    await app.tap('common.confirm')
    await app.at('pages/login/login')
    expect(app.sent(passwordPath)).toMatchObject(sent)
    expect(app.world.accounts.map(({ password }) => password)).toEqual(['secret1', '123456'])
  })
  it("doesn't replace the operator's if the user's own account has no id", async () => {
    const app = await enterAs({ account_level: 4 })
    await app.tap('common.confirm')
    await app.see('tips.changeError')
    expect(app.world.accounts.map(({ password }) => password)).toEqual(['secret1', 'old123'])
  })
  it.each([
    { answer: 'common.confirm', stands: '', what: 'is cleared after a refusal' },
    { answer: 'common.cancel', stands: '123456', what: 'stays if the user cancels the confirmation' },
  ])('$what', async ({ answer, stands }) => {
    const app = await enter('123456', '123456', { replies: { [passwordPath]: refused } })
    await app.tap(answer)
    await app.miss('tips.ifChangePassword')
    const typed = () => ['pages.login.pleaseFillInPassword', 'tips.pleaseFillInAgainPd'].map(app.value)
    await expect.poll(typed).toEqual([stands, stands])
  })
})

it.each([
  {
    below: '/managementItem_15/order/detail?orders_id=1',
    chosen: ['pages.personal.currency', 'NT$', 'RM'],
    before: '总金额',
    shows: '总金额 RM',
    kept: ['currency', '{"name":"马来西亚令吉","value":"RM"}'],
  },
  {
    below: '/managementItem_2/setMachineMessage/setMachineMessage?machine_id=392&machine_type=10',
    chosen: ['pages.personal.temperatureUnit', '°F'],
    before: '-18 ℃',
    shows: '-0.4 °F',
    kept: ['temperature', '{"name":"°F","value":2}'],
  },
  {
    below: '/managementItem_15/order/detail?orders_id=1',
    chosen: ['components.lang.language', 'English'],
    before: '总金额',
    shows: 'Order total',
    kept: ['lang', '2'],
  },
] as const)('stores $kept.0 on this phone, and updates the pages below at once', async setup => {
  const app = await openApp(setup.below)
  await app.see(setup.before)
  void nav.open('/profile/profile/profile')
  for (const text of [...setup.chosen, 'common.confirm']) await app.tap(text)
  const [key, value] = setup.kept
  await expect.poll(() => localStorage[key]).toBe(value)
  await app.back()
  expect(app.shows(setup.shows)).toBe(true)
})
