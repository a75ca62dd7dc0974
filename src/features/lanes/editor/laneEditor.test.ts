import { describe, expect, it } from 'vitest'
import { openApp, type Setup } from '@kit'
import { t } from '@/language'
import type { PagePath } from '@/navigation/pages'
import { storedLanes } from '../../../../stand-in/answers/lanes'
import { makeWorld } from '../../../../stand-in/world'

const { machines } = makeWorld()
const families = [...new Set(machines.map(machine => machine.machine_has_type))]
const grid = 'managementItem_5/machineChannel/machineChannel'
const editor = 'managementItem_5/channelDetail/channelDetail'
const info = '/new_admin/channel/info'
const update = '/new_admin/channel/update'

/** Opens the lane grid of a family's first machine. */
async function openLanes(family: number, setup: Setup = {}) {
  const { machine_id, machine_has_dev } = machines.find(machine => machine.machine_has_type === family)!
  const page = `/${grid}?machine_id=${machine_id}&machine_type=${family}&machine_dev=${machine_has_dev}` as PagePath
  const app = await openApp(page, setup)
  const lanes = () => storedLanes(app.world, machine_id)
  const lane = (number: string) => lanes().find(one => one.channel_name_show === number)!
  const open = async (number: string) => {
    await app.tap(`货道号：${number}`)
    await app.at(editor)
  }
  /** Opens the editor for the first two lanes together. */
  const openTogether = async () => {
    await app.tap('common.batchOperation')
    await app.see('common.batchSet')
    for (const number of ['01', '02']) await app.tap(`货道号：${number}`)
    await app.tap('common.batchSet')
  }
  const confirm = async () => {
    await app.tap('common.confirm')
    await app.see('是否')
    await app.tap('common.confirm')
  }
  return { app, page, lanes, lane, open, openTogether, confirm }
}

async function chooseCola({ tap }: Awaited<ReturnType<typeof openApp>>) {
  for (const step of ['pages.goods.changeGoods', 'Cola 330 ml', 'common.confirm']) await tap(step)
}

