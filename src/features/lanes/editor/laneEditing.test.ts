import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { allMachineDev, familyOf } from '@/deployment/devices'
import { drinksModels } from '@/deployment/models'
import { machineFamilies } from '@/domain/machineFamilies'
import type { TextKey } from '@/language'
import { usePhone } from '@/platform/phone'
import { agent } from '@/session/agent'
import { useForm } from '@/shared/page/useForm'
import { storedLanes, withOlderNames } from '../../../../stand-in/answers/lanes'
import { makeWorld } from '../../../../stand-in/world'
import { oneLane, severalLanes, withDetail, type HandedLane, type LaneBatchSelection } from './editedLanes'
import { mergedGoods, noGoods, withGoods, withPrice, withRate, type LaneGoods } from './goodsOfLane'
import { faultOf } from './laneFault'
import { blankForm, formOfLane, formOfLanes, laneMerges, type LaneForm } from './laneForm'
import { isMeasured, maxCapacity, partsOf } from './laneParts'
import { savesOf } from './laneSaves'

const { coffeeI, coffeeII, coffeeIII, coffeeV, coffeeVII, coffeeVIII } = allMachineDev
const { milkTeaI, milkTeaX, iceCreamI, iceCreamII } = allMachineDev

const cola: HandedLane = {
  machine_id: 7,
  machine_dev: 1,
  channel_device_type: 1,
  channel_id: 70,
  channel_name: '15',
  new_channel_name: '05',
  channel_state: 1,
  channel_stock: 3,
  channel_capacity: 8,
  channel_warn: 2,
  channel_goods_id: 40,
  channel_goods_title: 'Cola',
  channel_goods_cover: '',
  channel_goods_cost_price: 2,
  channel_goods_price: 3.5,
  channel_goods_promotion_price: 0,
  channel_goods_member_price: '3.00',
  goods_tax: 6,
}
const detail = {
  goods_cold_price: 1.5,
  goods_master_id: 4,
  goods_size: '0.00', // an amount may be a text
  goods_water_size: 0,
  water1_size: 0,
  water2_size: 0,
  water3_size: 0,
  channel_capacity: 99, // ignored: the list's value counts
}
/** An editor for one lane. `more` overrides its fields. */
function one(family: number, model: number, number: string, more: Partial<HandedLane> = {}, isVirtual = false) {
  const lane = { ...cola, channel_device_type: family, machine_dev: model, new_channel_name: number, ...more }
  const read = withDetail(lane, { ...detail, ...more, goods_id: lane.channel_goods_id })
  const lanes = oneLane(read, isVirtual)
  return { lanes, form: formOfLane(lanes, read) }
}
/** An editor for two lanes, of which only the first has goods. */
function two(family: number, more: Partial<LaneBatchSelection> = {}) {
  const batch = {
    machineId: 7,
    machineType: family,
    machineDev: 1,
    channelNum: ['01', '02'],
    hChannelNum: ['11', '12'],
    channelIds: [71, 72],
    channelStyles: [1, 1],
    goodsIds: [4, -1],
    channelGoodsIds: [41, 0],
    moreCapacity: [8, 6],
    ...more,
  }
  const lanes = severalLanes(batch, [])
  return { lanes, form: formOfLanes(lanes) }
}
type Editor = ReturnType<typeof one>
const tea = {
  master_id: 9,
  master_title: 'Tea',
  master_cover: 'tea.png',
  master_cate: 2,
  goods_cate_name: 'Drinks',
  master_cost_price: 1,
  master_price: '4.00',
  master_promotion_price: 3,
  master_member_price: 2,
  master_discount_rate: 75,
}

