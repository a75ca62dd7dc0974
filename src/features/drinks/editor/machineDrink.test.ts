import { describe, expect, it } from 'vitest'
import { openApp } from '@kit'
import { allMachineDev } from '@/deployment/devices'
import type { PagePath } from '@/navigation/pages'
import type { Drink } from '../../../../stand-in/records/drinks'
import { fleetRecords } from '../../../../stand-in/records/machines'
import { amountsIn, lanesAsNumbers } from '../../../../tests/amounts'
import { loseCreation } from '../../../../tests/createAgain'

const path = '/nomall/goods/collocation_update'
/** The stand-in's machines of milk tea (5) and coffee (8). The first drink of machine 266 has the id 266000. */
const mixing = fleetRecords().machines.filter(machine => [5, 8].includes(machine.machine_has_type))
type Machine = (typeof mixing)[number]
const ofModel = (model: number) => mixing.find(machine => machine.machine_has_dev === model)!

const addressOf = (machine: Machine, drink?: number): PagePath => {
  const page = machine.machine_has_type === 5 ? 'mikeTeaDetail' : 'coffeeDetail'
  const query = {
    machine_code: machine.machine_code,
    machine_id: String(machine.machine_id),
    machine_type: String(machine.machine_has_type),
    machine_dev: String(machine.machine_has_dev),
    ...(drink && { collocate_id: String(drink) }),
  }
  return `/managementItem_5/channelDetail/${page}?${new URLSearchParams(query)}`
}

/** The fields of a drink that must survive a save without changes. */
const kept = ({ formula, add, temp, sweet, other_formula, ...drink }: Drink) => {
  const { channel_id, channel_name, collocation_title, price, price1, discount_price, member_price, state } = drink
  return {
    channel_id,
    channel_name,
    collocation_title,
    price,
    price1,
    discount_price,
    member_price,
    state,
    amounts: [formula, temp, sweet, other_formula].map(amountsIn),
    added: Object.values(amountsIn(add)),
  }
}

it('shows the tab with an invalid amount instead of saving', async () => {
  const app = await openApp(addressOf(mixing[1]!, mixing[1]!.machine_id * 1000))
  await app.fill('pages.goods.discountRate', '8.5.1')
  await app.tap('pages.machine.recipeSet')
  await app.tap('common.confirm')
  await app.see('折扣率不是数字')
  expect([app.value('pages.goods.discountRate'), app.value('pages.goods.discountPrice')]).toEqual(['8.5.1', '11.00'])
  expect(app.requests(path)).toEqual([])
})

describe('a drink that is saved without a change', () => {
  it.each(mixing)('stays the same, also if its lanes are stored as numbers: $machine_title', async machine => {
    const { machine_id } = machine
    const drink = machine_id * 1000
    const app = await openApp(addressOf(machine, drink))
    await app.see(machine.machine_has_type === 5 ? 'Classic bubble tea' : 'Caffè latte')
    const before = kept(app.world.drinks[machine_id]![0]!)
    await app.tap('common.confirm')
    await app.see('tips.operateSuccess')
    expect(kept(app.world.drinks[machine_id]![0]!)).toEqual(before)
    const first = app.sent(path)
    const stored = app.world.drinks[machine_id]![0]!
    for (const part of ['formula', 'add', 'temp', 'sweet', 'make', 'other_formula'] as const)
      stored[part] = lanesAsNumbers(stored[part])
    await app.relaunch(addressOf(machine, drink))
    await app.tap('common.confirm')
    await expect.poll(() => app.requests(path)).toHaveLength(2)
    expect(app.sent(path)).toEqual(first)
  })
})

it.each([null, '', [], undefined])('changes the price of a drink whose recipe is %j', async info => {
  const detail = {
    collocation_state: 1,
    goods_master_id: 3,
    collocation_title: 'Tea',
    collocation_pic: '/3.png',
    coll_price: '12.00',
    coll_cate_id: 0,
    info,
  }
  const replies = { '/dev': () => ({ state: 1, msg: '', data: detail }) }
  const app = await openApp(addressOf(ofModel(allMachineDev.milkTeaVI), 266_000), { replies })
  await app.fill('pages.goods.retailPrice', '13')
  await app.tap('common.confirm')
  const drink = { machine_id: '266', collocation_id: '266000', collocation_title: 'Tea' }
  await expect.poll(() => app.sent(path)).toMatchObject({ ...drink, price: '13', channel_id: '' })
})

const sentPart = <T>(app: { sent: (path: string) => Record<string, string> | undefined }, part: string) =>
  JSON.parse(app.sent(path)![part]!) as T

it('changes the sweetness of a milk tea, and keeps its recipe', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.milkTeaVI), 266_000))
  await app.tap('pages.machine.sweetSet')
  await app.fill('pages.machine.lessSweet', '2,5')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  const before = app.world.drinks[266]![1]! // another drink with the same recipe
  expect(sentPart<{ type_set: unknown }>(app, 'sweet').type_set).toEqual(
    ['10.00', '15.00', '25.00', '0.00'].map(time => ({ time })),
  )
  expect(amountsIn(app.sent(path)!.formula!)).toEqual(amountsIn(before.formula))
})

