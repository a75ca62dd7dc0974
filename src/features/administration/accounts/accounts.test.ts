import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import type { PagePath } from '@/navigation/pages'
import { menuTable } from '@/session/menuTable'
import { roles, subAccounts } from '../../../../stand-in/records/administration'
import type { World } from '../../../../stand-in/world'

const address = 'managementItem_21/accountNum/accountNum'
const editor = 'managementItem_21/accountNumDetail/accountNumDetail'
/**
 * Takes a role and the accounts that shall have it. `unbind` works the other way round: it takes
 * accounts and the role they get, where '' means none.
 */
const bind = '/new_admin/role/bind'
const having = '/new_admin/role/account_list'
const unbind = '/nomall/account/account_role'
const create = '/new_admin/account/create'
const update = '/new_admin/account/update'
const password = '/new_admin/account/password'

const cook = roles.make({ id: 11, title: 'Cook' })
const driver = roles.make({ id: 12, title: 'Driver' })
const anna = subAccounts.make({
  id: 1,
  username: 'anna',
  nickname: 'Anna',
  mobile: '13600000001',
  avatar: '/pictures/members/1.svg',
  role_id: 11,
})
/**
 * Stopped and without a role, as the counterpart to Anna, who is enabled and has one.
 */
const ben = subAccounts.make({ id: 2, username: 'ben', nickname: 'Ben', state: 2 })

type Given = Setup & Partial<World>
/**
 * `setup` is spread last, so a test can replace the roles or the accounts with its own.
 */
const open = (setup: Given = {}) => openApp(address, { roles: [cook, driver], subAccounts: [anna, ben], ...setup })
/**
 * For addresses with a query, such as the editor with `?id=1`; `open` covers the plain list.
 */
const openPage = (query: string, setup: Given = {}) =>
  openApp(`/${query}` as PagePath, { roles: [cook, driver], subAccounts: [anna, ben], ...setup })

describe('the list', () => {
  // The action on offer depends on the present state: Anna goes from 1 to 2, Ben from 2 to 1.
  it.each([
    ['stops an account', 'Anna', 'pages.advertisement.pause', '是否要暂停', { state: 2 }],
    ['starts an account', 'Ben', 'pages.machine.enable', '是否要启用', { state: 1 }],
  ])('%s', async (_, name, action, question, changed) => {
    const app = await open()
    await app.tap(name)
    await app.tap(action)
    await app.see(question)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.world.subAccounts.find(({ nickname }) => nickname === name)).toMatchObject(changed)
  })

  it('deletes an account', async () => {
    const app = await open()
    // Ben has neither a role nor a phone number, and his row leaves no separator behind for them.
    expect(app.rows()).toEqual(['Anna 已启用 anna · Cook 13600000001', 'Ben 未启用 ben'])
    await app.tap('Ben')
    await app.tap('common.delete')
    await app.see('是否要删除该账号')
    await app.tap('common.confirm')
    await app.miss('Ben')
    expect(app.world.subAccounts).toEqual([anna])
  })

  it('offers only permitted actions', async () => {
    const app = await open(withRights(132, 136)) // the page, and deleting accounts
    await app.tap('Anna')
    await app.see('common.delete')
    expect(['common.edit', 'pages.login.changePassword', 'pages.system.addNewAccount'].some(app.shows)).toBe(false)
    const guest = await open(withRights(132))
    await guest.see('Anna')
    // The right to the page alone leaves no action to offer, so the row doesn't react to a tap.
    expect(guest.canTap('Anna')).toBe(false)
  })
})

