import { describe, expect, it, vi } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { t } from '@/language'
import {
  findMissing,
  mergedNotified,
  noNotifications,
  storedText,
  withStored,
  type Notifications,
} from './notifications'

const address = 'managementItem_14/messageSettings/messageSettings'
const profile = '/nomall/agent/gen_agent'
const store = '/nomall/message/message_set'

const li = { name: 'Li', phone: '137', email: 'li@tolvo.example' }
const wu = { name: 'Wu', phone: '138', email: 'wu@tolvo.example' }
const ma = { name: 'Ma', phone: '', email: 'ma@tolvo.example' }
const bo = { name: 'Bo', phone: '', email: 'bo@tolvo.example' }
const nobody = { name: '', phone: '', email: '' }
const ways = { set: 0, mess: 0, mail: 0 }
const staff = (...detail: object[]) => ({ ...ways, detail: [...detail, nobody, nobody, nobody].slice(0, 3) })
/** Stored settings with everything off, except for the `given` kinds. */
const stored = (given: object = {}) => ({
  money: { ...ways, wx: 0 },
  goods: { ...ways, wx: 0, staff: staff() },
  bad: { ...ways, wx: 0, staff: staff() },
  system: { ...ways, wx: 0, staff: staff() },
  ...given,
})
/** Settings that notify these people of missing stock. */
const notifying = (...people: object[]) =>
  stored({ goods: { ...ways, set: 1, wx: 0, staff: { ...staff(...people), set: 1 } } })
const reply = (agent_message?: unknown) => ({ state: 1, data: { list: { agent_entry_status: 0, agent_message } } })
const open = (agent_message: unknown, setup: Setup = {}) =>
  openApp(address, { replies: { [profile]: () => reply(agent_message) }, ...setup })

describe('the settings to save', () => {
  const whole = stored({ bad: { set: 1, mess: 1, mail: 0, wx: 1, staff: { ...staff(li), set: 1 } } })
  it.each([
    ['all settings', whole, whole],
    ['incomplete settings', { money: { set: 2, mess: '1' } }, stored({ money: { ...ways, mess: 1, wx: 0 } })],
    ['no settings', null, stored()],
    ['an empty list', [], stored()],
  ])('are complete, whatever was loaded: %s', (_, given, saved) => {
    expect(storedText(withStored(noNotifications, given))).toBe(JSON.stringify(saved))
  })
})

describe('a missing field', () => {
  const on = (given: object, staffWays: object = { mess: 1, mail: 1 }) => ({
    ...ways,
    set: 1,
    wx: 0,
    staff: { ...staff(given), set: 1, ...staffWays },
  })
  it.each([
    [
      'is reported for the first of two kinds of messages',
      { goods: on(nobody), bad: on(nobody) },
      ['goods-0', 'bad-0'],
      'goods-0-name',
    ],
    [
      'is reported for the phone number before the e-mail address',
      { bad: on({ ...li, phone: '', email: '' }) },
      ['bad-0'],
      'bad-0-phone',
    ],
    ["isn't reported if the notifications are off", { goods: { ...on(nobody), set: 0 } }, ['goods-0'], undefined],
    [
      "isn't reported if it is an address and only SMS is on",
      { bad: on({ ...li, email: '' }, { mess: 1 }) },
      ['bad-0'],
      undefined,
    ],
    ["isn't reported if it is a number and only e-mail is on", { bad: on(ma, { mail: 1 }) }, ['bad-0'], undefined],
    ["isn't reported if further people aren't notified", { bad: on(nobody, { set: 0 }) }, ['bad-0'], undefined],
    ["isn't reported while the person's fields are closed", { goods: on(nobody) }, [], undefined],
  ])('%s', (_, given, opened, at) => {
    const settings: Notifications = withStored(noNotifications, stored(given))
    expect(findMissing(settings, person => opened.includes(person))?.at).toBe(at)
  })
})