let sentRequests: string[] = []
beforeEach(() => {
  sentRequests = []
  agent.agent_info = { agent_id: 1, identity: 1, account_id: 12, account_level: 2, token: 'token' }
  usePhone({ sendChange: (...change) => fetch(...change) })
  vi.stubGlobal('fetch', async (address: string, { body }: RequestInit) => {
    const account = '&account_id=12&account_level=2&os=3'
    sentRequests.push(`${new URL(address).pathname} ${decodeURIComponent(String(body)).replace(account, '')}`)
    return Response.json({ state: 1 })
  })
})
afterEach(() => void vi.unstubAllGlobals())
/** The user's changes, to the lane or its goods. */
type Changes = Partial<Omit<LaneForm, 'goods'> & LaneGoods>
const changed = (form: LaneForm, changes: Changes): LaneForm => ({
  ...form,
  ...changes,
  goods: { ...form.goods, ...changes },
})
/** The requests that a save sends: paths with their fields. */
async function saved({ lanes, form }: Editor, changes: Changes = {}) {
  const held = () => ({ lanes, form: changed(form, changes) })
  for (const save of savesOf(held, field => field in changes)) await save()
  return sentRequests
}

const usual = 'pick number goods price prices category stock capacity threshold state'
const supplies = 'pick number goods category stock capacity threshold state'
it.each<[string, Editor, shows: string, path: string]>([
  ['vending', one(1, 1, '05'), usual, 'channel/update'],
  ['vending, empty', one(1, 1, '05', { channel_goods_id: 0 }), usual, 'channel/create'],
  [
    'vending, compartment',
    one(1, 1, '05', { channel_style: 2 }),
    `locker ${usual.replace(' capacity threshold', '')}`,
    'channel/update',
  ],
  ['fresh food, locker', one(2, 9, '25', { channel_style: 2, channel_self: 1 }), 'locker', 'channel/update'],
  ['ice cream', one(3, iceCreamII, '01'), 'pick number goods price prices category state', 'channel/update'],
  ['ice cream, sauce', one(3, iceCreamII, '03'), usual.replace('state', 'volume state'), 'channel/update'],
  ['ice cream, cups', one(3, iceCreamII, '08'), supplies, 'channel/update'],
  ['ice cream I', one(3, iceCreamI, '02'), 'pick number goods price prices category state', 'channel/update'],
  ['juice, fruit', one(4, 10, '01'), usual, 'channel/update'],
  ['juice, lids', one(4, 10, '03'), 'pick number goods category state', 'channel/update'],
  ['milk tea, cups', one(5, milkTeaI, '01'), supplies, 'channel/update'],
  ['milk tea, syrup', one(5, milkTeaI, '06'), supplies.replace('state', 'volume state'), 'channel/update'],
  ['weighing cabinet', one(6, 1, '02'), `${usual} weighing`, 'channel/update'],
  ['boxed meals', one(7, 415, '02'), usual, 'channel/update'],
  ['coffee, beans', one(8, coffeeV, '03'), supplies.replace('state', 'volume beans state'), 'channel/update'],
  ['coffee, powder', one(8, coffeeVII, '13'), supplies.replace('state', 'volume water state'), 'channel/update'],
  ['coffee I, a virtual lane', one(8, coffeeI, '18', {}, true), 'number goods category volume', 'channel/update'],
  ['coffee II, a virtual lane', one(8, coffeeII, '20', {}, true), 'number goods category volume', 'channel/update'],
  [
    'coffee III, a virtual lane',
    one(8, coffeeIII, '17', {}, true),
    'number goods category stock capacity threshold volume state',
    'channel/update',
  ],
  [
    'coffee VII, lane 20',
    one(8, coffeeVII, '20'),
    'number goods category stock capacity threshold volume state',
    'channel/update',
  ],
  [
    'coffee VIII, lids',
    one(8, coffeeVIII, '05'),
    'pick number goods cupLid category stock capacity threshold volume state',
    'ketchup/update',
  ],
  ["children's car", one(9, 511, '01'), 'pick number goods category fare car state', 'channel/update'],
  ['pizza', one(10, 0, '01'), usual.replace('category', 'coldPrice category'), 'channel/update'],
  ['do-it-yourself tea', one(11, 0, '01'), usual, 'channel/update'],
  ['yogurt', one(12, 0, '01'), usual, 'channel/update'],
  ['noodles', one(13, 0, '01'), usual, 'channel/update'],
  ['cotton candy', one(14, 0, '01'), usual, 'channel/update'],
  ['cotton candy, lane 5', one(14, 0, '05'), 'goods price prices stock capacity threshold state', 'channel/update'],
  ['french fries', one(15, 0, '01'), usual, 'channel/update'],
  ['french fries, sauce', one(15, 0, '121'), usual, 'ketchup/update'],
  ['french fries, empty', one(15, 0, '126', { channel_goods_id: 0 }), usual, 'ketchup/create'],
  ['hamburgers', one(16, 0, '01'), usual.replace('category', 'coldPrice category'), 'channel/update'],
  ['soda, sauce', one(18, 0, '11'), usual, 'ketchup/update'],
  ['several lanes, before the user picks goods', two(1), 'pick number capacity', 'channel/set'],
  ['several compartments', two(1, { channelStyles: [2, 2] }), 'locker pick number', 'channel/set'],
  ['a compartment and a spring', two(1, { channelStyles: [2, 1] }), 'pick number', 'channel/set'],
  ["several children's cars", two(9), 'pick number fare', 'channel/set'],
  ['several lanes of pizza, whose capacity is fixed', two(10), 'pick number', 'channel/set'],
  ['several lanes of french fries', two(15), 'pick number', 'channel/set'],
  ['several lanes of hamburgers', two(16), 'pick number', 'channel/set'],
  ['several lanes of fries and soda', two(18), 'pick number', 'channel/set'],
])('shows the right parts of the editor, and saves with the right request: %s', async (_, editor, shows, path) => {
  expect(partsOf(editor.lanes, editor.form).join(' ')).toBe(shows)
  expect(await saved(editor)).toEqual([expect.stringContaining(`/new_admin/${path} `)])
})
it('shows the goods that several lanes will get', () => {
  const { lanes, form } = two(1)
  expect(partsOf(lanes, { ...form, goods: withGoods(form.goods, tea) })).toEqual([
    'pick',
    'number',
    'goods',
    'price',
    'category',
    'capacity',
  ])
})