describe('a new password', () => {
  const openPopup = async (name: string, app: Awaited<ReturnType<typeof open>>) => {
    await app.tap(name)
    await app.tap('pages.login.changePassword')
    await app.see(`修改密码：${name}`)
  }
  // Repeats the first password unless a second one is given, then asks to save.
  const type = async (app: Awaited<ReturnType<typeof open>>, first: string, second = first) => {
    await app.fill('新密码：', first)
    await app.fill('确认密码：', second)
    await app.tap('common.confirm')
  }

  // An empty field is reported before a difference: the first row has both. 'abcde' is one
  // character short, as 'abcdef' is accepted in the next test.
  it.each([
    ['', 'abcdef', 'pages.login.pleaseFillInNewPassword'],
    ['abcde', 'abcde', 'tips.passwordFormat'],
    ['abcdef', 'abcdeg', 'tips.passwordNotSame'],
  ])('is rejected if typed as "%s" and "%s"', async (first, second, says) => {
    const app = await open()
    await openPopup('Anna', app)
    await type(app, first, second)
    await app.see(says)
    expect(app.requests(password)).toEqual([])
  })

  it('is sent after a confirmation, and cleared if the server refuses it', async () => {
    const app = await open({ replies: { [password]: () => ({ state: 0, msg: 'not now' }) } })
    await openPopup('Anna', app)
    // The space at the end is dropped: both fields and the request hold 'abcdef'.
    await type(app, 'abcdef ')
    await app.see('tips.ifChangePassword')
    expect(document.querySelector('[role=alertdialog] h2')?.textContent).toBe('Anna')
    await app.tap('common.cancel')
    // A function, because the fields are read twice: after the cancelled question and after the
    // refusal.
    const typed = () => [app.value('新密码：'), app.value('确认密码：')]
    // Cancelling the question leaves the popup open with what was typed, so the user can confirm
    // again at once.
    expect(typed()).toEqual(['abcdef', 'abcdef'])
    await app.tap('common.confirm')
    await app.see('tips.ifChangePassword')
    await app.tap('common.confirm')
    await app.see('not now')
    expect(app.sent(password)).toMatchObject({ id: '1', password1: 'abcdef', password2: 'abcdef' })
    // The popup was closed when the request went out, so it has to be opened again to look at the
    // fields.
    await openPopup('Anna', app)
    expect(typed()).toEqual(['', ''])
  })

  it('is cleared once it has been saved, and the next one goes to the account chosen then', async () => {
    const app = await open()
    const save = async (name: string, typed: string) => {
      await openPopup(name, app)
      // Looked at before typing: a password left over from Anna could otherwise be saved for Ben.
      expect(app.value('新密码：')).toBe('')
      await type(app, typed)
      await app.tap('common.confirm')
      await app.see('tips.operateSuccess')
    }
    await save('Anna', 'abcdef')
    await save('Ben', 'ghijkl')
    // Id 2 proves that the account is taken from the latest opening of the popup, not from the
    // first.
    expect(app.sent(password)).toMatchObject({ id: '2', password1: 'ghijkl', password2: 'ghijkl' })
  })
})

