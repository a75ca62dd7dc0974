// The session expires, or another tab signs in, while pages are open.
import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { getPlaceList } from '@/api/machines'
import { entries } from '@/navigation/pageStack'
import type { PagePath } from '@/navigation/pages'
import { agent, getAgent, setAgent } from '@/session/agent'
import { store } from '@/session/store'
import type { Account } from '../stand-in/answer'
import { aMachine } from '../stand-in/records/machines'
import { anOrder } from '../stand-in/records/sales'
import { makeWorld, type World } from '../stand-in/world'

const login = 'pages/login/login'
const goods = 'managementItem_3/goodsAddNew/goodsAddNew'
const update = '/nomall/goods/goods_update'

/** `expire` ends the session. The app notices that at its next request. */
async function openExpirable(path: PagePath, setup: Setup & Partial<World> = {}) {
  const app = await openApp(path, setup)
  return {
    ...app,
    // The map goes from token to username, as `openBeside` below shows, so an empty one leaves no
    // token valid. The app's own `agent` isn't touched and goes on sending the old token.
    expire: () => void (app.world.tokens = {}),
    async signIn(username: string, password: string) {
      // Waiting for the login page keeps the next steps from looking for its fields while the page
      // that met the expired session is still in front.
      await app.at(login)
      await app.fill('pages.login.pleaseFillInAccount', username)
      await app.fill('pages.login.pleaseFillInPassword', password)
      await app.tap('pages.login.signIn')
    },
  }
}

it('lets the user retry saving a new record after signing in again', async () => {
  const app = await openExpirable('/managementItem_3/goodsTagDetail/goodsTagDetail')
  await app.fill('own.goodsTagDetail.tagName', 'Hot')
  app.expire()
  await app.tap('common.save')
  await app.see('own.request.signedOut')
  await app.signIn('demo', 'secret1')
  await app.tap('common.save')
  await app.see('tips.operateSuccess')
  const sent = app.requests('/nomall/goods/labelSave')
  // The first save went out with the expired token, the second with the new one. A resend by the
  // app itself, on top of the second tap, would add a third entry and fail here.
  expect(sent.map(({ token }) => token)).toEqual(['test-token', agent.agent_info.token])
  // The name was typed once, before the session ended, so finding it in the second request shows
  // that the form outlived the sign-in.
  expect(sent.at(-1)!.fields).toMatchObject({ label_title: 'Hot' })
})

// `saved` is the path that the finished save goes to. Where `asked` is false, the save goes on by
// itself after the sign-in; the others need a second tap on the confirm button.
it.each([
  { editor: 'goods', path: `${goods}?state=1&goods_id=5`, saved: update },
  {
    editor: 'a lane',
    path: 'managementItem_5/channelDetail/channelDetail?channel_goods={"machine_id":43,"machine_dev":1,"channel_device_type":1,"channel_id":43001,"channel_name":"01","new_channel_name":"01","channel_state":1,"channel_stock":5,"channel_capacity":8,"channel_goods_id":1,"channel_goods_title":"可乐","channel_goods_price":3.5}',
    saved: '/new_admin/channel/update',
  },
  {
    editor: 'a drink',
    path: 'managementItem_5/channelDetail/mikeTeaDetail?machine_code=860921118&machine_id=118&machine_type=5&machine_dev=475&collocate_id=118000',
    asked: false,
    saved: '/nomall/goods/collocation_update',
  },
])('finishes saving $editor after signing in again', async ({ path, saved, asked = true }) => {
  const app = await openExpirable(`/${path}` as PagePath)
  // An unusual price serves as a marker: it is looked for in the JSON of what was sent, so the
  // test needn't know the field's name, which differs between the editors.
  await app.fill('pages.goods.retailPrice', '99.75')
  app.expire()
  await app.tap('common.confirm')
  await app.signIn('demo', 'secret1')
  if (asked) await app.tap('common.confirm')
  await expect.poll(() => JSON.stringify(app.sent(saved))).toContain('99.75')
  // `requests` also lists refused ones, as the first test shows with its two tokens. A single
  // entry with the new token therefore means that the expired session came to light before the
  // save itself went out.
  expect(app.requests(saved).map(({ token }) => token)).toEqual([agent.agent_info.token])
})