/** A change, and the error that is reported after it, if any. Each change fixes the previous error. */
type Mending = [change: Changes, says?: TextKey]
const prices: Mending[] = [
  [{ name: '' }, 'pages.goods.goodsTip'],
  [{ name: 'Tea', price: '' }, 'pages.goods.retailPriceTip1'],
  [{ price: '0.01' }, 'pages.goods.retailPriceTip2'],
  [{ price: '0.02', discountPrice: '0.02' }, 'pages.goods.discountPriceTip1'],
  [{ discountPrice: '0.00' }, 'pages.goods.discountPriceTip2'],
  [{ price: 5, discountPrice: '4.00', memberPrice: 4 }, 'pages.goods.membershipPriceTip1'],
  [{ discountPrice: 0, memberPrice: '5.00' }, 'pages.goods.membershipPriceTip2'],
]
const retail: Mending[] = [...prices.slice(0, 3), [{ price: '0.02', discountPrice: '0.02' }]]
const onlyGoods: Mending[] = [[{ name: '', price: '', stock: 99 }, 'pages.goods.goodsTip'], [{ name: 'Tea', stock: 1 }]]
const fare: Mending[] = [
  [{ name: '', price: '' }, 'pages.goods.goodsTip'],
  [{ name: 'Car', firstMinutes: 30, firstPrice: '1', laterPrice: 0.5 }, 'pages.goods.unsetBillRule'],
]
it.each<[string, Editor, Mending[]]>([
  [
    'vending',
    one(1, 1, '05'),
    [...prices, [{ memberPrice: '', stock: 9 }, 'pages.goods.stockLessThanCapacity'], [{ capacity: 9 }]],
  ],
  ['vending, stored with too much stock', one(1, 1, '05', { channel_stock: 20 }), [[{ price: 4 }]]],
  ['several lanes, which show only the retail price', two(1), retail],
  ['several sauces, which need a retail price, unlike a single one', two(18, { channelNum: ['11', '12'] }), retail],
  ['ice cream, cups, which have no price', one(3, iceCreamII, '08'), onlyGoods],
  ['juice, lids, which have no price', one(4, 10, '03'), onlyGoods],
  ['a locker, whose prices and stock are hidden', one(2, 9, '25', { channel_style: 2, channel_self: 1 }), onlyGoods],
  ["a virtual lane, whose goods can't be changed here", one(8, coffeeI, '18', {}, true), [[{ name: '' }]]],
  ['a sauce', one(18, 0, '11'), onlyGoods],
  ['milk tea', one(5, milkTeaI, '06'), onlyGoods],
  ['coffee', one(8, coffeeI, '06'), onlyGoods],
  ['cotton candy', one(14, 0, '01'), onlyGoods],
  [
    'weighing cabinet',
    one(6, 1, '01'),
    [
      ...prices,
      [{ memberPrice: '', weighing: { byPiece: true, pieceWeight: '' } }, 'pages.goods.weightTip'],
      [{ weighing: { byPiece: true, pieceWeight: '250g' } }],
    ],
  ],
  [
    "children's car",
    one(9, 511, '01'),
    [
      ...fare,
      [{ highestFare: 20 }, 'pages.goods.carIDTip'],
      [{ carId: 'C1' }, 'pages.goods.remoteControlIDTip'],
      [{ boardId: 'B1' }],
    ],
  ],
  ["several children's cars", two(9), [...fare, [{ highestFare: 20 }]]],
])('reports the first error, if any: %s', (_, { lanes, form: start }, mendings) => {
  let form = changed(start, { id: 9 })
  for (const [change, says] of mendings) {
    form = changed(form, change)
    expect([change, faultOf(lanes, form, field => form[field] !== start[field])]).toEqual([change, says])
  }
})

