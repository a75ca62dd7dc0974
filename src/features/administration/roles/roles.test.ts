import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { roles, subAccounts } from '../../../../stand-in/records/administration'
import { accountOf, type World } from '../../../../stand-in/world'

const address = 'managementItem_21/role/role'
const editor = 'managementItem_21/roleDetail/roleDetail'
const update = '/new_admin/role/update'
const info = '/new_admin/role/info'

const cook = roles.make({ id: 11, title: 'Cook', rule_id: '1,2,91,92' })
const open = (setup: Setup & Partial<World> = {}) =>
  openApp(address, { roles: [cook, roles.make({ id: 12, title: 'Driver', state: 2 })], subAccounts: [], ...setup })
const openRole = (setup: Setup & Partial<World> = {}, role: object = cook) =>
  openApp(`/${editor}?role=${encodeURIComponent(JSON.stringify(role))}` as PagePath, { roles: [cook], ...setup })

describe('the list', () => {
  it('loads more roles as the user scrolls, and finds one', async () => {
    const app = await open({
      roles: Array.from({ length: 25 }, (_, n) =>
        roles.make({ id: n + 1, title: ['Cook', 'Driver'][n] ?? `Role ${n}` }),
      ),
    })
    await app.scrollTo('Role 24')
    await app.fill('pages.system.roleNameTip1', 'Dri')
    await app.press('Enter')
    await app.miss('Cook')
    expect(app.rows(/^\w+/)).toEqual(['Driver'])
  })

  it.each([
    ['stops a role', 'Cook', 'pages.advertisement.pause', '是否要暂停', ['Cook 禁用', 'Driver 禁用']],
    ['starts a role', 'Driver', 'pages.machine.enable', '是否要启用', ['Cook 正常', 'Driver 正常']],
  ])('%s', async (_, name, action, question, states) => {
    const app = await open()
    await app.tap(name)
    await app.tap(action)
    await app.see(question)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    await expect.poll(() => app.rows(/^\w+ \S+/)).toEqual(states)
  })

  it('opens the accounts of a role', async () => {
    const app = await open({ subAccounts: [11, 12, 12].map((role_id, n) => subAccounts.make({ id: n + 1, role_id })) })
    expect(app.rows(/\w+ .*：\d/)).toEqual(['Cook 正常 分配账号数：1', 'Driver 禁用 分配账号数：2'])
    await app.tap('Driver')
    await app.tap('pages.system.assignAccount')
    await app.see('角色：Driver')
    await app.tap('确认(2)')
    await app.at(address)
  })

  it('deletes a role, unless an account has it', async () => {
    const app = await open({ subAccounts: [subAccounts.make({ role_id: 11 })] })
    const remove = async (name: string) => {
      await app.tap(name)
      await app.tap('common.delete')
      await app.see('是否要删除该角色')
      await app.tap('common.confirm')
    }
    await remove('Driver')
    await app.miss('Driver')
    await remove('Cook')
    await app.see('Somebody still has this role, so it can’t be deleted')
    expect(app.world.roles).toEqual([cook])
  })

  it('offers only permitted actions', async () => {
    const [edit, remove] = [140, 141] // 137 is the page itself
    const deleting = await open(withRights(137, remove))
    await deleting.tap('Cook')
    await deleting.see('common.delete')
    expect(['common.edit', 'pages.system.assignAccount', 'operate.roleAdd'].some(deleting.canTap)).toBe(false)
    const editing = await open(withRights(137, edit))
    await editing.tap('Cook')
    expect(editing.shows('common.delete')).toBe(false)
    const guest = await open(withRights(137))
    await guest.see('Cook')
    expect(guest.canTap('Cook')).toBe(false)
  })
})