describe('merges the people to notify if', () => {
  const people = (...detail: object[]) => withStored(noNotifications, { goods: { staff: { detail } } }).goods
  it.each([
    [
      'one user corrects the phone number of a person, the other the name',
      { ...li, phone: '139' },
      { ...li, name: 'Lin' },
      { ...li, name: 'Lin', phone: '139' },
    ],
    ['one corrects a person whom the other removes', { ...li, phone: '139' }, nobody, nobody],
    ['one corrects a person whom the other replaces', { ...li, phone: '139' }, wu, wu],
    ['one replaces a person whom the other corrects', wu, { ...li, phone: '139' }, wu],
  ])('%s', (_, mine, theirs, both) => {
    const merged = mergedNotified(people(mine, li), people(li, li), people(theirs, li, wu), () => {})
    expect(merged).toEqual(people(both, li, wu))
  })
  it.each<[what: string, base: object[], mine: object[], theirs: object[], all: object[], hasConflict?: boolean]>([
    ['each adds a person in the same place', [], [wu], [li], [li, wu]],
    ['each adds a person without a number', [], [ma], [bo], [bo, ma]],
    ['both add the same person', [], [{ ...li, email: '' }], [li], [li]],
    ['one adds a person, the other adds the same person and a second one', [], [wu], [li, wu], [li, wu]],
    ['one adds only an e-mail address', [], [{ ...nobody, email: 'a@b.c' }], [li], [li, { ...nobody, email: 'a@b.c' }]],
    ['one adds two people, the other adds one', [], [wu, ma], [li], [li, ma, wu]],
    ['each replaces the same person', [ma], [wu], [li], [li, wu]],
    ['one removes a person whom the other replaces', [ma], [nobody], [li], [li]],
    ['one replaces a person whom the other removes', [ma], [wu], [nobody], [wu]],
    ['each adds two people, but there are only three places', [], [wu, ma], [li, bo], [li, bo, wu], true],
  ])('%s', (_, base, mine, theirs, all, hasConflict = false) => {
    const kindOf = (given: object[]) => people(...staff(...given).detail)
    const onConflict = vi.fn()
    expect(mergedNotified(kindOf(mine), kindOf(base), kindOf(theirs), onConflict)).toEqual(kindOf(all))
    expect(onConflict.mock.calls.length > 0).toBe(hasConflict)
  })
})

it('saves changed settings, and keeps the values that a switch hides', async () => {
  const app = await open(stored({ goods: { set: 1, mess: 0, mail: 1, wx: 0, staff: { ...staff(li), set: 1 } } }))
  await expect.poll(() => app.value('pages.message.name')).toBe('Li')
  await app.tap('pages.message.outOfStockMsg')
  await app.miss('pages.message.name')
  await app.tap('pages.message.revenueMsg')
  await app.tap('pages.message.wechatOfficialAccountPush')
  await app.tap('common.save')
  await app.see('tips.setSuccess')
  expect(JSON.parse(app.sent(store)!.mess_json!)).toEqual(
    stored({
      money: { ...ways, set: 1, wx: 1 },
      goods: { set: 0, mess: 0, mail: 1, wx: 0, staff: { ...staff(li), set: 1 } },
    }),
  )
})

it('shows the missing field of a person', async () => {
  const system = { ...ways, set: 1, wx: 0, staff: { ...staff(li, { ...li, email: '' }), set: 1, mail: 1 } }
  const app = await open(stored({ system }))
  await app.tap('common.save')
  await app.see('请设置人员2的邮箱地址')
  expect(app.requests(store)).toEqual([])
  const field = document.activeElement as HTMLTextAreaElement
  expect([field.placeholder, field.value]).toEqual([t('tips.pleaseFillInEmail'), ''])
  const list = app.list().getBoundingClientRect()
  await expect.poll(() => field.getBoundingClientRect().bottom).toBeLessThan(list.bottom)
  expect(field.getBoundingClientRect().top).toBeGreaterThan(list.top)
  await app.press('a')
  await app.tap('common.save')
  await app.see('tips.setSuccess')
  const saved = JSON.parse(app.sent(store)!.mess_json!) as typeof system & { system: typeof system }
  expect(saved.system.staff).toMatchObject({ detail: [li, { ...li, email: 'a' }, nobody] })
})

it('shows settings that arrive as JSON text, and saves them unchanged', async () => {
  const given = stored({
    money: { ...ways, set: 1, mess: 1, wx: 0 },
    bad: { set: 1, mess: 0, mail: 1, wx: 0, staff: { ...staff(), set: 1, mess: 1 } },
    system: { ...ways, set: 1, wx: 1, staff: { ...staff(), set: 1, mail: 1 } },
  })
  const app = await open(JSON.stringify(given))
  const [sms, mail, account, others] = ['短信推送', '邮件推送', '微信公众号推送', '添加其他推送人员']
  expect(app.marked()).toEqual(['收益消息', sms, '异常消息', mail, others, sms, '系统消息', account, others, mail])
  await app.tap('common.save')
  await app.see('tips.setSuccess')
  expect(JSON.parse(app.sent(store)!.mess_json!)).toEqual(given)
})

it.each([[null], [''], [[]], [{}], [0], ['0']])('saves the first settings if those stored are %j', async none => {
  const app = await open(none)
  await app.tap('pages.message.revenueMsg')
  await app.tap('common.save')
  await app.see('tips.setSuccess')
  expect(JSON.parse(app.sent(store)!.mess_json!)).toEqual(stored({ money: { ...ways, set: 1, wx: 0 } }))
})