// -1 tells the server to keep a value.
describe('a save sends the right fields for', () => {
  const lane = 'state=1&price=3.5&prom_price=3.20&menb_price=3&cost_price=2&cold_price=1.5'
  const changes = { discountPrice: '3.20' }
  it.each<[string, Editor, Changes, string[]]>([
    [
      'a lane with goods, and a new stock',
      one(1, 1, '05'),
      { ...changes, stock: 5 },
      [
        `/new_admin/channel/update name=15&show_name=05&${lane}&stock=5&capacity=-1&warn=2&master_id=4&rate=0&machine_id=7&agent_id=1&channel_id=70&goods_id=40&size=&water_size=&water1_size=&water2_size=&water3_size=`,
      ],
    ],
    [
      'a lane for coffee beans, without goods',
      one(8, coffeeV, '03', { channel_goods_id: 0 }),
      { ...changes, setsCapacity: false, volume: 10, injectedWater: '1.5' },
      [
        `/new_admin/channel/create name=15&show_name=03&${lane}&stock=3&capacity=-1&warn=2&master_id=4&rate=0&machine_id=7&agent_id=1&channel_id=70&size=10&water_size=&water1_size=1.5&water2_size=5&water3_size=33`,
      ],
    ],
    [
      'a sauce',
      one(15, 0, '124'),
      changes,
      [
        `/new_admin/ketchup/update name=15&${lane}&stock=-1&capacity=24&warn=2&show_name=124&master_id=4&rate=0&agent_id=1&machine_id=7&size=&water_size=&channel_id=70&goods_id=40`,
      ],
    ],
    [
      'cup lids without goods',
      one(8, coffeeVIII, '05', { channel_goods_id: 0, channel_capacity: 9 }),
      { ...changes, cupLidPrice: '0.50', volume: 0 },
      [
        `/new_admin/ketchup/create name=15&${lane.replace('3.5', '0.50')}&stock=3&capacity=9&warn=2&show_name=05&master_id=4&rate=0&agent_id=1&machine_id=7&size=&water_size=10`,
      ],
    ],
    [
      'several lanes',
      two(1),
      { id: 9, price: '4.00' },
      [
        '/new_admin/channel/set name=11,12&price=4.00&capacity=8,6&show_name=01,02&master_id=9&agent_id=1&machine_id=7&channel_id=71,72&goods_id=41,0',
      ],
    ],
    [
      'several lanes with the same new capacity',
      two(1),
      { id: 9, setsCapacity: true, capacity: 10 },
      [expect.stringMatching(/&capacity=10,10&/) as string],
    ],
    [
      'selling by the piece, which takes a second request',
      one(6, 1, '01'),
      { weighing: { byPiece: true, pieceWeight: '250g' } },
      [
        expect.stringMatching('/new_admin/channel/update ') as string,
        '/nomall/channel/channel_machine_goods agent_id=1&machine_id=7&machine_has_type=6&channel_name_show=01&channel_name=15&channel_capacity=-1&channel_stock=-1&goods_id=4&channel_status=1&goods_price=3.5&goods_promotion_price=0&goods_member_price=3&goods_cost_price=2&goods_discount_rate=0&goods_size=&goods_calorie=&channel_warn=2&default_capacity=8&channel_self=0&channel_compute_type=2&channel_compute_weight=250&channel_hot=&channel_before_time=&channel_before_money=&channel_after_money=&channel_top_money=&channel_cid=&channel_mid=&channel_temp=&goods_tax=6&goods_water_size=&cold_price=1.5',
      ],
    ],
    [
      'several lanes of a weighing cabinet, reset to sell by weight',
      two(6),
      { id: 9, weighing: { byPiece: false, pieceWeight: '' } },
      [
        expect.stringMatching('/new_admin/channel/set ') as string,
        expect.stringMatching(/&channel_self=-1&channel_compute_type=1&channel_compute_weight=500&/) as string,
      ],
    ],
    [
      'several lanes that stop being lockers',
      two(1, { channelStyles: [2, 2] }),
      { id: 9, isLocker: false },
      [expect.stringMatching('/new_admin/channel/set ') as string, expect.stringMatching(/&channel_self=0&/) as string],
    ],
    [
      "the fare of several children's cars, whose other values stay",
      two(9),
      { id: 9, firstMinutes: 30, firstPrice: '1', laterPrice: 0.5, highestFare: 20 },
      [
        expect.stringMatching('/new_admin/channel/set ') as string,
        expect.stringMatching(
          /channel_stock=-1&.*&channel_status=-1&.*&channel_warn=-1&.*&channel_self=-1&.*&channel_before_time=30&channel_before_money=1&channel_after_money=0.5&channel_top_money=20&channel_cid=-1&channel_mid=-1&.*&cold_price=-1$/,
        ) as string,
      ],
    ],
  ])('%s', async (_, editor, changes, requests) => expect(await saved(editor, changes)).toEqual(requests))

  it.each([
    ['firstMinutes', 'channel_before_time'],
    ['firstPrice', 'channel_before_money'],
    ['laterPrice', 'channel_after_money'],
    ['highestFare', 'channel_top_money'],
    ['carId', 'channel_cid'],
    ['boardId', 'channel_mid'],
  ])("a children's car of which only `%s` has changed", async (field, sentAs) =>
    expect(await saved(one(9, 511, '01'), { [field]: 7 })).toEqual([
      expect.stringMatching('/new_admin/channel/update '),
      expect.stringContaining(`&${sentAs}=7&`),
    ]),
  )

  it.each<[string, Editor, string]>([
    ['boxed meals', one(7, 415, '02', { channel_hot: 90 }), 'channel_hot=90'],
    ['noodles', one(13, 0, '19', { channel_hot: 80 }), 'channel_hot=80'],
    ['french fries', one(15, 0, '01', { channel_hot: 70, channel_temp: 180 }), 'channel_hot=70.*&channel_temp=180'],
  ])('a new locker, which keeps how %s are heated', async (_, editor, heating) =>
    expect(await saved(editor, { isLocker: true })).toEqual([
      expect.stringMatching('/new_admin/channel/update '),
      expect.stringMatching(`&channel_self=1&.*&${heating}&`),
    ]),
  )

  it('a lane whose detail the server refuses', async () => {
    const read = withDetail({ ...cola, cold_price: 5 }, undefined)
    const lanes = oneLane(read, false)
    const form = formOfLane(lanes, read)
    await saved({ lanes, form }, { setsStock: false })
    await saved({ lanes, form: { ...form, goods: withGoods(form.goods, tea) } })
    expect(sentRequests).toEqual([
      expect.stringMatching(/cold_price=5&stock=-1&.*&master_id=-1&.*&goods_id=40&/),
      expect.stringMatching(
        /&price=4&prom_price=3&menb_price=2&cost_price=1&cold_price=5&stock=-1&.*&master_id=9&rate=75&.*&goods_id=40&/,
      ),
    ])
  })
  it('the first goods of a lane whose stock stays as it is', async () => {
    const read = withDetail({ ...cola, channel_goods_id: 0, goods_master_id: 0 }, undefined)
    const lanes = oneLane(read, false)
    await saved({ lanes, form: formOfLane(lanes, read) }, { id: 9, name: 'Tea', setsStock: false })
    expect(sentRequests).toEqual([expect.stringMatching(/channel\/create .*&stock=-1&.*&master_id=9&/)])
    const { lanes: unknown, form } = one(1, 1, '05', { channel_goods_id: 0 })
    await saved({ lanes: { ...unknown, lacksGoods: true }, form }, { id: 9, name: 'Tea', setsStock: false })
    expect(sentRequests[1]).toMatch(/channel\/create .*&stock=0&/)
  })
})