describe('a role', () => {
  /** The first 30 of 45 accounts have the role. */
  const staff = Array.from({ length: 45 }, (_, n) =>
    subAccounts.make({ id: n + 1, username: `staff${n + 1}`, nickname: `Staff ${n + 1}.`, role_id: n < 30 ? 11 : 0 }),
  )
  // `role_id` in the address turns the account list into the choice of that role's accounts.
  const openRole = (setup: Given = {}) => openPage(`${address}?role_id=11`, { subAccounts: staff, ...setup })
  // A sub-account with every right in the menu. Unlike the owner, it may have accounts hidden from
  // it, so a save has to look for unseen holders of the role.
  const subAccount = withRights(...menuTable.map(({ mapid }) => mapid))
  // Searches first, so that the account is changed while most of the staff isn't on the list. The
  // button counts marks that the search hides too: 30 and one more make 31 for an account above
  // 30, and one less makes 29 for a holder.
  const toggle = async (app: Awaited<ReturnType<typeof openRole>>, n: number) => {
    await app.fill('pages.system.accountNicknameTip', `staff${n}`)
    await app.press('Enter')
    await app.tap(`Staff ${n}.`)
    await app.tap(n > 30 ? '确认(31)' : '确认(29)')
  }
  const cooks = (app: Awaited<ReturnType<typeof openRole>>) =>
    app.world.subAccounts.flatMap(({ id, role_id }) => (role_id === 11 ? id : []))
  // Ids 1 to 30 without 25: those that must still have the role after 25 has lost it.
  const others = staff.slice(0, 30).flatMap(({ id }) => (id === 25 ? [] : id))

  it('is removed from an account found by search, and from no other', async () => {
    const app = await openRole()
    await toggle(app, 25)
    await app.see('tips.operateSuccess')
    expect(cooks(app)).toEqual(others)
    expect(app.requests(unbind)).toEqual([])
  })

  it('is removed by a second request if the first had no effect', async () => {
    // Reports success without changing the records, so account 25 still has the role when the
    // holders are loaded again.
    const app = await openRole({ replies: { [bind]: () => ({ state: 1 }) } })
    await toggle(app, 25)
    await app.see('tips.operateSuccess')
    expect(cooks(app)).toEqual(others)
    expect(app.sent(unbind)).toMatchObject({ role_id: '', account_id: '25' })
  })

  it('is kept by an account that gets it from somebody else during the save', async () => {
    const app = await openRole()
    // Keeps the save waiting between its first request and the next look at the holders. In that
    // gap account 40, at index 39, gets the role.
    const late = app.hold(bind)
    await app.fill('pages.system.accountNicknameTip', 'staff25')
    await app.press('Enter')
    await app.tap('Staff 25.')
    // Not awaited yet, since this test has to answer the held request first.
    const tapped = app.tap('确认(29)')
    await expect.poll(() => app.requests(bind)).toHaveLength(1)
    app.world.subAccounts[39]!.role_id = 11
    late.reply({ state: 1 })
    await tapped
    await app.see('tips.operateSuccess')
    // A second request may name only accounts that the user deselected. Account 40 wasn't a holder
    // when the marks were loaded, so it isn't one of them.
    expect(cooks(app)).toEqual([...others, 40])
  })

  // A refusal is certain, but after a lost reply nobody can tell whether the role was removed, so
  // the two messages differ.
  it.each([
    ['refuses to remove it', { [unbind]: () => ({ state: 0 }) }, 'tips.operateError'],
    ['does not reply', { [unbind]: () => Response.error() }, 'own.request.unknown'],
  ])("isn't reported as removed if the server %s", async (_, replies, says) => {
    // The first request changes nothing here, so the result depends on the second alone.
    const app = await openRole({ replies: { [bind]: () => ({ state: 1 }), ...replies } })
    await toggle(app, 25)
    await app.see(says)
    await app.at(address)
  })

  it('is given to an account found by search, and kept by those that have it', async () => {
    const app = await openRole()
    await toggle(app, 45)
    await app.see('tips.operateSuccess')
    expect(app.sent(bind)).toMatchObject({ id: '11' })
    // `send` puts the marked accounts on the current list first, here the search result 45, and
    // then adds the marks that the list doesn't show.
    expect(app.sent(bind)!.bind_id).toMatch(/^45,1,2,3,/)
    expect(app.requests(unbind)).toEqual([])
    // Starts afresh, so that 31 comes from the saved holders and not from marks still in memory.
    await app.relaunch(`/${address}?role_id=11` as PagePath)
    await app.see('确认(31)')
  })

  it('is kept by an account to which somebody else has given it meanwhile', async () => {
    const app = await openRole()
    // Waits for the first load, so that account 40 gets the role only after the page has read its
    // holders.
    await app.see('Staff 1.')
    app.world.subAccounts[39]!.role_id = 11
    await app.tap('Staff 1.')
    await app.tap('确认(29)')
    await app.see('tips.operateSuccess')
    // The save reads the holders again before it sends, so 40 keeps the role although the button
    // still counted 29.
    expect(cooks(app)).toEqual([...staff.slice(1, 30).map(({ id }) => id), 40])
  })

  it('is removed from accounts that the user can’t see only after a question', async () => {
    // Lists 27 holders where the records have 30, as for a user who can't see the other three.
    const seen = () => ({ state: 1, data: { list: staff.slice(0, 27).map(({ id }) => ({ id, is_selected: 1 })) } })
    const app = await openRole({ ...subAccount, replies: { [having]: seen } })
    await app.tap('Staff 1.')
    // Raises the role's total to 31. `seen` still lists 27, so 31 - 27 gives the 4 in the
    // question.
    app.world.subAccounts[39]!.role_id = 11
    await app.tap('确认(26)')
    await app.see('您看不到的4个账号也会失去该角色')
    await app.tap('common.cancel')
    expect(app.requests(bind)).toEqual([])
    // Still the 30 holders and account 40: the cancelled question has changed nothing.
    expect(cooks(app)).toHaveLength(31)
    await app.tap('确认(26)')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    // The 27 visible holders without Staff 1. The four unseen ones have lost the role, as the
    // question said.
    expect(cooks(app)).toHaveLength(26)
  })

  // Without the role or its `account_num`, the number of unseen accounts becomes NaN. That isn't
  // above 0, so no question is asked.
  it.each([
    ['no number of accounts', { state: 1, data: { list: [{ id: '11', title: 'Cook' }] } }],
    ['no roles', { state: 0 }],
  ])('is saved without a question if the server returns %s', async (_, reply) => {
    const app = await openRole({ ...subAccount, replies: { '/new_admin/role/list': () => reply } })
    await app.tap('Staff 1.')
    await app.tap('确认(29)')
    await app.see('tips.operateSuccess')
  })

  it('is saved by the owner, who sees all accounts, even if the roles fail to load', async () => {
    // For the owner, the save doesn't request the roles at all, so this failure can't stop it.
    const app = await openRole({ replies: { '/new_admin/role/list': () => Response.error() } })
    await app.tap('Staff 1.')
    await app.scrollTo('Staff 45.')
    await app.tap('Staff 45.')
    // 30 holders, less Staff 1 and plus Staff 45, make 30 again.
    await app.tap('确认(30)')
    await app.see('tips.operateSuccess')
  })

  it("can't be saved if its accounts fail to reload", async () => {
    const app = await openRole()
    await app.tap('Staff 1.')
    // Set up after the page has loaded, so it is the reload within the save that fails.
    app.hold(having).lose()
    await app.tap('确认(29)')
    await app.see('own.request.notSaved')
    expect(app.requests(bind)).toEqual([])
  })

  it("can't be saved once somebody else has deleted it", async () => {
    const app = await openRole()
    await app.tap('Staff 1.')
    // The role disappears while the page is open, so only the check at the time of saving can
    // notice it.
    app.world.roles = [driver]
    await app.tap('确认(29)')
    await app.see('This record doesn’t exist')
    expect(app.requests(bind)).toEqual([])
  })

  it("can't be saved without an account", async () => {
    // Nobody has role 12, so nothing is marked and the button carries no number.
    const app = await openPage(`${address}?role_id=12`)
    await app.see('Anna')
    await app.tap('common.confirm')
    await app.see('pages.system.selectAccountTip')
    expect(app.requests(bind)).toEqual([])
  })

  // Without the holders nothing would be marked, and saving a new choice would take the role from
  // those that have it. The button therefore stays disabled.
  it.each([
    ['refused', { state: 0 }],
    ['lost', undefined],
  ])("can't be given if the first request for its accounts was %s", async (_, reply) => {
    const app = await openRole({ replies: { [having]: () => reply ?? Response.error() } })
    await app.see('tips.loadFail')
    expect(app.canTap('common.confirm')).toBe(false)
  })
})