it('refunds only after the user has signed in and confirmed again', async () => {
  const orders = [anOrder({ id: 1, machine_id: 43 })]
  const app = await openExpirable('/managementItem_15/refundOrderDetail/refundOrderDetail?orders_id=1&type=1', {
    orders,
  })
  await app.tap('pages.order.manualRefund')
  await app.fill('pages.statistics.refundAmount', '1')
  app.expire()
  await app.tap('common.confirm')
  await app.signIn('demo', 'secret1')
  await app.see('own.request.notSent')
  // Signing in must not carry the refund on by itself. Nothing has gone to this path yet, and the
  // tap that follows is what sends it.
  expect(app.requests('/nomall/refund/refund')).toEqual([])
  await app.tap('common.confirm')
  await app.see('pages.refund.refundSuccessTip')
})

it("doesn't resend a refund that was in flight when the session expired", async () => {
  const orders = [anOrder({ id: 1, machine_id: 43 })]
  const app = await openExpirable('/managementItem_15/refundOrderDetail/refundOrderDetail?orders_id=1&type=1', {
    orders,
  })
  await app.tap('pages.order.manualRefund')
  await app.fill('pages.statistics.refundAmount', '1')
  // The hold has to be in place before the tap, or the refund would pass. The request then leaves
  // within a valid session and is answered after its end, so the app can't treat it like one that
  // was stopped beforehand.
  const { reply } = app.hold('/nomall/refund/refund')
  await app.tap('common.confirm')
  app.expire()
  reply()
  await app.signIn('demo', 'secret1')
  await app.see('own.request.notSent')
  // The one entry is the request that was held. A second one could pay the money back twice.
  expect(app.requests('/nomall/refund/refund')).toHaveLength(1)
})

// `mark` is a text that shows once the list has loaded. `taps` lead from there to the sending, in
// this order.
it.each([
  {
    what: 'a restocking',
    path: 'managementItem_2/replenish/machine',
    mark: '860921001',
    taps: ['全部-选定 0/共1', 'pages.replenish.oneClickReplenishment', 'common.confirm'],
  },
  {
    what: 'a renewal order',
    path: 'profile/serviceRenewal/serviceRenewal',
    mark: '860921001',
    taps: ['common.selectAll', 'pages.personal.confirmPay'],
  },
] as const)("says that $what wasn't sent if the session has expired", async ({ path, mark, taps }) => {
  const app = await openExpirable(path, {
    machines: [aMachine({ machine_id: 1 })],
    phone: { pay: async () => 'paid' },
  })
  // The session may end only after the list has come. Otherwise the loading would meet the expired
  // session instead of the order that is to be tested.
  await app.see(mark)
  app.expire()
  for (const text of taps) await app.tap(text)
  await app.signIn('demo', 'secret1')
  await app.see('own.request.notSent')
})

it("says that a scanned pick-up code wasn't voided if the session has expired", async () => {
  const app = await openExpirable('pages/management/management', { phone: { scanCode: async () => 'A1' } })
  await app.see('own.management.voidCode')
  app.expire()
  await app.tap('own.management.voidCode')
  await app.signIn('demo', 'secret1')
  await app.see('own.request.notSent')
  // The one entry is the attempt made with the expired token. Unlike the goods editor above, the
  // app doesn't repeat it after the sign-in but tells the user.
  expect(app.requests('/nomall/cardc/set')).toHaveLength(1)
})

it('opens only home after another account has signed in', async () => {
  const app = await openExpirable(`/${goods}?state=1&goods_id=5`)
  // This belongs to the first account and is looked at again below, after the switch.
  agent.setWeightRefundOpenid('o1')
  await app.fill('pages.goods.retailPrice', '99.75')
  app.expire()
  await app.tap('common.confirm')
  await app.signIn('office', 'desk123')
  await app.at('pages/index/index')
  // The goods editor is gone from the page stack too, so going back can't lead the new account
  // into the record of the previous one.
  expect(entries).toHaveLength(1)
  expect(agent.weight_refund_info.openid).toBe('') // payouts would go to the previous account's owner
  expect(app.shows('own.request.notSaved')).toBe(false)
  // The price was typed under the first account, so it must not be saved with the session of the
  // second.
  expect(app.requests(update)).toEqual([])
})

it('applies changed permissions to the open pages after signing in again', async () => {
  const app = await openExpirable('pages/index/index', { as: 'office' })
  const { record } = app.world.accounts.find(({ record }) => record.username === 'office')!
  expect(['menu.equipmentList', 'menu.roleManagement'].map(app.shows)).toEqual([true, false])
  record.rule_id = [120, 137] // only the roles
  app.expire()
  await app.tap('components.select.yesterday')
  await app.signIn('office', 'desk123')
  // The new entry is awaited first. The check after it looks just once, so it would be too early
  // if it came before the menu was redrawn.
  await app.see('menu.roleManagement')
  expect(app.shows('menu.equipmentList')).toBe(false)
})