const none = { channel_stock: 0, channel_capacity: 0, channel_warn: 0 }
const neverSetUp = { ...none, channel_goods_id: 0 }
/** `most`: the highest capacity. `isMl`: the amounts are in ml, not pieces. */
it.each<[string, Editor, Partial<LaneForm> & { most?: number; isMl?: boolean }]>([
  ['sauce', one(15, 0, '121'), { stock: 3, keptStock: 38, capacity: 38, most: 38 }],
  ['soda, sauce', one(18, 0, '14'), { stock: 3, keptStock: 24, capacity: 24, most: 24 }],
  ['sauce, never set up', one(15, 0, '121', neverSetUp), { stock: 0, keptStock: 38, capacity: 38 }],
  ['vending, never set up, without a state', one(1, 1, '05', { ...neverSetUp, channel_state: 0 }), { state: 1 }],
  ['coffee, never set up', one(8, coffeeI, '06', neverSetUp), { stock: 0, capacity: 900, threshold: 0 }],
  ['milk tea X, never set up', one(5, milkTeaX, '06', neverSetUp), { capacity: 900 }],
  ['milk tea I, never set up', one(5, milkTeaI, '06', neverSetUp), { capacity: 0 }],
  ['coffee VII, never set up', one(8, coffeeVII, '07', neverSetUp), { stock: 0, capacity: 900, threshold: 10 }],
  [
    'coffee VIII, foam, never set up',
    one(8, coffeeVIII, '12', neverSetUp),
    { stock: 99999, capacity: 99999, threshold: 100, volume: 6 },
  ],
  ['coffee VIII, foam, sold out', one(8, coffeeVIII, '12', none), { stock: 0, capacity: 0, threshold: 0 }],
  [
    'vending',
    one(1, 1, '05', { cate: 'Drinks' }),
    { most: 99999, isMl: false, goods: expect.objectContaining({ category: 'Drinks', cost: 2 }) as LaneGoods },
  ],
  ['vending, compartment', one(1, 1, '05', { channel_style: 2 }), { most: 1 }],
  ['ice cream, sauce', one(3, iceCreamII, '04'), { most: 1800, isMl: true }],
  ['ice cream, topping', one(3, iceCreamII, '05'), { most: 1000, isMl: true }],
  ['ice cream, cups', one(3, iceCreamII, '08'), { most: 100, isMl: false }],
  ['milk tea, cups', one(5, milkTeaI, '04'), { most: 99999, isMl: false }],
  ['milk tea, syrup', one(5, milkTeaI, '05'), { isMl: true }],
  ['weighing cabinet', one(6, 1, '01'), { most: 20000 }],
  ['coffee, cups', one(8, coffeeI, '05'), { isMl: false }],
  ['coffee, ingredient', one(8, coffeeI, '06'), { isMl: true }],
  ['pizza', one(10, 0, '01'), { most: 1 }],
  ['french fries', one(15, 0, '01'), { most: 1 }],
  ['noodles that are heated', one(13, 0, '19'), { most: 1 }],
  ['noodles', one(13, 0, '18'), { most: 10 }],
  ['several lanes of noodles', two(13), { most: 10 }],
  ['several lanes of noodles, of which one is heated', two(13, { channelNum: ['18', '19'] }), { most: 1 }],
  ['several lanes', two(1), { setsCapacity: false, capacity: 6 }],
])(
  'fills in stored values or defaults, and limits the capacity: %s',
  (_, { lanes, form }, { most, isMl, ...starts }) => {
    expect(form).toMatchObject(starts)
    if (most) expect(maxCapacity(lanes)).toBe(most)
    if (isMl !== undefined) expect(isMeasured(lanes)).toBe(isMl)
  },
)

