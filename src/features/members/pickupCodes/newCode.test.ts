import { describe, expect, it, vi } from 'vitest'
import { openApp } from '@kit'
import { allMachineDev } from '@/deployment/devices'
import { dayOf } from '@/domain/dates'
import { drinks } from '../../../../stand-in/records/drinks'
import { aLane } from '../../../../stand-in/records/lanes'
import { aClerk, aMachine } from '../../../../stand-in/records/machines'
import { accountOf } from '../../../../stand-in/world'

const list = 'managementItem_8/offlineCard/offlineCard'
const command = '/nomall/machine/machine_remote_control'
const options = '/tea'
const drinksOf = '/dev'
const { iceCreamII, iceCreamIII, milkTeaI, milkTeaII, milkTeaV } = allMachineDev

/**
 * Eight lanes, numbered 01 to 08 in the order of their titles, so Cherry is 02 and Oats 05. The
 * expected lane texts and counts such as 1/8 rest on this.
 */
const lanes = ['Milk', 'Cherry', 'Nuts', 'Fudge', 'Oats', 'Crumble', 'Coconut', 'Cups'].map((goods_title, n) =>
  aLane({ channel_id: 71 + n, channel_name_show: `0${n + 1}`, goods_id: 5 + n, goods_title }),
)
/** A drink with a choice of two add-ons, and by default with fixed sweetness. */
const tea = (collocation_id: number, collocation_title: string, sweet = '{"opt":0,"type":2}') =>
  drinks.make({
    collocation_id,
    collocation_title,
    channel_name: '01',
    add: JSON.stringify({ add: [['02', '03'].map(channel_name => ({ channel_name, time: '1.0' }))] }),
    temp: '{"opt":1,"type":0}',
    sweet,
  })
const machine = (machine_has_type: number, machine_has_dev = 0) =>
  aMachine({ machine_id: 7, machine_code: 'A7', machine_title: 'Hall', machine_has_type, machine_has_dev })

/**
 * `setup` is spread last and replaces whole keys: a test that passes `drinks` loses both teas. The
 * list starts without codes, so a later tap on "Hall" there opens the code that the test has
 * created.
 */
async function open(family: number, model?: number, setup: Parameters<typeof openApp>[1] = {}) {
  const app = await openApp(list, {
    machines: [machine(family, model)],
    lanes: { 7: lanes },
    drinks: { 7: [tea(1, 'Black tea', '{"opt":1,"type":2}'), tea(2, 'Green tea')] },
    pickupCodes: [],
    ...setup,
  })
  await app.tap('pages.market.createOrder')
  await app.tap('Hall')
  await app.see('pages.market.generateCardCoupon')
  return app
}
type App = Awaited<ReturnType<typeof open>>
async function create(app: App) {
  await app.tap('pages.market.generateCardCoupon')
  await app.tap('common.confirm')
}

describe('creates a code for', () => {
  // Taps against the order of the lanes. `laneOrder` keeps the order of the taps for pieces, but
  // follows the lanes for other contents, so the ice cream reads Milk+Cherry+Oats.
  const two = async (app: App) => {
    await app.tap('Oats')
    await app.tap('Cherry')
  }
  /** No more than four cups fit on a code. */
  const fourCups = async (app: App) => {
    await app.fill('pages.market.cupNum', '9')
    await app.press('Enter')
  }
  const oneEach = [
    ['Cherry', '商品数量： 1 商品货道： 02'],
    ['Oats', '商品数量： 1 商品货道： 05'],
  ].flat()
  it.each<[what: string, family: number, model: number, choose: (app: App) => Promise<void>, shows: string[]]>([
    ...[1, 2].map((family): [string, number, number, (app: App) => Promise<void>, string[]] => [
      'pieces of several goods',
      family,
      0,
      async app => {
        await two(app)
        await app.tap('商品数量：2')
        // By `mostOf`, with two pieces chosen Cherry may rise to 10 - 2 + 1 = 9. So 3 stands, and
        // the sum becomes 1 + 3 = 4.
        await app.fill('Cherry 商品数量', '3')
        await app.press('Enter')
        await app.see('商品数量：4')
      },
      ['Oats', '商品数量： 1 商品货道： 05', 'Cherry', '商品数量： 3 商品货道： 02'],
    ]),
    ['an ice cream with sauce and topping', 3, iceCreamII, two, ['Milk+Cherry+Oats', '商品数量： 1']],
    ['plain ice creams', 3, iceCreamII, fourCups, ['Milk', '商品数量： 4 商品货道： 01']],
    ['an ice cream with everything', 3, iceCreamIII, fourCups, ['Milk+Cherry+Nuts', '商品数量： 4']],
    ['juices', 4, 0, fourCups, ['Milk', '商品数量： 4']],
    [
      'drinks with their options',
      5,
      milkTeaV, // lacks room temperature
      async app => {
        await app.tap('Black tea')
        await app.tap('Green tea')
        await app.tap('商品数量：2')
        await app.fill('Green tea 商品数量', '2')
        await app.press('Enter')
        await app.tap('Nuts')
        await app.tap('pages.machine.hotDrink')
        // Only Black tea has an open sweetness. Green tea is fixed at 2, so it must still show
        // "lessSweet" at the end.
        await app.tap('pages.machine.moreSweet')
      },
      [
        'Black tea',
        'Nuts',
        'pages.machine.hotDrink',
        'pages.machine.moreSweet',
        'Green tea',
        '商品数量： 2',
        'pages.machine.lessSweet',
      ],
    ],
    ['pizzas', 10, 0, two, oneEach],
    ['french fries', 15, 0, two, oneEach],
    ['hamburgers', 16, 0, two, oneEach],
    ['french fries with soda', 18, 0, two, oneEach],
  ])('%s (family %i)', async (_, family, model, choose, shows) => {
    const app = await open(family, model)
    await choose(app)
    await create(app)
    await app.at(list)
    await app.tap('Hall')
    for (const text of shows) await app.see(text)
  })
})