it('reloads the drink once a save from an earlier visit to the page has ended', async () => {
  const machine = ofModel(allMachineDev.milkTeaVI)
  const app = await openApp(addressOf(machine, 266_000))
  const late = await app.comeBackDuring(path, () => app.tap('common.confirm'))
  app.world.drinks[266]![0]!.collocation_title = 'Another name'
  late.reply({ state: 1 })
  await app.see('Another name')
})

it('changes only one cup of a coffee, and shows the volume of each', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.coffeeV), 77_000))
  await app.tap('pages.machine.coffeeSet')
  await app.fill('pages.machine.grindBeansTime', '13') // of the first cup, which is cold and big
  await app.fill('pages.machine.powderCompactionGaer', '11') // at most 10
  await app.fill('pages.machine.hotWater', '4')
  await app.fill('pages.machine.coldWater', '5')
  await app.tap('pages.machine.clodDrink')
  await app.see('总体积(大杯) 50.00ml 总体积(小杯) 50.00ml')
  await app.tap('pages.machine.hotDrink')
  await app.fill('06 Milk base', '4') // in the big cup
  await app.fill('pages.machine.milkFoamMotorRate', '55')
  await app.press('Tab')
  await app.see('总体积(大杯) 60.00ml 总体积(小杯) 50.00ml')
  await app.tap('pages.machine.sweetSet')
  await app.fill('多糖(小杯)', '3')
  await app.tap('pages.machine.makeSet')
  await app.tap('pages.machine.shakeCup')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect([app.sent(path)!.stamp, sentPart<{ rock: number }>(app, 'make').rock]).toEqual(['0', 1])
  const sent = amountsIn(app.sent(path)!.other_formula!)
  expect(sent).toMatchObject({
    ' ccb p1': '13',
    ' ccb p2': '10',
    ' ccb p6': '4',
    ' ccb p7': '5',
    ' chb p1': '6',
    ' chb p11': '55',
    ' sweet_big 1 time': '2',
    ' sweet_small 1 time': '3',
  })
  const milk = ['cold_big', 'cold_small', 'hot_big', 'hot_small'].map(cup => sent[` ${cup} 06 time`])
  expect(milk).toEqual(['3', '3', '4', '3'])
})

it('shows what an add-on costs and sells for', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.milkTeaI), 238_000))
  await app.tap('pages.machine.addMaterialSet')
  await app.fill('13 Milk base', '3')
  await app.press('Tab')
  await app.see('13 Milk base 30.00ml − + 定价 成本价 3.30 零售价 6.00')
})

it('moves an ingredient by a button, which keeps the focus', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.milkTeaVI), 266_000))
  await app.tap('pages.machine.makeSet')
  const lanes = () => app.rows(/^\d+ .+/)
  const [first, second] = lanes() as [string, string]
  await app.tap(`下移${first}`)
  expect(lanes().slice(0, 2)).toEqual([second, first])
  expect(document.activeElement).toBe(app.element(`下移${first}`))
})

it('shows a stored half portion in a field for whole ones', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.milkTeaVI), 266_000))
  await app.tap('pages.machine.sweetSet')
  await app.tap('pages.machine.specifySyrupType') // the second syrup is given in whole portions
  await app.tap('Fructose syrup')
  await app.tap('common.confirm')
  await app.fill('0.5', '0') // the field that shows 0.5
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(sentPart<{ type_set: unknown }>(app, 'sweet').type_set).toEqual(
    ['10.00', '15.00', '0.00', '0.00'].map(time => ({ time })),
  )
})

it('copies a preset again after the user has changed an amount', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.milkTeaI), 238_000))
  expect(app.requests('/nomall/collocation/sweet_set').map(({ fields }) => fields.type)).toEqual(['0', '1']) // temperature, sweetness
  await app.tap('pages.machine.sweetSet')
  const copy = async (preset?: string) => {
    await app.tap('pages.machine.copySweetnessConfig')
    await app.see('common.cancel')
    const offered = [...document.querySelectorAll('.wheel [role=option]')].map(option => option.textContent.trim())
    expect(offered.slice(1)).toEqual(['Standard sweetness', 'Milder sweetness']) // not those of other models
    if (preset) await app.tap(preset)
    await app.tap('common.confirm')
  }
  const amount = () => app.value('pages.machine.normalSweet')
  await app.fill('pages.machine.normalSweet', '7')
  await copy() // no preset
  expect(amount()).toBe('7')
  await copy('Standard sweetness')
  expect(amount()).toBe('2')
  await app.fill('pages.machine.normalSweet', '7')
  await copy() // the preset is still selected
  expect(amount()).toBe('2')
})

it('applies an amount only once it is typed completely', async () => {
  // Normal ice takes 20 ml off the pearls, but never more than the recipe has. The field counts portions of 10 ml: applying the "1"
  // of a half-typed "10" would lower the 20 ml to 10 ml for good.
  const app = await openApp(addressOf(ofModel(allMachineDev.milkTeaI), 238_000))
  await app.tap('pages.machine.recipeSet')
  await app.fill('08 Tapioca pearls', '1')
  await app.fill('08 Tapioca pearls', '10')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(sentPart<{ temp: unknown[][] }>(app, 'temp').temp[0]).toContainEqual({ channel_name: '08', time: '20.00' })
})