describe('saving an unchanged lane keeps', () => {
  it.each<[string, Editor, string]>([
    ["a state that the editor doesn't offer", one(4, 10, '02', { channel_state: 4 }), 'state=4&'],
    ['a state where the editor offers none', one(4, 10, '04', { channel_state: 4 }), 'state=4&'],
    ['a full sauce', one(15, 0, '121', { channel_stock: 38, channel_capacity: 38 }), 'stock=-1&capacity=-1&'],
    ['a stock above the capacity', one(1, 1, '05', { channel_stock: 20 }), 'stock=-1&capacity=-1&warn=2&'],
    ['a low-stock threshold above the capacity', one(1, 1, '05', { channel_warn: 90 }), 'warn=90&'],
    [
      "prices that arrive as texts, and a discount rate that doesn't match them",
      one(10, 0, '05', {
        channel_goods_price: '3.50',
        channel_goods_promotion_price: '2.80',
        channel_goods_discount_rate: 55,
      }),
      'price=3.5&prom_price=2.8&menb_price=3&cost_price=2&cold_price=1.5&stock=-1&capacity=-1&warn=2&master_id=4&rate=55&',
    ],
    ['a member price above the others', one(1, 1, '05', { channel_goods_member_price: 9 }), 'menb_price=9&'],
    ['beans without water', one(8, coffeeV, '03'), 'size=&water_size=&water1_size=&water2_size=&water3_size='],
    [
      'the volumes of beans and their waters',
      one(8, coffeeV, '03', { goods_size: 8, water1_size: 1, water2_size: 2, water3_size: 3 }),
      'size=8&water_size=&water1_size=1&water2_size=2&water3_size=3',
    ],
    [
      'the volumes of powder and its water',
      one(8, coffeeVII, '13', { goods_size: 2, goods_water_size: 13 }),
      'size=2&water_size=13&',
    ],
    ['the price of cup lids', one(8, coffeeVIII, '05'), 'price=3.5&'],
  ])('%s', async (_, editor, sent) => {
    expect(await saved(editor)).toEqual([expect.stringContaining(sent)])
  })

  it('the amounts of sold-out lanes, in every kind of machine', async () => {
    const machines = [
      ...Object.values(machineFamilies).map(family => [family, 1] as const),
      ...drinksModels.map(model => [familyOf(model), allMachineDev[model]] as const),
    ]
    for (const [family, model] of machines)
      for (let lane = 1; lane <= 20; lane++) await saved(one(family, model, String(lane).padStart(2, '0'), none))
    const isKept = /&stock=-1&capacity=(-1|38|24)&warn=0&/ // the machine fixes the capacity of its sauce lanes
    expect(sentRequests.filter(request => !isKept.test(request))).toEqual([])
  })
})