it('refuses machines that take no codes, in the list and in the address', async () => {
  const withoutScreen = aMachine({ machine_id: 8, machine_title: 'Gate', machine_has_type: 1, machine_has_screen: 2 })
  // `takesCodes` refuses the first machine for its model and the second for its missing screen,
  // although other machines of both families take codes.
  const machines = [machine(5, milkTeaII), withoutScreen]
  const app = await openApp('managementItem_8/offlineCard/machine', { machines })
  for (const title of ['Hall', 'Gate']) {
    await app.tap(title)
    await app.see('tips.notSupportedNow')
  }
  // The address bypasses the list of machines, so the page has to apply the rule itself. Family 8
  // has no entry in `contents`.
  await app.relaunch('/managementItem_8/addOfflineCard/addOfflineCard?machine={"code":"A7","id":7,"type":8,"dev":445}')
  await app.see('tips.notSupportedNow')
  expect(app.shows('pages.market.generateCardCoupon')).toBe(false)
})

it('creates codes that are valid until a chosen day, even a past one, or for ever', async () => {
  const app = await open(4)
  const [today, lastYear] = [dayOf(), new Date().getFullYear() - 1]
  await app.tap(today)
  await app.tap(String(lastYear))
  await app.tap('common.confirm')
  const chosen = `${lastYear}${today.slice(4)}`
  await app.see(chosen)
  await create(app)
  await app.at(list)
  expect(app.sent(command)).toMatchObject({ vali_time: `${chosen} 23:59:59` })
  await app.tap('pages.market.createOrder')
  await app.tap('Hall')
  await app.tap('pages.market.foreverValid')
  await app.miss(today)
  await create(app)
  await app.at(list)
  expect(app.sent(command)).toMatchObject({ vali_time: '0000-00-00 00:00:00' })
})

it('offers the new day after midnight, but keeps a day that the user has chosen', async () => {
  // Only `Date` is faked, so timers keep running and waits still end. This comes before `open`, so
  // that the page starts on June 14.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-06-14T12:00') })
  const app = await open(4)
  async function sleepUntil(day: string) {
    vi.setSystemTime(new Date(`${day}T08:00`))
    document.dispatchEvent(new Event('visibilitychange'))
    await app.settled()
  }
  await sleepUntil('2026-06-15')
  // The day on offer has moved from June 14 to 15 by itself. Confirming it makes it the user's
  // choice, although it was already shown, so June 16 must not replace it.
  await app.tap('2026-06-15')
  await app.tap('common.confirm')
  await sleepUntil('2026-06-16')
  await create(app)
  await app.at(list)
  expect(app.sent(command)).toMatchObject({ vali_time: '2026-06-15 23:59:59' })
})

it('offers a clerk only his own machines', async () => {
  const app = await openApp('managementItem_8/offlineCard/machine', {
    machines: [machine(4), aMachine({ machine_id: 8, machine_title: 'Gate' })],
    accounts: [accountOf('demo', '', { identity: 2, staff_id: 31, account_level: 2, rule_id: [85, 87] })],
    clerks: [aClerk({ staff_id: 31, machine_id: '7' })],
  })
  // Waits for the clerk's own machine first: a list that is still loading would lack "Gate" too.
  await app.see('Hall')
  expect(app.shows('Gate')).toBe(false)
})