describe('the editor', () => {
  // Lets the phone return a file of exactly `size` bytes, as the size is all that these tests
  // depend on.
  const picture = (size: number) => ({ pickPicture: async () => new File([new Uint8Array(size)], 'a.png') })
  const addPicture = async (app: Awaited<ReturnType<typeof openPage>>) => {
    await app.tap('pages.personal.accountAvatar')
    await app.tap('pages.advertisement.selectFromAlbum')
  }

  it('reports missing fields one by one, and creates the account', async () => {
    // 204,800 bytes are 200 × 1024, the largest picture accepted; the next test adds one byte and
    // is refused.
    const app = await openPage(editor, { phone: picture(204_800) })
    // Expects one complaint at a time. Filling a field leads to the next one, which pins down the
    // order of the checks, and nothing may be sent before the last has passed.
    const lacks = async (text: string) => {
      await app.tap('common.confirm')
      await app.see(text)
      expect(app.requests(create)).toEqual([])
    }
    await lacks('pages.system.loginAccountTip')
    // Typed with a space at the end, which the request no longer has.
    await app.fill('pages.system.loginAccount', 'carla ')
    await lacks('pages.login.pleaseFillInPassword')
    await app.fill('pages.login.password', '12345')
    await lacks('tips.passwordFormat')
    await app.fill('pages.login.password', '123456')
    await lacks('pages.system.accountNicknameTip')
    await app.fill('pages.system.accountNickname', 'Carla')
    await lacks('pages.system.selectRoleTip')
    await app.tap('pages.admin.role')
    await app.tap('Driver')
    await app.tap('common.confirm')
    await lacks('pages.personal.accountAvatarTip')
    await addPicture(app)
    await lacks('请输入手机号码(用于做登录账号)')
    // Five digits are one short of `shortestPhone`; the six typed afterwards are just enough.
    await app.fill('pages.market.phoneNumber', '12345')
    await lacks('pages.system.phoneNumTip')
    await app.fill('pages.market.phoneNumber', '123456')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(create)).toMatchObject({
      username: 'carla',
      nickname: 'Carla',
      mobile: '123456',
      email: '',
      state: '1',
      role_id: '12',
      password: '123456',
      agent_id: '7',
    })
    // The upload decides on the name, so only its ending is compared.
    expect(app.sent(create)!.avatar).toMatch(/\.png$/)
  })

  it('refuses a picture that is too large', async () => {
    const app = await openPage(editor, { phone: picture(204_801) })
    await addPicture(app)
    await app.see('图片大小不能超过200K')
    // The size is checked before the upload, so no request is made.
    expect(app.requests('/nomall/wx/uploads')).toEqual([])
  })

  it('saves an unchanged account as it was', async () => {
    const app = await open()
    await app.tap('Anna')
    await app.tap('common.edit')
    await app.see('Cook')
    await app.tap('common.confirm')
    await app.at(address)
    expect(app.sent(update)).toMatchObject({ id: '1', nickname: 'Anna', state: '1', role_id: '11' })
    // An update leaves the password out altogether instead of sending the form's empty one.
    expect(app.sent(update)).not.toHaveProperty('password')
    expect(app.world.subAccounts).toEqual([anna, ben])
  })

  it('keeps a role and a state that somebody else has set meanwhile', async () => {
    const app = await openPage(`${editor}?id=1`)
    await app.fill('pages.system.accountNickname', 'Annie')
    // Changes the state and the role after the form has loaded them. The user edits only the
    // nickname, so the older values in the form mustn't overwrite these.
    app.world.subAccounts = [{ ...anna, state: 2, role_id: 12 }]
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.world.subAccounts).toEqual([{ ...anna, nickname: 'Annie', state: 2, role_id: 12 }])
  })

  it("requires another role if the account's role was deleted", async () => {
    // Anna has role 11 but only 12 is on offer, so her role has no position in the list and counts
    // as not selected.
    const app = await openPage(`${editor}?id=1`, { roles: [driver] })
    await app.tap('common.confirm')
    await app.see('pages.system.selectRoleTip')
    expect(app.requests(update)).toEqual([])
  })

  it.each([
    ['a new account', editor],
    ['an account without a role', `${editor}?id=2`],
  ])('reports for %s that there are no roles yet', async (_, page) => {
    // State 0 gives no roles, and neither account has one of its own to fall back on, so the list
    // stays empty.
    const app = await openPage(page, { replies: { '/new_admin/account/role_list': () => ({ state: 0 }) } })
    await app.see('own.roleDetail.none')
    expect(app.canTap('own.roleDetail.none')).toBe(false)
  })

  it('keeps the role if the server returns no roles', async () => {
    const replies = { '/new_admin/account/role_list': () => ({ state: 0 }) }
    const app = await openPage(`${editor}?id=1`, { replies })
    // Without the list the role's title is unknown, so its number is shown instead.
    await app.see('11号')
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(app.sent(update)).toMatchObject({ role_id: '11' })
  })

  // In the second row the server does answer, but without a `state`. The form would fall back to
  // enabled and could start a stopped account, so this counts as a failed load too.
  it.each([
    ['the account', '/new_admin/account/info', { state: 0 }],
    ['the state of the account', '/new_admin/account/info', { state: 1, data: { list: { nickname: 'Anna' } } }],
    ['the roles', '/new_admin/account/role_list', undefined],
  ])('saves nothing if %s failed to load', async (_, path, reply) => {
    const app = await openPage(`${editor}?id=1`, { replies: { [path]: () => reply ?? Response.error() } })
    await app.see('tips.loadFail')
    expect(app.canTap('common.confirm')).toBe(false)
  })
})