describe('a save stores', () => {
  it('other goods at a new price', async () => {
    const { app, lane, open, confirm } = await openLanes(1)
    await open('01')
    await chooseCola(app)
    expect(app.sent('/new_admin/good/cloud_agent_list')).toMatchObject({ is_phone: '0' })
    await app.fill('pages.goods.retailPrice', '4,5')
    await app.fill('pages.goods.discountPrice', '4')
    await app.fill('pages.goods.membershipPrice', '3')
    await app.fill('pages.goods.costPrice', '2')
    lane('01').channel_stock = 1 // customers buy meanwhile
    await confirm()
    await app.see('tips.setSuccess')
    await app.at(grid)
    await app.see('4.50')
    expect(lane('01')).toMatchObject({
      goods_title: 'Cola 330 ml',
      goods_price: 4.5,
      goods_promotion_price: 4,
      goods_member_price: 3,
      goods_cost_price: 2,
      channel_stock: 1,
    })
  })
  it('a lane whose amounts have thousands separators', async () => {
    const { app, page, lane, open, confirm } = await openLanes(1)
    Object.assign(lane('01'), { channel_stock: '1,234', channel_capacity: '12,000' })
    await app.relaunch(page)
    await open('01')
    await expect.poll(() => app.value('pages.goods.stock')).toBe('1234')
    expect(app.value('pages.goods.capacity')).toBe('12000')
    await app.fill('pages.goods.retailPrice', '4.5')
    await confirm()
    await app.see('tips.setSuccess')
    expect(app.sent(update)).toMatchObject({ price: '4.50', stock: '-1', capacity: '-1' }) // -1: unchanged
  })
  it('the same goods in several lanes, which keep their capacities until one is set for all', async () => {
    const { app, lane, openTogether, confirm } = await openLanes(1)
    await openTogether()
    await app.tap('common.confirm')
    await app.see('pages.goods.goodsTip')
    await chooseCola(app)
    await confirm()
    await app.at(grid)
    const held = () => ['01', '02'].map(lane).map(one => [one.goods_title, one.channel_capacity])
    expect(held()).toEqual([6, 8].map(capacity => ['Cola 330 ml', capacity]))
    await openTogether()
    await chooseCola(app)
    await app.tap('own.ask.changeCapacity')
    expect(app.value('pages.goods.capacity')).toBe('8') // the highest stock: the smallest capacity is lower
    await app.fill('pages.goods.capacity', '6')
    await app.tap('common.confirm')
    await app.see('pages.goods.stockLessThanCapacity')
    await app.fill('pages.goods.capacity', '20')
    await confirm()
    await app.at(grid)
    expect(held()).toEqual([20, 20].map(capacity => ['Cola 330 ml', capacity]))
  })
  it('the capacity that the user has seen for several lanes, even if customers buy meanwhile', async () => {
    const { app, lane, openTogether, confirm } = await openLanes(1)
    await openTogether()
    await chooseCola(app)
    await app.tap('own.ask.changeCapacity')
    expect(app.value('pages.goods.capacity')).toBe('8')
    for (const number of ['01', '02']) lane(number).channel_stock = 5
    await confirm()
    await app.at(grid)
    expect(['01', '02'].map(number => lane(number).channel_capacity)).toEqual([8, 8])
  })
  it('goods in several lanes after naming their discount and member price, if any', async () => {
    const { app, openTogether } = await openLanes(1)
    const cola = app.world.goods.find(({ master_title }) => master_title === 'Cola 330 ml')!
    const asks = async (prices: object) => {
      Object.assign(cola, prices)
      await openTogether()
      await chooseCola(app)
      await app.fill('pages.goods.retailPrice', '6')
      await app.tap('common.confirm')
      await app.see('是否修改选中的2个货道？')
    }
    await asks({ master_promotion_price: 3.15, master_member_price: 3 })
    await app.see('折扣价：3.15 会员价：3.00')
    await app.tap('common.cancel')
    await app.back()
    await asks({ master_promotion_price: 0, master_member_price: '0.00' })
    expect(app.shows('会员价')).toBe(false)
  })
  it('the same goods in several lanes despite a lost reply, without reporting a failure', async () => {
    const { app, lane, openTogether, confirm } = await openLanes(1)
    await openTogether()
    await chooseCola(app)
    app.loseNextReply()
    await confirm()
    await app.see(t('own.request.unknownIn', [t('pages.machine.machineChannel')]))
    expect(app.shows('own.request.notStored')).toBe(false)
    expect(lane('01').goods_title).toBe('Cola 330 ml')
  })
  it('goods in one of several lanes that were never set up', async () => {
    const { app, lane, confirm } = await openLanes(1)
    const none = { channel_id: 0, goods_id: 0, goods_master_id: 0, goods_title: '' }
    for (const number of ['01', '02', '03']) Object.assign(lane(number), none)
    await app.relaunch(`/${grid}?${new URLSearchParams(app.query()).toString()}` as PagePath)
    await app.tap('common.batchOperation')
    await app.see('common.batchSet')
    await app.tap('货道号：02')
    await app.see('选中货道(1/40)')
    await app.tap('common.batchSet')
    await chooseCola(app)
    await confirm()
    await app.at(grid)
    expect(['01', '02', '03'].map(number => lane(number).goods_title)).toEqual(['', 'Cola 330 ml', ''])
  })
  it('a sauce, whose lane is full once the switch of its stock has been off', async () => {
    const { app, lane, open, confirm } = await openLanes(15)
    Object.assign(lane('121'), { channel_stock: 3, channel_capacity: 8 })
    await open('121')
    await app.fill('pages.goods.retailPrice', '1')
    expect(app.value('pages.goods.stock')).toBe('3')
    await app.tap('own.ask.changeStock')
    await app.tap('own.ask.changeStock')
    expect(app.value('pages.goods.stock')).toBe('38')
    await confirm()
    await app.at(grid)
    expect(app.sent('/new_admin/ketchup/update')).toMatchObject({ show_name: '121', stock: '38', capacity: '38' })
    expect(lane('121')).toMatchObject({ goods_price: 1, channel_stock: 38, channel_capacity: 38 })
  })
  it('the weight of a piece in a weighing cabinet', async () => {
    const { app, lane, open, confirm } = await openLanes(6)
    await open('01')
    await app.see('零售价 (500g)')
    await app.tap('common.pieceUnit1')
    await app.tap('common.confirm')
    await app.see('pages.goods.weightTip')
    await app.tap('重量 500g')
    await app.fill('pages.goods.weightTip', '120') // selects "by the piece" again
    await confirm()
    await app.at(grid)
    expect(lane('01')).toMatchObject({ channel_compute_type: 2, channel_compute_weight: 120 })
  })
  it('selling by weight for several lanes of a weighing cabinet', async () => {
    const { app, lanes, lane, confirm } = await openLanes(6)
    const [first, second] = lanes().map(one => Object.assign(one, { channel_compute_type: 2 }).channel_name_show)
    await app.tap('common.batchOperation')
    await app.see('common.batchSet')
    await app.tap(`货道号：${first}`)
    await app.tap(`货道号：${second}`)
    await app.tap('common.batchSet')
    await chooseCola(app)
    await app.tap('重量 500g')
    await confirm()
    await app.at(grid)
    for (const number of [first!, second!]) expect(lane(number)).toMatchObject({ channel_compute_type: 1 })
  })
  it("a children's car's fare, and the ids of the car and its control board", async () => {
    const { app, lane, open, confirm } = await openLanes(9)
    await open('01')
    await app.fill('前…分钟内', '20')
    await app.fill('分钟内…元/分钟', '2')
    await app.fill('超过后…元/分钟', '3')
    await app.fill('日封顶…', '55')
    await app.fill('pages.goods.carIDTip', 'C7')
    await app.fill('pages.goods.remoteControlIDTip', 'K8')
    await confirm()
    await app.at(grid)
    expect(lane('01')).toMatchObject({
      channel_before_time: 20,
      channel_before_money: 2,
      channel_after_money: 3,
      channel_top_money: 55,
      channel_cid: 'C7',
      channel_mid: 'K8',
    })
  })
  it("the fare of several children's cars", async () => {
    const { app, lane, openTogether, confirm } = await openLanes(9)
    await openTogether()
    await chooseCola(app)
    for (const field of ['前…分钟内', '分钟内…元/分钟', '超过后…元/分钟', '日封顶…']) await app.fill(field, '55')
    await confirm()
    await app.at(grid)
    expect(['01', '02'].map(number => lane(number).channel_top_money)).toEqual([55, 55])
  })
  it('each of the three waters for coffee beans', async () => {
    const { app, open, confirm } = await openLanes(8)
    await open('03')
    await app.see('所属分类：Supplies')
    const { channel_goods } = app.query()
    await app.fill('莘取注水/1单位', '1.5')
    await app.fill('热水/1单位', '2.5')
    await app.fill('冷水/1单位', '3.5')
    await confirm()
    await app.see('tips.setSuccess')
    expect(app.sent(update)).toMatchObject({ water1_size: '1.5', water2_size: '2.5', water3_size: '3.5' })
    await app.relaunch(`/${editor}?fict=1&channel_goods=${encodeURIComponent(channel_goods!)}` as PagePath)
    await app.see('所属分类：Supplies')
    expect(app.shows('pages.goods.changeGoods')).toBe(false) // a virtual lane keeps its goods
  })
})

