import { describe, expect, it } from 'vitest'
import { openApp, withRights, type Setup } from '@kit'
import { asIs, labelled, t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { aMachine } from '../../../../stand-in/records/machines'
import { activities } from '../../../../stand-in/records/marketing'
import { createAgain } from '../../../../tests/createAgain'

const list = 'managementItem_12/salesPromotion/salesPromotion'
const editor = 'managementItem_12/salesPromotionAdd/salesPromotionAdd'
const path = '/nomall/Active/index'

type Promotion = Parameters<typeof activities.make>[0]
/**
 * The defaults include an id that no test lists among its machines, 99999, and a drink, 140001,
 * among the goods. Saves must keep both, even though the page may not be able to name them.
 */
const promotion = (more: Promotion = {}) =>
  activities.make({
    active_id: 7,
    active_title: 'Summer',
    active_first: 4,
    active_machine_id: '43,99999',
    active_goods_id: '2,140001',
    ...more,
  })
/** The requests of a `req_type`, such as 1 to save. */
const sent = (app: Awaited<ReturnType<typeof openApp>>, req_type: number) =>
  app.requests(path).flatMap(({ fields }) => (fields.req_type === String(req_type) ? [fields] : []))

// `req_type` 3 reads the list, so the number of such requests shows whether it was reloaded.
describe('the list', () => {
  const summer = { active_time_start: '2026-06-01', active_time_end: '2026-08-31' }
  // Has one promotion for each thing to tell apart: one with dates and hours, one paused, one
  // expired, and one that runs in communities.
  const many = [
    promotion({ active_state: 2, active_spot_start: '08:00:00', active_spot_end: '18:00:00', ...summer }),
    promotion({ active_id: 8, active_title: 'Winter', active_first: 1, active_state: 4 }),
    promotion({ active_id: 9, active_title: 'Old', active_first: 2, active_state: 3 }),
    promotion({ active_id: 10, active_title: 'Estate', active_range: 2, active_machine_id: '1,2' }),
  ]
  const names = /Summer|Winter|Old|Estate/

  it('filters by state and name, and shows where and when each promotion runs', async () => {
    // With the four above this makes 21 promotions, enough for a second page. The dot ends each
    // title, so that `P1.` isn't also found in `P17.`.
    const others = Array.from({ length: 17 }, (_, n) => promotion({ active_id: 20 + n, active_title: `P${n + 1}.` }))
    const app = await openApp(list, { activities: [...many, ...others], language: 'en' })
    await app.see('Machines (2) · Priority 4 2026-06-01 to 2026-08-31 · 08:00 to 18:00')
    await app.see('Communities (2)')
    await app.scrollTo('P17.') // on page 2
    await app.tap('pages.advertisement.paused')
    expect(app.rows(names)).toEqual(['Winter'])
    await app.fill('pages.market.activityNameTip', 'Old')
    await app.press('Enter')
    // The state filter still applies while the name is searched. Old is expired, not paused, so
    // nothing is left.
    expect(app.rows(names)).toEqual([])
    await app.tap('pages.advertisement.expired')
    expect(app.rows(names)).toEqual(['Old'])
    // The filter numbers the states differently from the records: expired is 4 here, but 3 in
    // `active_state`. A new filter also starts again at page 1, although page 2 had been loaded.
    expect(sent(app, 3).at(-1)).toMatchObject({
      active_agent_id: '7',
      state: '4',
      keywords: 'Old',
      type: '1',
      page: '1',
    })
  })

  it.each([
    ['Summer', 'pages.advertisement.pause', 'tips.operateSuccess', '已暂停', undefined],
    ['Winter', 'pages.advertisement.put', 'tips.operateSuccess', '已投放', undefined],
    ['Summer', 'pages.advertisement.pause', 'tips.operateError', '已投放', { state: 0 }],
  ] as const)('reloads after an action (%s: %s, then %s)', async (name, action, said, state, refusal) => {
    const app = await openApp(list, { activities: many })
    await app.tap(name)
    // Placed after the list has loaded, so it catches the request of the action and not the one
    // for the list.
    if (refusal) app.hold(path).reply(refusal)
    await app.tap(action)
    await app.see(said)
    // The second request is the reload. It is expected after a refusal too, because the page can't
    // know what the server's state is then.
    await expect.poll(() => sent(app, 3)).toHaveLength(2)
    await app.settled()
    expect(app.rows(new RegExp(`${name}.*${state}`))).toHaveLength(1)
  })

  it('allows a new promotion once the taken priorities have loaded', async () => {
    const app = await openApp('profile/bank/bank', { activities: many })
    const late = app.hold(path)
    // Not awaited, because the reply for the list is still held and the page has to be looked at
    // meanwhile.
    void nav.open(list)
    await app.see('pages.market.addNewActivity')
    expect(app.canTap('pages.market.addNewActivity')).toBe(false)
    // `first` holds the taken priorities. The list itself is empty, so the button depends on the
    // reply and not on the rows.
    late.reply({ state: 1, data: { list: [], first: [1, 2] } })
    await app.tap('pages.market.addNewActivity')
    await app.at(editor)
    // The editor gets the taken priorities through its address, and can thus suggest a free one
    // and reject a duplicate.
    expect(app.query().has_priority).toBe('[1,2]')
  })

  it('starts a promotion while another is being paused, and names the one that fails', async () => {
    const app = await openApp(list, { activities: many })
    // Holds only requests for promotion 7, so that the action on Winter gets its reply first.
    const late = app.hold(path, { active_id: '7' })
    await app.tap('Summer')
    await app.tap('pages.advertisement.pause')
    await app.tap('Winter')
    await app.tap('pages.advertisement.put')
    await app.see('tips.operateSuccess')
    late.reply({ state: 0 })
    // By now the user has moved on to Winter, so the message has to say which promotion it is
    // about.
    await app.see(labelled(asIs('Summer'), t('tips.operateError')))
    await expect.poll(() => app.rows(/Winter.*已投放/)).toHaveLength(1)
  })

  it("offers only permitted actions, and can't restart an expired promotion", async () => {
    // Right 63 opens the list, 66 edits.
    const app = await openApp(list, { activities: many, ...withRights(63, 66) })
    // Old has expired. It can still be edited, for instance to give it new dates, but not started.
    await app.tap('Old')
    const actions = ['common.edit', 'pages.advertisement.put', 'common.delete', 'pages.market.addNewActivity']
    expect(actions.map(app.canTap)).toEqual([true, false, false, false])
    await app.press('Escape')
    await app.tap('Winter')
    expect(actions.map(app.canTap)).toEqual([true, true, false, false])
    // With the right to open the list alone, the rows don't react to taps, and the button for a
    // new promotion isn't there at all.
    const other = await openApp(list, { activities: many, ...withRights(63) })
    await other.see('Old')
    expect([other.canTap('Old'), other.shows('pages.market.addNewActivity')]).toEqual([false, false])
  })
})

/**
 * Finds the promotion by its title, so `stored` must leave the title at Summer. It returns once
 * the editor has loaded; typing earlier could collide with the values that arrive.
 */
async function edit(stored: Promotion = {}, setup: Parameters<typeof openApp>[1] = {}) {
  const app = await openApp(list, { activities: [promotion(stored)], ...setup })
  await app.tap('Summer')
  await app.tap('common.edit')
  await app.at(editor)
  await app.settled()
  return app
}
/**
 * The save request for the default promotion if the user changes nothing. Every value is a text,
 * because the request sends form fields. Whole-day times keep their seconds, as they were read.
 */
const asRead = {
  active_id: '7',
  active_agent_id: '7',
  active_title: 'Summer',
  active_alias_title: '',
  active_door_type: '1',
  active_door: '0',
  active_type: '2',
  active_discount: '1',
  active_time_start: '0000-00-00',
  active_time_end: '0000-00-00',
  active_spot_start: '00:00:00',
  active_spot_end: '23:59:59',
  active_cycle: '7',
  active_first: '4',
  active_machine_id: '43,99999',
  active_style: '1',
  active_day: '0',
  active_limit: '0',
  active_goods_id: '2,140001',
  active_range: '1',
  type: '1',
}

describe.each(['zh', 'es'] as const)('saves an unchanged promotion, in %s, with', language => {
  const pair = (active_door_type: number, active_door: number, active_type: number, active_discount: number) => ({
    active_door_type,
    active_door,
    active_type,
    active_discount,
  })
  // `sent` is needed only where an unchanged save writes a value in another form: 08:30:00 goes
  // out as 08:30. Otherwise `stored` itself is expected back.
  it.each<[what: string, stored: object, sent?: object]>([
    ['a rate', pair(1, 0, 1, 8.75)],
    ['a rate with more decimals than its field allows', pair(1, 0, 1, 6.6667)],
    ['a rate of 0', pair(1, 0, 1, 0)],
    ['money off', pair(1, 0, 2, 1.5)],
    ['the second piece at half price', pair(2, 0, 4, 2)],
    ['a rate from 3 pieces on', pair(3, 3, 1, 10)],
    ['money off from 2 pieces on', pair(3, 2, 2, 3)],
    ['free pieces', pair(3, 3, 3, 1)],
    ['a rate for orders from 12.50 on', pair(4, 12.5, 1, 9)],
    ['money off for orders from 20.00 on', pair(4, 20, 2, 20)],
    [
      'times to the minute',
      { active_spot_start: '08:30:00', active_spot_end: '11:00:00' },
      { active_spot_start: '08:30', active_spot_end: '11:00' },
    ],
    ['Monday, Wednesday and Sunday', { active_cycle: '1,3,0' }],
    ['Saturday and Sunday besides "every day"', { active_cycle: '7,6,0' }],
    ['times to the second', { active_spot_start: '08:30:15', active_spot_end: '23:59:58' }],
    ['participation set to limited, but without a limit on the number of times', { active_style: 2 }],
    ['a limit per day', { active_style: 2, active_limit: 3, active_day: 1 }],
    ['a limit in total', { active_style: 2, active_limit: 3 }],
    ['communities', { active_range: 2, active_machine_id: '1,2' }],
    ['an open end', { active_time_start: '2026-06-01' }],
    ['an open start, and a second name', { active_time_end: '2026-08-31', active_alias_title: 'Été' }],
  ])('%s', async (_, stored, more: object = stored) => {
    const app = await edit(stored, { language })
    await app.tap('common.confirm')
    await app.see('tips.addSuccess')
    const texts = Object.entries(more).map(([name, value]) => [name, String(value)])
    // The list has one element, so this also proves that confirming saved exactly once.
    expect(sent(app, 1)).toEqual([
      expect.objectContaining({ ...asRead, ...(Object.fromEntries(texts) as Record<string, string>) }),
    ])
  })
})

// `readOffer` turns what it can't show into an empty choice. Threshold 9 leaves no threshold, and
// threshold 2 doesn't offer the default money off, so the discount is missing. The user has to
// decide, and nothing is silently replaced.
it.each<[what: string, stored: object, said: string]>([
  ['an unknown threshold', { active_door_type: 9 }, 'pages.market.activityThresholdTip'],
  ["a discount that its threshold doesn't offer", { active_door_type: 2 }, 'pages.market.discountTip'],
  ['no weekday', { active_cycle: '' }, 'pages.market.dateTimeTip'],
])("can't save a promotion with %s", async (_, stored, said) => {
  const app = await edit(stored)
  await app.tap('common.confirm')
  await app.see(said)
  expect(sent(app, 1)).toEqual([])
})

it('reports what a new promotion lacks, then creates it', async () => {
  // Priorities 1 and 2 are taken, so the new promotion is expected to get 3.
  const app = await openApp(list, {
    activities: [promotion({ active_first: 1 }), promotion({ active_id: 8, active_first: 2 })],
    machines: [aMachine({ machine_id: 43, machine_title: 'Hall' }), aMachine({ machine_id: 44 })],
    language: 'en',
  })
  await app.tap('pages.market.addNewActivity')
  // Confirms the empty form on purpose. The errors then appear one after another as the fields are
  // filled: name, machine, goods.
  await app.tap('common.confirm')
  await app.see('pages.market.activityNameTip')
  await app.fill('Promotion name 1', 'Autumn')
  await app.tap('% off')
  await app.fill('pages.market.discountWay', '15')
  await app.tap('common.confirm')
  await app.see('pages.machine.selectMachineTip')
  // No machine is chosen yet, so there is nothing to choose goods from. The tap must leave the
  // user in the editor.
  await app.tap('pages.market.activityGoods')
  await app.at(editor)
  await app.tap('Machines (0)')
  await app.tap('Hall')
  await app.tap('common.confirm')
  await app.at(editor)
  await app.tap('common.confirm')
  await app.see('pages.goods.goodsTip')
  await app.tap('pages.market.activityGoods')
  await app.tap('Lemon tea')
  await app.tap('Confirm (1)')
  await app.at(editor)
  await createAgain(path)
  await app.at(list)
  // An `active_id` of 0 stands for a new promotion. The 15 typed as percent off is stored as 8.5.
  expect(sent(app, 1).at(-1)).toMatchObject({
    active_id: '0',
    active_title: 'Autumn',
    active_type: '1',
    active_discount: '8.5',
    active_first: '3',
    active_machine_id: '43',
    active_goods_id: '2',
  })
  await app.see('Autumn')
})

// The server reports a taken priority just by its message, so that text is recognised and gets its
// own tip. Other refusals lead to the general error.
it.each([
  ['验证失败：优先级重复', 'pages.market.sequenceTip'],
  ['系统繁忙', 'tips.operateError'],
])('reports the refusal "%s", and keeps what was typed', async (msg, said) => {
  const app = await edit()
  await app.fill('活动名称1', 'Autumn')
  await app.tap('活动名称2')
  // Limited to `req_type` 1, so that reads of the record before the save still get their normal
  // reply.
  app.hold(path, { req_type: '1' }).reply({ state: 0, msg })
  await app.tap('common.confirm')
  await app.see(said)
  expect(app.value('活动名称1')).toBe('Autumn')
})

it("merges a colleague's changes with those of the user", async () => {
  const app = await edit({ active_cycle: '7', active_first: 0 })
  // Every day is stored as 7. This tap clears that choice, and the next one selects Monday, which
  // leaves a cycle of 1. The weekdays are the user's only change.
  await app.tap('pages.advertisement.allWeek')
  await app.tap('pages.advertisement.monday')
  // Changes the server's record behind the open editor, as a colleague's save would.
  Object.assign(app.world.activities[0]!, {
    active_time_start: '2099-06-01',
    active_time_end: '2099-08-31',
    active_machine_id: '43,44,99999',
    active_title: 'Winter',
  })
  await app.tap('common.confirm')
  await app.see('tips.addSuccess')
  // Only the cycle comes from the user; title, dates and machines are the colleague's. Priority 0
  // has to survive as well, instead of becoming the 1 of a blank form.
  expect(sent(app, 1)[0]).toMatchObject({
    active_title: 'Winter',
    active_cycle: '1',
    active_time_start: '2099-06-01',
    active_time_end: '2099-08-31',
    active_machine_id: '43,44,99999',
    active_first: '0',
  })
})

it('takes the goods that a colleague has chosen if the user has only confirmed the old ones', async () => {
  const app = await edit({ active_machine_id: '43', active_goods_id: '3,2' })
  await app.tap('pages.market.activityGoods')
  // Confirms the selection as it was. The picker returns the ids as texts in a new list, which
  // must not count as a change, or the old goods would override the colleague's.
  await app.tap('确认(2)')
  Object.assign(app.world.activities[0]!, { active_goods_id: '2,1' })
  await app.tap('common.confirm')
  await app.see('tips.addSuccess')
  expect(sent(app, 1)[0]).toMatchObject({ active_goods_id: '2,1' })
})

it("doesn't mix the choices of two people who both switch from communities to machines", async () => {
  const machines = [aMachine({ machine_id: 43, machine_title: 'Hall' })]
  const app = await edit({ active_range: 2, active_machine_id: '1,2', active_goods_id: '3' }, { machines })
  // Leaves communities for machines, so the user has to choose machines and goods anew.
  await app.tap('pages.complaint.machine')
  await app.tap('own.salesPromotion.machines')
  await app.tap('Hall')
  await app.tap('common.confirm')
  await app.tap('pages.market.activityGoods')
  await app.tap('Lemon tea')
  await app.tap('确认(1)')
  // The colleague has made the same switch, but with another machine and other goods.
  Object.assign(app.world.activities[0]!, { active_range: 1, active_machine_id: '44', active_goods_id: '1' })
  await app.tap('common.confirm')
  await app.see('tips.addSuccess')
  // The user's choice wins as a whole. A merge of the single lists could add machine 44, or offer
  // goods 1, which the user never saw.
  expect(sent(app, 1)[0]).toMatchObject({ active_range: '1', active_machine_id: '43', active_goods_id: '2' })
})

// Covers `useOfferQuestion`. Prices load in the background while the user edits, so most tests
// wait for them before they confirm. The default promotion takes money off without a minimum,
// which is why no test has to choose a discount first.
describe('asks before it saves', () => {
  const machines = [
    aMachine({ machine_id: 43, machine_title: 'Hall' }),
    aMachine({ machine_id: 44, machine_title: 'Lobby' }),
    aMachine({ machine_id: 140, machine_title: 'Cinema', machine_has_type: 14 }),
    aMachine({ machine_id: 141, machine_title: 'Circus', machine_has_type: 14 }),
  ]
  /** The ids and prices of the goods, by machine. */
  const sold: Record<string, Record<number, unknown>> = { 43: { 1: '3.50', 2: 8, 4: 0.7 }, 44: { 2: 8, 3: '1,200.00' } }
  // By machine as well. Drinks are absent from `sold`, so they are found only through the second
  // request.
  const candies: Record<string, Record<number, unknown>> = { 140: { 1401: 5 }, 141: { 1411: 5 } }
  const replies: Setup['replies'] = {
    '/nomall/Active/active_machine_goods': ({ fields }) => {
      // Communities get an empty list, because `sold` knows goods by machine only.
      const machines = fields.active_range === '1' ? fields.machine_id!.split(',') : []
      const rows = machines.flatMap(id => Object.entries(sold[id] ?? {}))
      return { state: 1, data: { list: rows.map(([goods_id, goods_price]) => ({ goods_id, goods_price })) } }
    },
    '/nomall/goods/cotton_collocation': ({ fields }) => {
      const detail = Object.entries(candies[fields.machine_id!]!).map(([id, money]) => ({ id, money }))
      return { state: 1, data: { list: [{ detail }] } }
    },
  }
  const refusal: Parameters<typeof openApp>[1] = {
    replies: { '/nomall/Active/active_machine_goods': () => ({ state: 0 }) },
  }
  // Takes the price first, while the text has the discount first.
  const tooMuch = (cost: string, off: string) => t('own.offer.exceedsPrice', [off, cost])
  // `setup` is spread last, so its `replies` replace the shared ones completely rather than add to
  // them.
  const open = (active_machine_id: string, active_goods_id: string, setup: typeof refusal = {}) =>
    edit({ active_machine_id, active_goods_id }, { machines, replies, ...setup })
  /** Waits for the prices, which load while the user edits. */
  async function pricesOf(machine: string, app: Awaited<ReturnType<typeof open>>) {
    // Drinks are requested only after the list of goods has come back without the wanted ids. For
    // machine 140, the request for drinks is therefore the later of the two.
    const last = machine === '140' ? '/nomall/goods/cotton_collocation' : '/nomall/Active/active_machine_goods'
    await expect.poll(() => app.requests(last).length).toBeGreaterThan(0)
    await app.settled()
  }
  // With a question, the first tap must send nothing, and the second one agrees to it. Without
  // one, a single tap saves.
  async function outcome(app: Awaited<ReturnType<typeof open>>, question?: string) {
    await app.tap('common.confirm')
    if (question) {
      await app.see(question)
      expect(sent(app, 1)).toEqual([])
      await app.tap('common.confirm')
    }
    await app.see('tips.addSuccess')
    expect(sent(app, 1)).toHaveLength(1)
  }

  // For goods 2 and 1 the prices are 8 and 3.50, and the cheapest one counts. An equal amount
  // passes. The price `1,200.00` isn't a number to `Number`, so it counts as infinitely high, as
  // does the price of unknown goods: the question appears only if sure.
  it.each<[what: string, machine: string, goods: string, off: string, cost?: string]>([
    ['more than the cheapest goods cost', '43', '2,1', '50', '3.50'],
    ['more than a cotton candy costs', '140', '1401', '6', '5.00'],
    ['nothing if the goods cost as much', '43', '1', '3.5'],
    ["nothing if the price can't be read", '44', '3', '50'],
    ['nothing if the goods are unknown', '44', '9', '50'],
  ])('if the discount is %s', async (_, machine, goods, off, cost) => {
    const app = await open(machine, goods)
    await app.fill('pages.market.discountWay', off)
    await pricesOf(machine, app)
    await outcome(app, cost && tooMuch(cost, Number(off).toFixed(2)))
  })

  it.each<[off: string, goods: string, asks: boolean]>([
    ['10.5', '1', false],
    ['2.1', '4', false],
    ['11', '1', true],
  ])(
    'if three pieces cost less than the discount from three pieces on (%s off goods %s: %s)',
    async (off, goods, asks) => {
      const stored = { active_machine_id: '43', active_goods_id: goods, active_door_type: 3, active_door: 3 }
      const app = await edit(stored, { machines, replies })
      await pricesOf('43', app)
      await app.fill('pages.market.discountWay', off)
      await outcome(app, asks ? tooMuch('10.50', '11.00') : undefined)
    },
  )

  const [hall, lobby, cinema, circus] = ['Hall', 'Lobby', 'Cinema', 'Circus']
  // The taps toggle machines: Hall is switched off and Lobby on, while Circus alone is added to
  // Cinema. The question needs certainty, so it stays away if machine 99 is out of the account's
  // sight or the goods are refused.
  it.each<[what: string, machine: string, goods: string, taps: string[], asks: boolean, setup?: typeof refusal]>([
    ["if other machines don't sell the goods", '43', '1,2', [hall, lobby], true],
    ['not if they sell all goods', '43', '2', [hall, lobby], false],
    ['if other machines make other cotton candies', '140', '1401', [cinema, circus], true],
    ['not if a machine that sells the goods remains', '140', '1401', [circus], false],
    ["not if the user can't see all machines", '43,99', '1', [hall, lobby], false, withRights(63, 66)],
    ['not if the goods fail to load', '43', '1', [hall, lobby], false, refusal],
  ])('%s', async (_, machine, goods, taps, asks, setup) => {
    const app = await open(machine, goods, setup)
    await app.tap('own.salesPromotion.machines')
    for (const title of taps) await app.tap(title)
    await app.tap('common.confirm')
    await app.at(editor)
    await pricesOf(machine, app)
    await outcome(app, asks ? 'own.offer.notSold' : undefined)
  })

  it('not if the goods load slowly: they never hold up the save', async () => {
    // Doesn't use `edit`, which waits until the app has settled, while here the request for goods
    // is held open.
    const app = await openApp(list, { activities: [promotion({ active_goods_id: '1' })], machines, replies })
    const late = app.hold('/nomall/Active/active_machine_goods')
    await app.tap('Summer')
    await app.tap('common.edit')
    await app.fill('pages.market.discountWay', '50')
    // No prices are known for the current targets, so 50 off is saved without a question.
    await outcome(app)
    late.reply({ state: 0 })
  })

  it('not if only the name changes', async () => {
    // Has two reasons to ask, 50 off goods for 3.50 and goods 9, which Hall doesn't sell. Both are
    // old, and the user has touched neither the offer nor the targets.
    const app = await edit(
      { active_machine_id: '43', active_goods_id: '1,9', active_discount: 50 },
      { machines, replies },
    )
    await pricesOf('43', app)
    await app.fill('活动名称1', 'Autumn')
    await outcome(app)
  })
})

it("can't save a promotion that failed to load", async () => {
  // Opens the editor by its address, since a list that is refused too would offer no row to tap.
  const app = await openApp(`/${editor}?disabled=1&active_id=7`, { replies: { [path]: () => ({ state: 0 }) } })
  await app.see('own.list.retry')
  // Without the stored values, a save would overwrite the promotion with blanks.
  expect(app.shows('common.confirm')).toBe(false)
})

it('keeps machines that the user has no access to when he chooses others', async () => {
  const machines = [43, 44].map(machine_id => aMachine({ machine_id, machine_title: `M${machine_id}` }))
  const app = await edit({}, { machines, ...withRights(63, 66) })
  await app.tap('own.salesPromotion.machines')
  // Hall's counterpart M43 is selected at the start, so this tap removes it, and the next one adds
  // M44.
  await app.tap('M43')
  await app.tap('M44')
  await app.tap('common.confirm')
  await app.at(editor)
  await app.tap('common.confirm')
  await app.see('tips.addSuccess')
  // 99999 isn't among the machines this account sees, so the user could neither keep nor remove it
  // knowingly. It stays, and the goods are untouched.
  expect(sent(app, 1)[0]).toMatchObject({ active_machine_id: '99999,44', active_goods_id: '2,140001' })
})

it('removes the goods when machines replace communities', async () => {
  const app = await edit({ active_range: 2, active_machine_id: '1,2' })
  await app.see('2个社区')
  // The ids 1 and 2 are communities and mean nothing as machines, so they go, and with them the
  // goods chosen for them.
  await app.tap('pages.complaint.machine')
  await app.see('0台设备')
  await app.see('0件商品')
})

it('keeps the goods if the user taps the option for machines when it is already selected', async () => {
  const app = await edit({ active_goods_id: '3,2' })
  await app.see('2件商品')
  expect(app.isMarked('pages.complaint.machine')).toBe(true)
  // Selecting what is already selected isn't a switch, so it must not clear machines and goods as
  // the switch above does.
  await app.tap('pages.complaint.machine')
  await app.see('2件商品')
})