it('refuses a temperature that adds more ice than it takes off the recipe', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.milkTeaI), 238_000))
  await app.tap('pages.machine.temperatureSet')
  await app.fill('pages.machine.moreIce', '5')
  await app.tap('common.confirm')
  await app.see('“温度配置-多冰”：减量项减少的总体积不能小于当前加量的体积')
  await app.tap('common.confirm')
  expect(app.sent(path)).toBeUndefined()
})

it('focuses the field of a price error, and removes the error once another price fixes it', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.coffeeV), 77_000))
  await app.fill('pages.goods.membershipPrice', '13')
  await app.tap('pages.machine.makeSet')
  await app.tap('common.confirm')
  await app.see('pages.goods.membershipPriceTip1')
  expect(document.activeElement).toHaveProperty('value', '13.00')
  expect(app.sent(path)).toBeUndefined()
  await app.fill('零售价（大杯）', '15')
  await app.fill('pages.goods.discountPrice', '14')
  await app.press('Tab')
  await app.miss('pages.goods.membershipPriceTip1')
})

it('refuses an amount of a lane until its portions have a volume, and names the lane', async () => {
  const machine = ofModel(allMachineDev.milkTeaVI)
  const app = await openApp(addressOf(machine, 266_000))
  await app.see('common.confirm')
  const syrup = app.world.lanes[machine.machine_id]!.find(one => one.channel_name_show === '06')!
  Object.assign(syrup, { goods_size: 0 })
  const empty = app.world.lanes[machine.machine_id]!.find(one => one.channel_name_show === '12')!
  Object.assign(empty, { goods_id: 0, goods_title: '' })
  await app.relaunch(addressOf(machine, 266_000))
  await app.tap('pages.machine.recipeSet')
  const listed = app.rows(/^\d\d/)
  expect([listed.includes('11'), listed.includes('12')]).toEqual([true, false]) // a recipe lists no lane without goods
  await app.tap('pages.machine.sweetSet')
  await app.fill('pages.machine.normalSweet', '3')
  Object.assign(syrup, { goods_size: 10 }) // entered by a colleague
  await app.tap('common.confirm')
  await app.see(`“06 ${syrup.goods_title}”：请先在货道详情中填写每单位的体积，否则无法保存用量`)
  expect(app.sent(path)).toBeUndefined()
  await app.tap('common.confirm') // closes the message
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(sentPart<{ type_set: unknown[] }>(app, 'sweet').type_set[0]).toEqual({ time: '30.00' })
})

it('asks before it sells an empty milk tea', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.milkTeaVI)))
  await app.tap('pages.goods.changeGoods')
  await app.tap('Lemon tea')
  await app.tap('common.confirm')
  await app.see('Lemon tea')
  await app.tap('common.confirm')
  await app.see('own.drink.isEmpty')
  await app.tap('common.cancel')
  expect(app.sent(path)).toBeUndefined()
  await app.tap('common.confirm')
  await app.see('own.drink.isEmpty')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.sent(path)).toMatchObject({ collocation_title: 'Lemon tea', channel_id: '', goods_tax: '0' })
})

it('asks before it removes the price of a small cup that has a recipe', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.coffeeV), 77_000))
  await app.fill('零售价（小杯）', '')
  await app.tap('common.confirm')
  await app.see('own.drink.lacksSmallPrice')
  expect(app.sent(path)).toBeUndefined()
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.sent(path)).toMatchObject({ price1: '0' })
})

it('offers no save if the lanes fail to load', async () => {
  const replies = { '/nomall/channel/index': () => ({ state: 0, msg: '', data: {} }) }
  const app = await openApp(addressOf(ofModel(allMachineDev.coffeeV), 77_000), { replies })
  await app.see('tips.loadFail')
  expect(app.shows('common.confirm')).toBe(false)
})

it('makes a drink hot when it becomes a plain coffee', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.coffeeII), 329_000))
  await app.tap('pages.machine.recipeSet')
  await app.tap('pages.machine.coffeeRecipe')
  await app.tap('pages.machine.temperatureSet')
  await app.see('pages.machine.hotDrink')
  await app.tap('common.confirm')
  await app.see('tips.operateSuccess')
  expect(app.sent(path)).toMatchObject({ coll_is_coffee: '1' })
  expect(sentPart(app, 'temp')).toMatchObject({ type: 4 }) // hot
})

it('is created again after a lost reply only if the user confirms', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.coffeeIII)))
  await app.tap('pages.goods.changeGoods')
  await app.tap('Lemon tea')
  await app.tap('common.confirm')
  await app.see('Lemon tea')
  await loseCreation(path)
})

it('requires goods for a new drink', async () => {
  const app = await openApp(addressOf(ofModel(allMachineDev.coffeeIII)))
  await app.tap('common.confirm')
  await app.see('pages.goods.goodsTip')
  expect(app.sent(path)).toBeUndefined()
})