it('finds no error in the lanes of the example data', () => {
  const world = makeWorld()
  const faults = world.machines.flatMap(({ machine_id, machine_has_type, machine_has_dev: machine_dev }) =>
    storedLanes(world, machine_id).flatMap(lane => {
      const handed = { ...withOlderNames(lane, machine_has_type), machine_id, machine_dev } as HandedLane
      const read = withDetail(handed, { ...lane, goods_cold_price: lane.cold_price })
      const lanes = oneLane(read, false)
      const fault = lane.goods_id && faultOf(lanes, formOfLane(lanes, read), () => false)
      return fault ? `${machine_has_type} ${machine_dev} ${lane.channel_name} ${lane.goods_title}: ${fault}` : []
    }),
  )
  expect(faults).toEqual([])
})

describe('when two people change the prices of a lane, the merge', () => {
  const base: LaneGoods = { ...noGoods, name: 'Tea', cost: 2, price: 10, discountPrice: 8, rate: 80 }
  it.each<[string, mine: LaneGoods, theirs: Partial<LaneGoods>, both: Partial<LaneGoods>]>([
    [
      'keeps a typed discount rate, and adapts the discount price',
      withRate(base, '50.00'),
      { price: 20, discountPrice: 8, rate: 40 },
      { price: 20, discountPrice: '10.00', rate: '50.00' },
    ],
    [
      'keeps a typed discount price, and adapts the rate',
      withPrice(base, 'discountPrice', '5.00'),
      { price: 20, discountPrice: 8, rate: 40 },
      { price: 20, discountPrice: '5.00', rate: '25.00' },
    ],
    [
      "adapts the rate to a typed retail price and a colleague's discount price",
      withPrice(base, 'price', '20.00'),
      { discountPrice: 5, rate: 50 },
      { price: '20.00', discountPrice: 5, rate: '25.00' },
    ],
    [
      'keeps a stored rate if neither the retail nor the discount price has changed',
      withPrice(base, 'cost', '3.00'),
      { memberPrice: 6, rate: 79 },
      { cost: '3.00', memberPrice: 6, rate: 79 },
    ],
    [
      'ignores prices that the user has restored',
      withPrice(
        withRate(withPrice(withPrice(base, 'memberPrice', '7'), 'memberPrice', '0'), '50'),
        'discountPrice',
        '8.00',
      ),
      { price: 20, discountPrice: 12, memberPrice: 9, rate: 60 },
      { price: 20, discountPrice: 12, memberPrice: 9, rate: 60 },
    ],
    [
      'ignores a rate that the user has restored',
      withRate(withRate(base, '50.00'), '80.00'),
      { price: 20, discountPrice: 15, rate: 75 },
      { price: 20, discountPrice: 15, rate: 75 },
    ],
  ])('%s', (_, mine, theirs, both) => {
    const form = useForm({ goods: base }, { goods: mergedGoods })
    form.values.goods = mine
    form.take({ goods: { ...base, ...theirs } })
    expect(form.values.goods).toMatchObject(both)
  })
})

