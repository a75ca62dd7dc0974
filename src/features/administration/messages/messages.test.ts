/*
 * Drives the message page through the running app: its kinds of messages, their search, selection,
 * processing and deletion. `some` makes the records, and `aboutStock` opens the page and switches
 * to the out-of-stock messages, where many tests begin. Ids follow from the kind and the position,
 * so "Hall 2" in kind 2 is message 201; the expected requests rely on this. Several tests hold
 * back or refuse a reply, to check what the page shows in between.
 */
import { describe, expect, it } from 'vitest'
import { openApp, touch, withRights, type Setup } from '@kit'
import { reminders } from '../../../../stand-in/records/administration'
import { aMachine, aPlace } from '../../../../stand-in/records/machines'
import { anOrder } from '../../../../stand-in/records/sales'
import type { World } from '../../../../stand-in/world'

const address = 'managementItem_14/messageReminder/messageReminder'
const list = '/nomall/message/index'
const change = '/nomall/message/message_staus'
const dispose = '/nomall/Message/disposeMessage'

/**
 * Machine n has the code "Cn" and the title "Hall n". There are enough of them to give each
 * message of the longest list its own machine.
 */
const machines = Array.from({ length: 140 }, (_, n) =>
  aMachine({
    machine_id: n + 1,
    machine_code: `C${n + 1}`,
    machine_title: `Hall ${n + 1}`,
    machine_place_id: 9,
    machine_has_dev: 5,
  }),
)
/** Messages of a kind: 1 revenue, 2 out of stock, 3 faults, 4 system. Those of kind 2 have ids from 200. */
const some = (kind: number, count: number, given: object = {}) =>
  Array.from({ length: count }, (_, n) =>
    reminders.make({
      id: kind * 100 + n,
      kind,
      machine_id: n + 1,
      name: '04',
      time: `2026-01-02 00:00:${n}`,
      ...given,
    }),
  )
/**
 * In the order of the kinds 1 to 4. Tests filter these titles to see which kinds a user is
 * offered.
 */
const titles = ['revenueMsg', 'outOfStockMsg', 'abnormalMsg', 'systemMsg'].map(name => `pages.message.${name}`)
const places = [aPlace({ place_id: 9, place_title: 'Station' })]
const open = (setup: Setup & Partial<World> = {}) => openApp(address, { machines, places, ...setup })
/**
 * `setup` is spread last, so reminders given there replace the `count` ones. Waiting for "Hall 1"
 * makes sure that the list has arrived before a test goes on.
 */
const aboutStock = async (count: number, setup: Setup & Partial<World> = {}) => {
  const app = await open({ reminders: some(2, count), ...setup })
  await app.tap('pages.message.outOfStockMsg')
  await app.see('Hall 1')
  return app
}