describe('a new code', () => {
  it('is created once, even if its page is left and opened again', async () => {
    const app = await open(4)
    // The reply is held back while the page is left and opened again. The reopened page must still
    // know of the pending request: it asks for no second confirmation, and reports the late
    // success.
    const late = await app.comeBackDuring(
      command,
      () => create(app),
      () => app.tap('Hall'),
    )
    await app.tap('pages.market.generateCardCoupon')
    expect(app.shows('common.confirm')).toBe(false)
    late.reply({ state: 1 })
    await app.see('tips.operateSuccess')
    expect(app.requests(command)).toHaveLength(1)
  })
  it('is created again after a lost reply only if the user confirms it', async () => {
    // A rejected request leaves open whether the server has created the code. The confirmation
    // after the notice only closes it; the next attempt must then ask before it creates another.
    const app = await open(4, 0, { replies: { [command]: () => Promise.reject(new TypeError('lost')) } })
    await create(app)
    await app.see('own.addOfflineCard.unknown')
    await app.tap('common.confirm')
    await app.tap('pages.market.generateCardCoupon')
    await app.see('own.request.makeAgain')
  })
  it('takes up to ten pieces from one lane, even if that holds fewer', async () => {
    const small = lanes.map(one => ({ ...one, channel_stock: 2, channel_capacity: 8 }))
    const app = await open(1, 0, { lanes: { 7: small } })
    await app.tap('Oats')
    await app.tap('商品数量：1')
    // The limit for pieces is `mostPieces`, not the lane's stock of 2 or its capacity of 8, so 11
    // becomes 10.
    await app.fill('Oats 商品数量', '11')
    await app.press('Enter')
    await create(app)
    await app.at(list)
    expect(app.sent(command)!.shopp_arr).toContain('"goods_num":10')
  })
  it('needs goods, and keeps them after a refusal', async () => {
    const app = await open(1, 1, { replies: { [command]: () => ({ state: 0, msg: '库存不足' }) } })
    await app.tap('pages.market.generateCardCoupon')
    await app.see('pages.goods.goodsTip')
    await app.tap('Oats')
    await create(app)
    await app.see('库存不足')
    await app.see('选定(1/8)')
    expect(app.sent('/nomall/channel/index')).toMatchObject({ machine_id: '7', machine_dev: '1' })
    // The lanes keep their ids, but `stillInLanes` compares the goods as well, so the reload takes
    // the selection from 1 to 0.
    app.world.lanes[7] = lanes.map(lane => ({ ...lane, goods_id: 99 })) // other goods than those selected
    await app.drag()
    await app.see('选定(0/8)')
  })
})

describe('a drink', () => {
  it('that is only served hot is hot, and cannot be chosen cold', async () => {
    const hot = { ...tea(1, 'Hot chocolate'), temp: '{"opt":0,"type":3}' }
    const app = await open(5, milkTeaI, { drinks: { 7: [hot] } })
    await app.tap('Hot chocolate')
    await app.tap('商品数量：1')
    await app.tap('Cherry') // the only add-on that fits
    // With `opt` 0 the temperature stays as given. Cherry uses up the single add-on: in
    // `canToggleAddOn` 1 < 1 fails, which locks Nuts.
    expect(['pages.machine.hotDrink', 'pages.machine.normalIce', 'Nuts'].map(app.canTap)).toEqual([true, false, false])
    await create(app)
    await app.at(list)
    await app.tap('Hall')
    await app.see('pages.machine.hotDrink')
  })
  it("can't be selected if its options fail to load", async () => {
    const app = await open(5, milkTeaI, { replies: { [options]: () => ({ state: 0, msg: '' }) } })
    await app.tap('Black tea')
    await app.see('tips.loadFail')
    await app.see('选定(0/2)')
  })
  it('is limited to four cups, and stays selected if the server refuses a reload', async () => {
    const app = await open(5, milkTeaI)
    await app.tap('Black tea')
    await app.tap('商品数量：1')
    await app.fill('Black tea 商品数量', '9')
    await app.press('Enter')
    await app.see('商品数量：4')
    const refusal = app.hold(drinksOf)
    // Counted before the drag, so that the poll can tell when the reload is under way. Only then
    // is the refusal sent.
    const before = app.requests(drinksOf).length
    await app.drag()
    await expect.poll(() => app.requests(drinksOf).length).toBe(before + 1)
    refusal.reply({ state: 0 })
    await app.settled()
    // Black tea must have kept its four cups, or there would be room for Green tea. A refusal
    // taken for an empty list would have removed it through `stillMixed`.
    await app.tap('Green tea')
    await app.see('最多只能选择4个商品')
    expect(app.marked(/\w+ tea/)).toEqual(['Black tea'])
    app.world.drinks[7] = [tea(2, 'Green tea')] // the machine no longer mixes the selected one
    await app.drag()
    await app.see('选定(0/1)')
    await app.see('商品数量：0')
  })
})