describe('a save undoes no other change', () => {
  const list = '/new_admin/channel/list'

  it('if the lane is opened again before the list has reloaded', async () => {
    const { app, lane, open, confirm } = await openLanes(1)
    await open('01')
    await app.fill('pages.goods.retailPrice', '6.5')
    await confirm()
    await app.see('tips.setSuccess')
    app.hold(list)
    await app.at(grid)
    await open('01')
    await app.fill('pages.goods.costPrice', '1')
    await confirm()
    await app.at(grid)
    expect(lane('01')).toMatchObject({ goods_price: 6.5, goods_cost_price: 1 })
  })

  it('if others have replaced, sold and refilled the goods meanwhile', async () => {
    const { app, lanes, lane, open, confirm } = await openLanes(1)
    const beer = { goods_master_id: 2, goods_price: 9, goods_cost_price: 4 }
    Object.assign(lane('01'), beer, { goods_title: 'Beer', channel_stock: 2, channel_capacity: 30 })
    const late = app.hold(list)
    await open('01')
    await app.fill('pages.goods.retailPrice', '1') // the page still shows the old goods
    await app.tap('common.confirm')
    await app.see('own.request.takenBack')
    late.reply({ state: 1, data: { list: lanes() } })
    await app.see('Beer')
    lane('01').channel_stock = 1
    await app.fill('pages.goods.membershipPrice', '8')
    await confirm()
    await app.at(grid)
    expect(lane('01')).toMatchObject({ ...beer, goods_member_price: 8, channel_stock: 1, channel_capacity: 30 })
  })

  it('if the lane is opened again while a save is in flight', async () => {
    const { app, lane, open, confirm } = await openLanes(1)
    await open('01')
    await app.fill('pages.goods.retailPrice', '6.5')
    const late = await app.comeBackDuring(update, confirm, () => open('01'))
    await app.fill('pages.goods.costPrice', '1')
    await app.tap('common.confirm')
    expect(app.requests(update)).toHaveLength(1)
    lane('01').goods_price = 6.5
    late.reply({ state: 1 })
    await app.see('tips.setSuccess')
    await confirm()
    await app.at(grid)
    expect(lane('01')).toMatchObject({ goods_price: 6.5, goods_cost_price: 1 })
  })

  it('if the price was typed for goods that a colleague has replaced', async () => {
    const { app, lane, open, confirm } = await openLanes(1)
    await open('01')
    await app.fill('pages.goods.retailPrice', '1')
    Object.assign(lane('01'), { goods_master_id: 2, goods_title: 'Beer', goods_price: 9 })
    await app.tap('common.confirm')
    await app.see('own.request.takenBack')
    await app.see('Beer')
    expect(app.requests(update)).toEqual([])
    await app.fill('pages.goods.costPrice', '4')
    await confirm()
    await app.at(grid)
    expect(lane('01')).toMatchObject({ goods_master_id: 2, goods_price: 9, goods_cost_price: 4 })
  })

  it('if one of several lanes has lost its goods, and another has a new capacity', async () => {
    const { app, lane, openTogether, confirm } = await openLanes(1)
    await openTogether()
    await chooseCola(app)
    Object.assign(lane('01'), { goods_id: 0, goods_master_id: 0 })
    Object.assign(lane('02'), { channel_capacity: 30 })
    await confirm()
    await app.at(grid)
    expect(app.sent('/new_admin/channel/set')).toMatchObject({
      goods_id: `0,${String(lane('02').goods_id)}`,
      capacity: `${lane('01').channel_capacity},30`,
    })
  })

  it('if the cold price has changed since the user picked other goods', async () => {
    const { app, lane, open, confirm } = await openLanes(10)
    await open('01')
    await chooseCola(app)
    await app.see('Cola 330 ml')
    lane('01').cold_price = 7
    for (const fixed of ['pages.goods.stock', 'pages.goods.capacity'])
      expect(app.element(fixed)!.closest('.form-row')!.querySelector(':enabled')).toBeNull()
    await confirm()
    await app.at(grid)
    expect(lane('01')).toMatchObject({ goods_title: 'Cola 330 ml', cold_price: 7 })
  })

  it('and adds no water if the server has stored null for it', async () => {
    const { app, lane, open, confirm } = await openLanes(5)
    Object.assign(lane('05'), { goods_size: 20, goods_water_size: null })
    await open('05')
    await confirm()
    await app.see('tips.setSuccess')
    expect(app.sent(update)).toMatchObject({ size: '20', water_size: '' })
  })
  it('and sends nothing while one of several lanes is missing', async () => {
    const { app, lanes, openTogether, confirm } = await openLanes(1)
    await openTogether()
    await chooseCola(app)
    await app.see('own.ask.changeCapacity')
    const [first] = lanes().splice(0, 1)
    await app.tap('common.confirm')
    await app.see('own.request.gone')
    lanes().unshift(first!)
    await confirm()
    await app.at(grid)
    expect(app.requests('/new_admin/channel/set')).toHaveLength(1)
  })

  it("and sends nothing if the server suddenly refuses the lane's detail", async () => {
    const { app, open, confirm } = await openLanes(10)
    await open('01')
    await app.fill('pages.goods.retailPrice', '99')
    await app.fill('pages.goods.refrigeratePrice', '98')
    const late = app.hold(info)
    await app.tap('common.confirm')
    late.reply({ state: 0, msg: 'Busy' })
    await app.see('Busy')
    expect(app.requests(update)).toEqual([])
    await confirm()
    await app.at(grid)
    expect(app.sent(update)).toMatchObject({
      price: '99.00',
      cold_price: '98.00',
      master_id: expect.not.stringMatching('-1') as string,
    })
  })
})

