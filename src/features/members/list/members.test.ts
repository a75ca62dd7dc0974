/*
 * Checks the list of members and the blacklist: what a row shows, how searching and paging ask the
 * server, and how a member is blocked or unblocked. The tests act through the rendered app, and
 * compare the sent requests with the simulated records afterwards. The two pages identify a member
 * differently: the list sends the id of its row, the blacklist the id of the user.
 */
import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { aMember } from '../../../../stand-in/records/members'

const list = 'managementItem_7/userList/userList'
const blacklist = 'managementItem_7/blackList/blackList'
const searchPath = '/new_admin/user_agent/list'
const amounts = { balance: 12.5, balance_gold: 4, integral: 70, member_poeple: 3, pay_money_total: 820 }
const ann = aMember({ user_id: 1, name: 'Ann', mobile: '555', level_id: 2, ...amounts })
/**
 * Bob is blocked from the start, and is shown as 'bobby' because the nickname comes before the
 * name.
 */
const bob = aMember({ user_id: 2, name: 'Bob', login_nickname: 'bobby', state: 2, pay_money_total: 7 })
const members = [ann, bob]

describe('the members', () => {
  it('show their amounts and level, are searched by the server, and offer a sub-account no actions', async () => {
    const app = await openApp(list, { members, as: 'office' })
    await app.see('Ann 余额： 12.50 消费金： 4.00 积分： 70 邀请人数： 3 累计支付： 820.00 会员等级： Gold card')
    for (const text of ['bobby', 'blackList.pageTitle']) await app.see(text)
    expect([app.canTap('Ann'), app.canTap('bobby')]).toEqual([false, false])
    await app.fill('pages.market.memberSearchTip', 'Ann')
    await app.press('Enter')
    await app.miss('bobby')
    // This is the last request of the search. Page 1 has Ann, and the list asks for pages until it
    // gets an empty one, so page 2 is requested too.
    expect(app.sent(searchPath)).toMatchObject({ keyword: 'Ann', page: '2' })
  })

  it.each([
    ['Ann', 'own.userList.addBlacklist', '/new_admin/user_agent/stop', '20001', 'own.userList.addBlacklistSuccess'],
    ['bobby', 'blackList.btn', '/new_admin/user_agent/start', '20002', 'own.blackList.removeSuccess'],
  ])('are blocked and unblocked after a confirmation (%s: %s)', async (name, action, path, id, said) => {
    const app = await openApp(list, { members })
    // Counts the rows that mention the blacklist. Only Bob's does at first, so blocking Ann makes
    // it 2 and unblocking Bob makes it 0.
    const badges = () => app.rows(/黑名单/).length
    await app.tap(name)
    await app.tap(action)
    expect(document.querySelector('[role=alertdialog] h2')?.textContent).toBe(name)
    await app.tap('common.cancel')
    // Cancelling must send nothing. The action is then repeated from the start, and confirmed.
    expect(app.requests(path)).toEqual([])
    await app.tap(name)
    await app.tap(action)
    await app.tap('common.confirm')
    await app.see(said)
    expect(app.requests(path).map(({ fields }) => fields)).toMatchObject([{ agent_id: '7', id }])
    // Polled, because the rows change only after the reload that follows the message of success.
    await expect.poll(badges).toBe(name === 'Ann' ? 2 : 0)
    expect(app.world.members.map(({ state }) => state)).toEqual(name === 'Ann' ? [2, 2] : [1, 1])
  })

  it('offer a retry if the invitation picture fails to load', async () => {
    const app = await openApp(list, { members })
    // Held before the tap, as opening the picture is what requests the configuration.
    const late = app.hold('/new_admin/config/list')
    await app.tap('Ann')
    await app.tap('operate.promoteQrcode')
    late.lose()
    await app.tap('own.list.retry')
    await expect.poll(() => document.querySelector<HTMLImageElement>('.mask img')?.src).toMatch('/invitations/1.svg')
    await app.tap('common.confirm')
    await app.miss('operate.promoteQrcode')
  })
})

describe('the blacklist', () => {
  // Eleven members are one more than a page. The dot after each number keeps 'M1.' from matching
  // 'M11.', and the phone numbers count from 0, so 555-3 belongs to M4.
  const blocked = Array.from({ length: 11 }, (_, n) =>
    aMember({ user_id: n + 1, state: 2, name: `M${n + 1}.`, mobile: `555-${n}`, blacklist_reason: 'fraud' }),
  )

  it('loads ten members at a time, and removes a member after a confirmation', async () => {
    const app = await openApp(blacklist, { members: blocked })
    await app.scrollTo('M11.')
    // The second page has a single row, which ends the list without a third request.
    expect(app.requests('/nomall/agent/blacklist')).toHaveLength(2)
    await app.tap('M11.')
    await app.see('own.blackList.ifRemove')
    expect(document.querySelector('[role=alertdialog] h2')?.textContent).toBe('M11.')
    await app.tap('common.confirm')
    expect(app.sent('/nomall/agent/cancelBlacklist')).toMatchObject({ uid: '11' })
    await app.see('M1.')
    await app.miss('M11.')
    await app.fill('pages.market.memberSearchTip', '555-3')
    await app.press('Enter')
    await app.miss('M1.')
    await app.see('M4.')
  })

  it.each([list, blacklist] as const)('shows the id of a nameless member, as the member list does (%s)', async page => {
    const app = await openApp(page, { members: [aMember({ user_id: 31, name: '', state: 2, blacklist_reason: '' })] })
    await app.tap('会员ID：31')
    // The title of the opened sheet has to match the row, so the text is read inside the mask.
    await expect.poll(() => document.querySelector('.mask')?.textContent).toMatch('会员ID：31')
    expect(app.shows('blackList.reason')).toBe(false)
  })

  it.each([
    ['to a sub-account', { members: blocked, as: 'office' }],
    [
      'if the server returns no ids',
      {
        replies: {
          '/nomall/agent/blacklist': () => ({
            state: 1,
            data: [{ name: 'M1.', avatar: '', blacklist_reason: 'fraud' }],
          }),
        },
      },
    ],
  ])('offers no changes %s', async (_, setup) => {
    // Both cases still show the reason for the block. Without an id there is nothing to send, so
    // such a row can't be tapped even by the main account.
    const app = await openApp(blacklist, setup)
    await app.see('fraud')
    expect([app.canTap('M1.'), app.shows('blackList.btn')]).toEqual([false, false])
  })
})