describe('out-of-stock messages', () => {
  it('stay open while the user scrolls far away and back', async () => {
    const app = await aboutStock(140) // a shorter list renders all its rows
    await app.tap('Hall 1')
    await app.see('请尽快补货')
    ;(document.activeElement as HTMLElement).blur() // a focused row would stay rendered
    await app.scrollTo('Hall 140')
    // Proves that the row has left the document. Whether it is unfolded must therefore be
    // remembered outside the row.
    await app.miss('请尽快补货')
    app.list().scrollTo({ top: 0 })
    await app.see('请尽快补货')
  })

  it('open the lanes of their machine, and can be marked as processed', async () => {
    // State 2 means processed. The id lies far from 200 and 201, which the two new messages use.
    const processed = { id: 299, state: 2, machine_id: 3 }
    const app = await aboutStock(2, { reminders: [...some(2, 2), ...some(2, 1, processed)] })
    await app.tap('Hall 2')
    await app.see('缺货货道： 04 处理方式： 请尽快补货')
    await app.tap('own.lane.view')
    await app.at('managementItem_2/replenish/machineCargoWay')
    expect(app.query()).toMatchObject({ machine_code: 'C2', machine_id: '2', machine_type: '1', machine_dev: '5' })
    // Coming back from the lanes must not request the list again, so the count is compared before
    // and after.
    const asked = app.requests(list).length
    await app.back()
    expect(app.requests(list)).toHaveLength(asked)
    await app.tap('pages.message.markAsProcessed')
    // Of three messages, 299 was processed from the start and 201 just now, which leaves one.
    await app.see('消息 (待处理 1/全部 3)')
    expect(app.sent(change)).toMatchObject({ id: '201', req_type: '2', status: '2' })
    await app.tap('Hall 3')
    expect(['own.lane.view', 'pages.message.markAsProcessed'].some(app.shows)).toBe(false)
  })

  it('stay listed and selected after they were processed together', async () => {
    const app = await aboutStock(3)
    await app.tap('common.multipleSelect')
    // With nothing selected, both buttons only ask for a selection and send no request.
    await app.tap('pages.message.processed')
    await app.see('请选择消息')
    await app.tap('common.delete')
    await app.see('请选择消息')
    expect(app.requests(change)).toEqual([])
    await app.tap('Hall 1')
    await app.tap('Hall 3')
    // Holds back the reload that follows the change, so that the test can decide how it ends.
    const late = app.hold(list)
    await app.tap('已处理(2)')
    await app.see('tips.operateSuccess')
    expect(app.sent(change)).toMatchObject({ id: '200,202', req_type: '2', status: '2' })
    late.reply({ state: 0 }) // the counts fail to reload
    await app.settled()
    // The two rows keep their place and their selection, although the reload failed.
    expect(app.marked(/Hall \d/)).toEqual(['Hall 1', 'Hall 3'])
    // The counts come from the server, so they stay at 3 of 3 until a reload succeeds.
    expect(app.shows('消息 (待处理 3/全部 3)')).toBe(true)
    expect(app.element('pages.message.untreated')!.closest('.card')!.textContent).toContain('Hall 2')
  })

  it('are searched by machine, and count as selected only if they match the search', async () => {
    // The revenue message serves the end of the test: a search by machine must not hide it.
    const app = await aboutStock(45, { reminders: [...some(2, 45), ...some(1, 1, { time: '2026-01-02' })] })
    await app.tap('common.multipleSelect')
    await app.tap('common.selectAll')
    // Selects the 20 messages loaded so far, not all 45.
    await app.see('删除(20)')
    await app.fill('pages.market.pleaseFillMachineKeyword', 'C1')
    await app.tap('删除(20)')
    // Of the selected halls 1 to 20, "C1" matches C1 and C10 to C19: 11 messages. The button still
    // said 20, as the typed search had not been applied yet.
    await app.see('是否要删除选中的11条消息？')
    expect(document.querySelector('[role=alertdialog] h2')!.textContent).not.toContain('Hall')
    await app.press('Escape')
    await app.fill('pages.market.pleaseFillMachineKeyword', 'hall 44')
    await app.press('Enter')
    await app.see('Hall 44')
    expect(app.rows(/Hall \d+/)).toEqual(['Hall 44'])
    await app.tap('Hall 44')
    await app.tap('删除(1)')
    const late = app.hold(list)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    // The list is still held back here, yet the deleted message must no longer count as selected.
    expect(app.shows('删除(1)')).toBe(false)
    late.reply()
    await app.miss('Hall 44')
    // Hall 44 is the 44th message, thus 200 + 43. Status -1 deletes.
    expect(app.sent(change)).toMatchObject({ id: '243', status: '-1' })
    await app.tap('pages.message.revenueMsg')
    await app.see('2026-01-02') // the search no longer applies
    // The first question was closed with Escape, so only the second deletion sent a request.
    expect(app.requests(change)).toHaveLength(1)
  })
})

it('lets "Select all" wait for the results of a search', async () => {
  const app = await aboutStock(45)
  await app.tap('common.multipleSelect')
  await app.fill('pages.market.pleaseFillMachineKeyword', 'C44')
  // Touched right after typing, without Enter. Selecting at once would take the 20 loaded rows
  // instead of the single match.
  await touch(() => app.element('common.selectAll')!)
  await app.see('Hall 44')
  await app.see('删除(1)')
})

it('keeps the total if the page after a full one is empty', async () => {
  const app = await open({ reminders: some(1, 20, { time: '2026-01-02' }) })
  // 20 messages fill a page exactly, so the app can't know yet that there are no more.
  await app.see('消息 (未读 20/全部 20)')
  app.list().scrollTo({ top: 9999 })
  await app.see('tips.noMore')
  // The second request brings no rows, and its reply must not reset the total.
  expect([app.requests(list).length, app.shows('消息 (未读 20/全部 20)')]).toEqual([2, true])
})