it('opens the right one of several lanes that were never set up', async () => {
  const { app, lane, open } = await openLanes(5)
  for (const number of ['05', '06']) Object.assign(lane(number), { channel_id: 0, goods_id: 0, goods_title: number })
  await app.relaunch(`/managementItem_5/machineChannel/mikeTeaChannel?${new URLSearchParams(app.query()).toString()}`)
  await open('06')
  await app.see('common.confirm')
  await expect.poll(() => app.canTap('common.confirm')).toBe(true)
  await app.see('货道号：06')
})

it('shows the prices of cotton candy read-only', async () => {
  const { app, lane, open } = await openLanes(14)
  Object.assign(lane('04'), { channel_name: '05', channel_name_show: '05', goods_price: 3.5 })
  await app.relaunch(`/${grid}?${new URLSearchParams(app.query()).toString()}` as PagePath)
  await open('05')
  await app.see('零售价 3.50')
  expect(app.value('pages.goods.retailPrice')).toBeFalsy()
})

it("offers no save until the lane's detail has loaded", async () => {
  const { app, open } = await openLanes(1)
  const late = app.hold(info)
  await open('01')
  late.lose()
  await app.see('tips.loadFail')
  expect(app.shows('common.confirm')).toBe(false)
  await app.tap('own.list.retry')
  await app.see('common.confirm')
})