describe('the editor', () => {
  it('creates a role', async () => {
    const app = await open()
    await app.tap('operate.roleAdd')
    await app.tap('common.confirm')
    await app.see('pages.system.roleNameTip1')
    expect(app.requests('/new_admin/role/create')).toEqual([])
    await app.fill('pages.system.roleName', 'Guest')
    await app.tap('common.status')
    await app.tap('menu.orderList')
    await app.tap('operate.productOrder')
    await app.tap('common.confirm')
    await app.at(address)
    await app.see('Guest')
    expect(app.sent('/new_admin/role/create')).toMatchObject({
      title: 'Guest',
      state: '2',
      rule_id: '1,91,92,94',
      agent_id: '7',
    })
  })

  it('keeps every right of an unchanged role', async () => {
    const app = await open()
    await app.tap('Cook')
    await app.tap('common.edit')
    await app.see('menu.orderList')
    expect(app.isMarked('menu.orderList')).toBe(true)
    expect(app.isMarked('operate.productOrder')).toBe(false)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ id: '11', title: 'Cook', state: '1', rule_id: '1,2,91,92' })
  })

  it('keeps the rights of a folded group', async () => {
    const app = await openRole()
    await app.see('menu.orderList')
    app.element('menu.dataStatistics')!.closest('.list-row')!.querySelector('button')!.click()
    await app.miss('menu.orderList')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ rule_id: '1,2,91,92' })
  })

  it('saves the current role, not the one in the address', async () => {
    const app = await openRole({ roles: [{ ...cook, title: 'Chef', state: 2 }] })
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ title: 'Chef', state: '2' })
  })

  it("doesn't restore rights that somebody else has removed meanwhile", async () => {
    const app = await openRole()
    await app.fill('pages.system.roleName', 'Chef')
    app.world.roles = [{ ...cook, state: 2, rule_id: '1,2' }]
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ title: 'Chef', state: '2', rule_id: '1,2' })
  })

  it('keeps rights that somebody else has granted meanwhile', async () => {
    const app = await openRole()
    await app.tap('operate.productOrder') // 93, on the page 91
    app.world.roles = [{ ...cook, rule_id: '1,2,3,91,92' }]
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ rule_id: '1,2,3,91,92,93' })
  })

  it.each([
    ['before it is saved', (app: Awaited<ReturnType<typeof openRole>>) => app.tap('common.confirm')],
    ['when the user pulls it down', (app: Awaited<ReturnType<typeof openRole>>) => app.drag()],
  ])('reports a conflict if the role reloads %s, without the page whose right he has granted', async (_, reload) => {
    const app = await openRole()
    await app.tap('operate.productOrder')
    app.world.roles = [{ ...cook, rule_id: '1,2' }]
    await reload(app)
    await app.see('own.roleDetail.takenBack')
    expect([app.isMarked('operate.productOrder'), app.requests(update)]).toEqual([false, []])
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ rule_id: '1,2' })
  })

  it('keeps a right that the user lacks, even if somebody else has only just added it to the role', async () => {
    const app = await openRole(withRights(1, 91, 92, 140), { ...cook, rule_id: '1' })
    await app.tap('operate.orderSearch')
    app.world.roles = [{ ...cook, rule_id: '1,38,43,91' }]
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ rule_id: '1,91,38,43' })
  })

  it('saves nothing if the role fails to reload', async () => {
    const app = await openRole()
    const late = app.hold(info)
    late.lose()
    await app.tap('common.confirm')
    await app.see('own.request.notSaved')
    expect(app.requests(update)).toEqual([])
  })

  it.each([
    ['a list', [1, 2], '1,2'],
    ['0, which means none', 0, ''],
  ])('accepts rights as %s', async (_, rule_id, saved) => {
    const app = await openRole({ replies: { [info]: () => ({ state: 1, data: { list: { ...cook, rule_id } } }) } })
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ rule_id: saved })
  })

  it.each([undefined, null, '', 0])('keeps a role disabled if its state is %j', async state => {
    const role = { ...cook, state }
    const app = await open({ roles: [role as typeof cook] })
    await app.see('common.disable')
    await app.tap('Cook')
    await app.tap('common.edit')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ state: '2' })
  })

  it.each([
    ['is a refusal', { state: 0, msg: 'no' }],
    ['lacks them', { state: 1, data: { list: { title: 'Cook' } } }],
    ['is lost', undefined],
  ])('shows no rights if the reply %s', async (_, reply) => {
    const app = await openRole({ replies: { [info]: () => reply ?? Response.error() } })
    await app.see('tips.loadFail')
    expect(app.shows('menu.orderList')).toBe(false)
    expect(app.canTap('common.confirm')).toBe(false)
  })

  it.each([
    ['the menu', { roles: [{ ...cook, rule_id: '1,2,999' }] }, ['menu.revenueStatistics', 'menu.orderList'], '1,2,999'],
    ['the user', withRights(1, 91, 140), ['menu.orderList'], cook.rule_id],
    ['a clerk', { accounts: [accountOf('demo', '', { identity: 2, staff_id: 31 })] }, [], cook.rule_id],
  ])('keeps rights that %s lacks, and so does not see, when the role is renamed', async (_, setup, seen, kept) => {
    const app = await openRole(setup)
    await app.fill('pages.system.roleName', 'Chef')
    expect(['menu.revenueStatistics', 'menu.orderList'].filter(app.shows)).toEqual(seen)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ title: 'Chef', rule_id: kept })
  })

  it('removes the hidden operations of a page with it, even after a refusal', async () => {
    let isRefusing = true
    const replies = { [update]: () => (isRefusing ? { state: 0, msg: 'not now' } : { state: 1 }) }
    const app = await openRole({ ...withRights(1, 2, 91, 140), replies })
    await app.tap('menu.orderList')
    await app.tap('common.confirm')
    await app.see('not now')
    expect(app.sent(update)).toMatchObject({ rule_id: '1,2' })
    isRefusing = false
    await app.tap('menu.orderList')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ rule_id: cook.rule_id })
  })
})