it('finishes loading a page after signing in again', async () => {
  const app = await openExpirable('managementItem_2/machineList/machineList')
  app.expire()
  // The session is already over when this page opens, so its first loading is what fails. The
  // group's title can show only if that loading is taken up again after the sign-in.
  await app.relaunch('managementItem_2/machineGroup/machineGroup')
  await app.signIn('demo', 'secret1')
  await app.see(app.world.groups[0]!.group_title)
})

it('adds uploaded pictures to the library after signing in again', async () => {
  const files = ['a.png', 'b.png'].map(name => new File(['x'], name))
  const app = await openExpirable('managementItem_11/sourceMaterial/sourceMaterial', {
    phone: { pickPictures: async () => files },
  })
  await app.tap('common.image')
  await app.tap('components.upload.img')
  const before = app.world.materials.length
  app.expire()
  await app.tap('pages.advertisement.selectFromAlbum')
  await app.signIn('demo', 'secret1')
  await app.see('上传成功2/2')
  expect(app.world.materials).toHaveLength(before + 2)
  // One request for each of the two files: a picture that was sent again after the sign-in would
  // make it three.
  expect(app.requests('/nomall/wx/uploads')).toHaveLength(2)
})

it('keeps an open popup and its input after signing in again', async () => {
  const app = await openExpirable('managementItem_2/machineGroup/machineGroup')
  await app.tap('operate.groupAdd')
  await app.fill('pages.machine.groupNameTip', 'Hall')
  app.expire()
  // A request that has nothing to do with the popup makes the app notice the expired session. It
  // isn't awaited, because the sign-in that it calls for follows only in the next step.
  void getPlaceList()
  await app.signIn('demo', 'secret1')
  await app.at('managementItem_2/machineGroup/machineGroup')
  // `find` also takes an input's value for its name, so this tap has a target only if the typed
  // text is still in the field.
  await app.tap('Hall')
  await app.tap('common.confirm')
  await expect.poll(() => app.world.groups.map(group => group.group_title)).toContain('Hall')
})

describe('when another tab has signed in meanwhile', () => {
  // This world is separate from the one in the app and just lends its account records. The second
  // account is skipped.
  const [demo, , office] = makeWorld().accounts
  const path = 'managementItem_2/machineGroup/machineGroup'
  async function openBeside({ record }: Account) {
    const app = await openExpirable(path)
    // The other tab's session goes to where `getAgent` reads it, and the next line makes its token
    // the only valid one. Both must be done before the request, which then fails with this tab's
    // token and makes the app look.
    setAgent({ ...record, token: 'of the other tab', sign_out: 1 })
    app.world.tokens = { 'of the other tab': record.username }
    void getPlaceList()
    return app
  }

  it("takes over the other tab's session if the account is the same", async () => {
    const app = await openBeside(demo!)
    await expect.poll(() => agent.agent_info.token).toBe('of the other tab')
    await app.at(path)
    // No login request went out, so the session was taken over without asking for a password.
    expect(app.requests('/nomall/wx/agent_login')).toEqual([])
  })
  it("keeps the other tab's session when the user switches accounts in this tab", async () => {
    const app = await openApp('pages/index/index')
    setAgent({ ...office!.record, token: 'of the other tab', sign_out: 1 })
    await app.tap('pages.login.changeAccount')
    await app.at(login)
    await app.settled()
    // Leaving the account in this tab must not clear or sign out what the other tab has stored.
    // `settled` comes first, so that a late write would be noticed.
    expect(getAgent()).toMatchObject({ token: 'of the other tab', sign_out: 1 })
    expect(entries.map(({ address }) => address)).toEqual([login])
  })
  it("asks the user to sign in again if the other tab's account differs", async () => {
    const app = await openBeside(office!)
    await app.at(login)
    await app.settled()
    expect(store.ruleArr).toBe('agent')
    await app.signIn('demo', 'secret1')
    // The page was opened by this same account, so the sign-in leads back to it. With a different
    // account the app would open home, as tested above.
    await app.at(path)
    expect(agent.agent_info).toMatchObject(demo!.record)
  })
})