it('removes the error at a price once another price fixes it', async () => {
  const { app, open } = await openLanes(1)
  await open('01')
  await app.fill('pages.goods.membershipPrice', '99')
  await app.tap('common.confirm')
  await app.see('pages.goods.membershipPriceTip2')
  await app.fill('pages.goods.retailPrice', '100')
  await app.press('Tab')
  await app.miss('pages.goods.membershipPriceTip2')
})

it.each([
  ['asked again if a colleague has changed the lane', { goods_cost_price: 1.25 }, '内容刚刚已有变动'],
  ['not asked again if only the stock has changed', { channel_stock: 1 }, 'tips.setSuccess'],
] as const)('a question that has been open for long is %s', async (_, meanwhile, says) => {
  const { app, lane, open } = await openLanes(1)
  await open('01')
  await app.fill('pages.goods.retailPrice', '4,5')
  await app.askLongAgo('common.confirm', '是否')
  Object.assign(lane('01'), meanwhile)
  await app.tap('common.confirm')
  await app.see(says)
})

it("keeps the user's input after a refusal, and checks the next change", async () => {
  const { app, open, confirm } = await openLanes(1, { replies: { [update]: () => ({ state: 0, msg: 'SQL error' }) } })
  await open('01')
  await app.fill('pages.goods.retailPrice', '99')
  await confirm()
  await app.see('设置失败，货道未绑定商品')
  expect(app.value('pages.goods.retailPrice')).toBe('99.00')
  await app.fill('pages.goods.membershipPrice', '99')
  await app.tap('common.confirm')
  await app.see('pages.goods.membershipPriceTip2')
})