it('ignores a typed weight of a piece while the goods are sold by weight', () => {
  const byWeight = { byPiece: false, pieceWeight: '' }
  const form = useForm({ ...blankForm, weighing: byWeight }, laneMerges)
  form.values.weighing = { byPiece: false, pieceWeight: '250g' } // typed before "by weight" was chosen again
  expect(form.isTouched()).toBe(false)
  const theirs = { byPiece: true, pieceWeight: '300g' }
  form.take({ weighing: theirs })
  expect(form.values.weighing).toEqual(theirs)
})

describe('prices', () => {
  const { goods } = one(1, 1, '05', { channel_goods_promotion_price: 2.8 }).form
  it.each([
    [
      'get a new discount rate if the retail price changes',
      withPrice(goods, 'price', '4.00'),
      { discountPrice: 2.8, rate: '70.00' },
    ],
    [
      'get a new discount rate if the discount price changes',
      withPrice(goods, 'discountPrice', '1.75'),
      { discountPrice: '1.75', rate: '50.00' },
    ],
    ['are removed by a 0', withPrice(goods, 'memberPrice', '0.00'), { memberPrice: 0 }],
    ['can be emptied', withPrice(goods, 'coldPrice', ''), { coldPrice: '' }],
    [
      'keep a typed rate when the retail price changes',
      withPrice(withRate(goods, '50.00'), 'price', '8.00'),
      { discountPrice: '4.00', rate: '50.00' },
    ],
    ['follow from a typed rate', withRate(goods, '90.00'), { discountPrice: '3.15', rate: '90.00' }],
    ['are rounded to two decimals', withRate({ ...goods, price: 1.5 }, '85.00'), { discountPrice: '1.27' }],
    [
      'lose the discount if the rate is 0',
      withRate({ ...goods, rate: '80.00' }, '0.00'),
      { discountPrice: 0, rate: 0 },
    ],
    ['lose the discount if the rate is 100%', withRate(goods, '100.00'), { discountPrice: 0, rate: 0 }],
  ])('%s', (_, changed, becomes) => expect(changed).toMatchObject(becomes))
})