it('marks a revenue message as read, opens the statistics of its day, and deletes it', async () => {
  const app = await open({
    reminders: some(1, 1, { time: '2026-01-02' }),
    orders: [7, 5.5].map((pay_money, n) => anOrder({ id: n + 1, time: '2026-01-02 10:00:00', pay_money, profit: 2 })),
    ...withRights(96, 97, 99), // the page, and messages about revenue and faults
  })
  // Summed over the two orders of that day: 7 + 5.5 is 12.50, and 2 + 2 is 4.00.
  await app.see('订单数 2 营收 12.50 利润 4.00')
  expect(titles.filter(app.shows)).toEqual(['pages.message.revenueMsg', 'pages.message.abnormalMsg'])
  // Revenue messages belong to no machine, so the search by machine is absent.
  expect(app.element('pages.market.pleaseFillMachineKeyword')).toBeUndefined()
  await app.tap('2026-01-02')
  await app.tap('pages.message.markAsRead')
  await app.see('消息 (未读 0/全部 1)')
  await app.tap('2026-01-02')
  await app.see('common.detail')
  expect(app.shows('pages.message.markAsRead')).toBe(false)
  await app.tap('common.detail')
  await app.at('managementItem_1/revenueStatistics/revenueStatistics')
  expect(app.query()).toEqual({ msg_time: '2026-01-02' })
  await app.back()
  await app.tap('2026-01-02')
  await app.tap('common.delete')
  await app.see('是否要删除')
  await app.tap('common.confirm')
  await app.see('tips.noData')
  await app.see('消息 (未读 0/全部 0)')
  expect(app.sent(change)).toMatchObject({ id: '100', req_type: '1', status: '-1' })
})

it('lets a user process and delete messages of the kinds that he may see', async () => {
  const app = await open({
    reminders: [
      ...some(3, 2, { content: 'No power' }),
      ...some(4, 2, { type: 4, name: 'Update' }).map((row, n) => ({ ...row, id: 300 + n })), // as those about faults
    ],
    ...withRights(96, 99, 100), // the page, and messages about faults and from the system
  })
  await app.tap('Hall 2')
  await app.see('Hall 2 C2 · Station 2026-01-02 00:00:1 异常代码： 04 异常原因： No power 处理方式： 请检查网络与电源')
  expect(titles.filter(app.shows)).toEqual(['pages.message.abnormalMsg', 'pages.message.systemMsg'])
  await app.tap('pages.message.markAsProcessed')
  // Message 301 exists in both kinds; `req_type` tells the server that the one about faults is
  // meant.
  expect(app.sent(change)).toMatchObject({ id: '301', req_type: '3', status: '2' })

  await app.tap('common.multipleSelect')
  await app.tap('Hall 1')
  await app.fill('pages.market.pleaseFillMachineKeyword', 'C2')
  await app.press('Enter')
  await app.miss('Hall 1')
  await app.tap('pages.message.systemMsg')
  await app.see('2026-01-02 00:00:1')
  // Both kinds use the ids 300 and 301. A selection or a search carried over from the faults would
  // show up here.
  expect(app.marked()).toEqual([])
  expect([...document.querySelectorAll('[aria-label="未读"]')]).toHaveLength(2)
  await app.tap('common.selectAll')
  await app.tap('已处理(2)')
  await app.see('消息 (未读 0/全部 2)')
  // System messages are processed through an address of their own, whereas their deletion below
  // uses the same one as the other kinds.
  expect(app.sent(dispose)).toMatchObject({ id: '300,301' })
  await app.tap('删除(2)')
  await app.see('是否要删除选中的2条消息')
  await app.tap('common.confirm')
  await app.see('tips.noData')
  expect(app.sent(change)).toMatchObject({ id: '300,301', req_type: '4', status: '-1' })
})

it('requests no messages for a user who may see none, and tells him why', async () => {
  const app = await open(withRights(96)) // only the page
  await app.see('pages.login.noPermissionsSet')
  expect(app.requests(list)).toEqual([])
})

it('keeps a message new if the server refuses to mark it as processed', async () => {
  const app = await aboutStock(1, { replies: { [change]: () => ({ state: 0 }) } })
  await app.tap('Hall 1')
  await app.tap('pages.message.markAsProcessed')
  await app.see('tips.operateError')
  // The button remains, so the user can try again.
  expect(app.shows('pages.message.markAsProcessed')).toBe(true)
})

it('reloads the list when a deletion from an earlier visit ends', async () => {
  const app = await open({ reminders: some(1, 1, { time: '2026-01-02' }) })
  // The deletion is still unanswered when the user is back on the page, so the message is listed
  // at first.
  const late = await app.comeBackDuring(change, async () => {
    await app.tap('2026-01-02')
    await app.tap('common.delete')
    await app.tap('common.confirm')
  })
  await app.see('2026-01-02')
  // Empties the records by hand, since the test itself writes the reply. Only a reload after that
  // reply can make the row disappear.
  app.world.reminders.length = 0
  late.reply({ state: 1 })
  await app.see('tips.noData')
})