it('creates the goods of an empty lane only once, even after a lost reply', async () => {
  const { app, lane, open, confirm } = await openLanes(1)
  await open('02')
  Object.assign(lane('01'), { goods_id: 0, goods_master_id: -1 })
  await app.back()
  await app.see('选择商品')
  await open('01')
  await chooseCola(app)
  const first = app.hold('/new_admin/channel/create')
  await confirm()
  Object.assign(lane('01'), { goods_id: 70, goods_master_id: 1 })
  first.lose()
  await app.see('own.request.unknown')
  await confirm()
  await app.at(grid)
  expect(app.requests('/new_admin/channel/create')).toHaveLength(1)
  expect(app.sent(update)).toMatchObject({ goods_id: '70', price: '3.5' })
})

it('stores a stock and a capacity as typed, in any order', async () => {
  const { app, lane, open, confirm } = await openLanes(1)
  Object.assign(lane('01'), { channel_stock: 7, channel_capacity: 10 })
  await open('01')
  await app.fill('pages.goods.stock', '20')
  await app.fill('pages.goods.capacity', '20')
  await confirm()
  await app.at(grid)
  expect(lane('01')).toMatchObject({ channel_stock: 20, channel_capacity: 20 })
})
it('refuses a capacity below the stock, even one that the user leaves unchanged', async () => {
  const { app, lane, open, confirm } = await openLanes(1)
  Object.assign(lane('01'), { channel_stock: 8, channel_capacity: 8 })
  await open('01')
  await app.fill('pages.goods.capacity', '4')
  await app.tap('common.confirm')
  await app.see('pages.goods.stockLessThanCapacity')
  await app.tap('own.ask.changeStock')
  await app.tap('common.confirm')
  await app.see('pages.goods.stockLessThanCapacity')
  expect(app.value('pages.goods.capacity')).toBe('4')
  await app.tap('own.ask.changeStock')
  await app.fill('pages.goods.stock', '4')
  await confirm()
  await app.at(grid)
  expect(lane('01')).toMatchObject({ channel_stock: 4, channel_capacity: 4 })
})
it('refuses a stock above the capacity once the user has discarded a higher capacity', async () => {
  const { app, open } = await openLanes(1)
  await open('01')
  await app.fill('pages.goods.capacity', '20')
  await app.fill('pages.goods.stock', '15')
  await app.tap('修改容量')
  await app.tap('common.confirm')
  await app.see('pages.goods.stockLessThanCapacity')
})

it.each(families)('shows no empty cards for a lane of family %i', async family => {
  const { app, lanes } = await openLanes(family)
  const { machine_id, machine_dev } = app.query()
  for (const lane of [lanes()[0]!, lanes().at(-1)!]) {
    const channel_goods = JSON.stringify({
      ...lane,
      machine_id,
      machine_dev,
      channel_device_type: family,
      new_channel_name: lane.channel_name_show,
      channel_goods_id: lane.goods_id,
      channel_goods_title: lane.goods_title,
    })
    await app.relaunch(`/${editor}?channel_goods=${encodeURIComponent(channel_goods)}` as PagePath)
    await app.see('common.confirm')
    const cards = [...document.querySelectorAll<HTMLElement>('.page:not(.under) .card')]
    expect(cards.length).toBeGreaterThan(0)
    expect(cards.filter(card => !card.innerText.trim() && !card.querySelector('input'))).toEqual([])
  }
})