it.each([
  ['a broken text', '{"money":{"se'],
  ['a number', 7],
])('never saves unreadable settings as "all off": %s', async (_, given) => {
  const app = await open(given)
  await app.see('own.list.retry')
  expect(app.shows('common.save')).toBe(false)
})

it('changes a switch without removing people whom somebody else has added meanwhile', async () => {
  let now = stored()
  const replies = { [profile]: () => reply(now) }
  const app = await open(undefined, { replies })
  await app.tap('pages.message.outOfStockMsg')
  now = stored({ goods: { ...ways, wx: 1, staff: staff(li) } })
  await app.tap('common.save')
  await app.see('tips.setSuccess')
  expect(JSON.parse(app.sent(store)!.mess_json!)).toEqual(
    stored({ goods: { ...ways, set: 1, wx: 1, staff: staff(li) } }),
  )
})

describe('a person who is added while a colleague adds others', () => {
  async function enterDuring(...people: object[]) {
    let now = notifying()
    const app = await open(undefined, { replies: { [profile]: () => reply(now) } })
    await app.tap('推送人员1')
    await app.fill('pages.message.name', wu.name)
    await app.fill('pages.market.phoneNumber', wu.phone)
    await app.fill('pages.message.email', wu.email)
    now = notifying(...people)
    await app.tap('common.save')
    return app
  }
  it('moves to a free place', async () => {
    const app = await enterDuring(li)
    await app.see('tips.setSuccess')
    expect(JSON.parse(app.sent(store)!.mess_json!)).toEqual(notifying(li, wu))
  })
  it('is discarded with a message if no place is free', async () => {
    const app = await enterDuring(li, ma, bo)
    await app.see('own.request.takenBack')
    expect([app.value('pages.message.name'), app.requests(store)]).toEqual(['Li', []])
  })
})

it("doesn't require the fields of a person whom a colleague has removed", async () => {
  let now = notifying(li, wu)
  const app = await open(undefined, { replies: { [profile]: () => reply(now) } })
  await app.see('推送人员2')
  now = notifying(li)
  await app.tap('common.save')
  await app.see('tips.setSuccess')
  expect(JSON.parse(app.sent(store)!.mess_json!)).toEqual(notifying(li))
})

it('removes a person whose fields the user has emptied, but requires the name of a new one', async () => {
  const app = await open(notifying(li))
  for (const field of ['pages.message.name', 'pages.market.phoneNumber', 'pages.message.email'])
    await app.fill(field, '')
  await app.tap('common.save')
  await app.see('tips.setSuccess')
  expect(JSON.parse(app.sent(store)!.mess_json!)).toEqual(notifying())
  await app.tap('推送人员2')
  await app.tap('common.save')
  await app.see('请设置人员2的姓名')
  expect(app.requests(store)).toHaveLength(1)
})

it('reports a conflict if the user corrects a person whom a colleague replaces', async () => {
  let now = notifying(li)
  const app = await open(undefined, { replies: { [profile]: () => reply(now) } })
  await app.fill('tips.pleaseFillInPhone', '139')
  now = notifying({ name: 'Wu', phone: '138', email: 'wu@tolvo.example' })
  await app.tap('common.save')
  await app.see('own.request.takenBack')
  expect([app.value('pages.message.name'), app.requests(store)]).toEqual(['Wu', []])
})

it.each([
  ['the server refuses to return them', { state: 0 }],
  ['the profile is empty', { state: 1, data: { list: {} } }],
])("can't save the settings if %s", async (_, loaded) => {
  const app = await openApp(address, { replies: { [profile]: () => loaded } })
  await app.see('own.list.retry')
  expect(app.shows('common.save')).toBe(false)
})

it('saves the first settings, and later saves nothing if the server no longer returns any', async () => {
  let now: unknown
  const app = await open(undefined, { replies: { [profile]: () => reply(now) } })
  const save = async (says: string) => {
    await app.tap('pages.message.revenueMsg')
    await app.tap('common.save')
    await app.see(says)
  }
  await save('tips.setSuccess')
  now = JSON.parse(app.sent(store)!.mess_json!)
  expect(now).toEqual(stored({ money: { ...ways, set: 1, wx: 0 } }))
  await app.relaunch(address)
  await expect.poll(() => app.canTap('common.save')).toBe(true)
  now = null
  await save('own.request.notSaved')
  expect(app.requests(store)).toHaveLength(1)
})

it('shows no settings to a user who may not change them', async () => {
  const app = await open(stored(), withRights(101, 102) as Setup)
  await app.see('pages.message.receiveMsgTypeTip')
  expect(['common.save', 'pages.message.revenueMsg'].some(app.shows)).toBe(false)
})
