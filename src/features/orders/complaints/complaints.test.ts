import { describe, expect, it } from 'vitest'
import { openApp, withRights } from '@kit'
import { menuTable } from '@/session/menuTable'
import { complaints } from '../../../../stand-in/records/administration'

const list = 'managementItem_15/complaint/list'
const listPath = '/new_admin/complaint/list'
const cope = '/new_admin/complaint/cope'

it('shows the state of complaints, and has a tab for unanswered ones', async () => {
  const app = await openApp(list)
  for (const text of ['I paid, but nothing came out', 'pages.complaint.applet', 'pages.message.untreated'])
    await app.see(text)
  await app.tap('pages.message.untreated')
  expect(app.sent(listPath)).toMatchObject({ style: '1' })
  await app.miss('pages.message.processed')
})

it('loads further pages, and shows who complains', async () => {
  const member = { member_id: 5001, member_name: 'Grace Chen', mobile: '13700000000' }
  const app = await openApp(list, {
    complaints: Array.from({ length: 25 }, (_, n) =>
      complaints.make({ id: n + 1, content: `No ${n + 1}.`, type: n % 2, ...member }),
    ),
  })
  await app.see('待处理 会员ID： 5001 会员昵称： Grace Chen 手机号码： 13700000000 投诉类型： 设备 投诉内容： No 1.')
  await app.see('投诉类型： 订单 投诉内容： No 2.')
  await app.scrollTo('No 25.')
  await app.fill('pages.market.memberSearchTip', 'Grace')
  await app.press('Enter')
  expect(app.sent(listPath)).toMatchObject({ keyword: 'Grace', page: '1' })
})

it('shows a dash for an unknown kind, and nothing for an unknown state', async () => {
  const row = { id: 1, member_id: 2, member_name: 'Li', mobile: '', content: 'No cup', detail: '', create_date: '' }
  const replies = { [listPath]: () => ({ state: 1, data: { list: [{ ...row, type: null, state: null }], count: 1 } }) }
  const app = await openApp(list, { replies })
  await app.see('No cup')
  expect(app.rows()).toEqual([expect.stringMatching(/^– 会员ID.*投诉类型： –/)])
})

it('limits a nickname to three lines, but not the complaint', async () => {
  const [name, content] = ['Long '.repeat(60).trim(), 'Cold '.repeat(60).trim()]
  const app = await openApp(list, { complaints: [complaints.make({ member_name: name, content })] })
  await app.see(content)
  const lines = (text: string) => Math.round(app.element(text)!.getBoundingClientRect().height / 22)
  expect(lines(name)).toBe(3)
  expect(lines(content)).toBeGreaterThan(5)
})

describe('a complaint', () => {
  const time = '2026-01-02 12:00:00'
  const open = (setup: Parameters<typeof openApp>[1] = {}) =>
    openApp(list, { ...setup, complaints: [complaints.make({ id: 3, content: 'No cup', create_date: time })] })

  it('can be answered, but not with an empty text', async () => {
    const app = await open()
    await app.tap(time)
    await app.tap('pages.complaint.deal')
    await app.tap('common.confirm')
    await app.see('pages.complaint.pleaseInputSolveContent')
    await app.fill('pages.complaint.solveContent', '已退款')
    await app.tap('common.confirm')
    expect(app.requests(cope).map(({ fields }) => fields)).toMatchObject([{ id: '3', state: '1', detail: '已退款' }])
    await app.see('pages.message.processed')
    expect(app.shows('已退款')).toBe(true)
    await app.tap(time)
    await app.tap('pages.complaint.deal')
    expect(app.value('pages.complaint.solveContent')).toBe('') // not the answer to the last customer
  })
  it('is ignored after a confirmation', async () => {
    const app = await open()
    await app.tap(time)
    await app.tap('pages.complaint.ignore')
    await app.see('pages.complaint.complaintTip')
    await app.tap('common.confirm')
    expect(app.requests(cope).map(({ fields }) => fields)).toMatchObject([{ id: '3', state: '2', detail: '' }])
  })
  it.each([
    [1, false],
    [2, false],
    ['0', true],
  ])('in state %j can be ignored: %s', async (state, canIgnore) => {
    const row = { id: 3, state, type: 0, member_name: 'Li', content: 'No cup', detail: '', create_date: time }
    const app = await openApp(list, { replies: { [listPath]: () => ({ state: 1, data: { list: [row], count: 1 } }) } })
    await app.tap(time)
    await app.see('pages.complaint.deal')
    expect(app.canTap('pages.complaint.ignore')).toBe(canIgnore)
  })
  it('can be answered only by the owner, since no role can grant that', async () => {
    const app = await open(withRights(...menuTable.map(({ mapid }) => mapid)))
    await app.see('No cup')
    expect(app.canTap(time)).toBe(false)
  })
})
