import { sameId } from '../../src/domain/records'
import { ids, list, ok, page, refuse, type Answers, type Ask } from '../answer'
import { paged, remove, save } from '../general'
import { menuOf, plainRecipe, plans, type Drink } from '../records/drinks'
import { isMaterial } from '../records/goods'
import { lanesOfMachine, type Lane } from '../records/lanes'
import { aMachine } from '../records/machines'
import type { Row } from '../table'
import type { World } from '../world'
import { drinksOf } from './drinks'
import { lanesOf } from './lanes'

/** The drinks of plans are numbered from here on, a thousand for each plan. */
const firstDrink = 50_000_000

const planLane = (lane: Lane): Row => ({
  channel_name: lane.channel_name_show,
  goods_id: lane.goods_master_id,
  goods_title: lane.goods_title,
  goods_cover: lane.goods_cover,
  size: lane.goods_size,
  water_size: 0,
  water1_size: 0,
  water2_size: 0,
  water3_size: 0,
})

/** What a coffee plan's editor reads beside a drink's goods. */
function coffee(lanes: string[]): Row {
  const entries = lanes.map(channel_name => ({ channel_name, time: 2, goods_title: '', size: 10 }))
  const level = (count: number) => Array.from({ length: count }, (_, type) => ({ time: 20, type, size: 10 }))
  const brew = { p1: 6, p2: 6, p3: 14, p4: 1, p5: 3, p6: 0, p7: 0, p8: 1, p9: 0, p13: 0, p14: 0 }
  return {
    ...Object.fromEntries(
      ['cold_big', 'cold_small', 'hot_big', 'hot_small'].flatMap(cup => [
        [cup, entries],
        [`${cup}_water`, []],
        [`${cup}_foam`, []],
      ]),
    ),
    ...{ ccb: brew, ccs: brew, chb: brew, chs: brew },
    ...{ temp_big: level(5), temp_small: level(5), sweet_big: level(4), sweet_small: level(4) },
    temp: [],
    sweet: [],
    temp_opt: { opt: 1, type: 0 },
    sweet_opt: { channel_type: lanes[0] ?? '05', opt: 1, type: 0 },
    make: lanes.map(channel_name => ({ channel_name, goods_title: '' })),
    make_opt: { is_rock: 0, is_stamp: 0 },
  }
}

const planDrink = (drink: Drink, lanes: string[]): Row => ({
  detail_id: drink.collocation_id,
  title: drink.collocation_title,
  cover: drink.collocation_pic,
  price: drink.price,
  cost_price: drink.cost_price,
  promotion_price: drink.discount_price,
  member_price: drink.member_price,
  cate_id: 0,
  cate_title: '',
  state: drink.state,
  info: { formula: lanes.map(channel_name => ({ channel_name, time: '20.00' })), ...plainRecipe(lanes) },
  ...coffee(lanes),
})

/** Lanes and drinks of a plan; they are filled when somebody first asks for them. */
function contentOf(world: World, co_id: unknown): { lanes: Row[]; drinks: Row[] } {
  const plan = world.plans.find(one => sameId(one.co_id, co_id))
  if (!plan) return { lanes: [], drinks: [] }
  const fill = () => {
    const machine = aMachine({ machine_id: plan.co_id, machine_has_type: plan.co_type, machine_has_dev: plan.co_dev })
    const lanes = lanesOfMachine(machine, [], world.goods.filter(isMaterial))
    const names = lanes.slice(6, 9).map(lane => lane.channel_name_show)
    const drinks = menuOf(firstDrink + plan.co_id * 1000, lanes, world.goods)
    return { lanes: lanes.map(planLane), drinks: drinks.map(drink => planDrink(drink, names)) }
  }
  return (world.planContents[plan.co_id] ??= fill())
}

const findDrink = ({ fields, world }: Pick<Ask, 'fields' | 'world'>) => {
  const { drinks } = contentOf(world, Math.floor((Number(fields.detail_id) - firstDrink) / 1000))
  return [...drinks, ...Object.values(world.planContents).flatMap(one => one.drinks)].find(drink =>
    sameId(drink.detail_id, fields.detail_id),
  )
}

/** The milk-tea editor names some goods fields in its own way. */
function saveDrink({ fields, world }: Ask) {
  const { pic, disprice, memberprice, ...goods } = JSON.parse(fields.goods ?? '{}') as Row
  const changes: Row = {
    ...goods,
    ...(pic !== undefined && { cover: pic, promotion_price: disprice, member_price: memberprice }),
    ...(fields.formula && { info: JSON.parse(fields.formula) as unknown }),
  }
  const old = findDrink({ fields, world })
  if (old) Object.assign(old, changes)
  else contentOf(world, fields.co_id).drinks.push({ ...changes, detail_id: world.nextId++ })
  return ok()
}
const drinkDetail: Answers[string] = ask => {
  const drink = findDrink(ask)
  return drink ? list(drink) : refuse('配方不存在')
}

const savePlan = save('plans', { named: name => (name === 'machine_dev' ? 'co_dev' : name) })

export const planAnswers: Answers = {
  '/nomall/collocation/yun_index': paged('plans', {
    keep: (plan, { fields }) =>
      sameId(plan.agent_id, fields.agent_id || 0) && (!Number(fields.type) || sameId(plan.co_type, fields.type)),
  }),
  '/new_admin/yun/add'({ fields, world }) {
    const chosen = world.plans.filter(plan => ids(fields.co_id).includes(plan.co_id))
    for (const plan of chosen) {
      const content = structuredClone(contentOf(world, plan.co_id))
      for (const drink of content.drinks) drink.detail_id = world.nextId++
      const co_id = world.nextId++
      world.plans.unshift(plans.make({ ...plan, co_id, agent_id: Number(fields.agent_id) }))
      world.planContents[co_id] = content
    }
    return chosen.length ? ok() : refuse('配方不存在')
  },
  '/nomall/collocation/yun_tea'(ask) {
    const { lanes, drinks } = contentOf(ask.world, ask.fields.co_id)
    return list(ask.fields.type === '1' ? page(drinks, ask) : lanes)
  },
  '/nomall/collocation/yun_tea_detail': drinkDetail,
  '/new_admin/yun/detail': drinkDetail,
  '/new_admin/yun/agent_plan_create': ask => {
    const coffeeModel = ask.world.machines.some(
      machine => machine.machine_has_type === 8 && sameId(machine.machine_has_dev, ask.fields.machine_dev),
    )
    return savePlan({ ...ask, fields: { ...ask.fields, co_type: coffeeModel ? '8' : '5' } })
  },
  '/nomall/collocation/update_plan': savePlan,
  '/nomall/collocation/del_plan': remove('plans'),
  '/nomall/collocation/update_plan_channel'({ fields, world }) {
    const { lanes } = contentOf(world, fields.co_id)
    for (const changed of JSON.parse(fields.channel ?? '[]') as Row[])
      Object.assign(lanes.find(lane => lane.channel_name === changed.channel_name) ?? {}, changed)
    return lanes.length ? ok() : refuse('配方不存在')
  },
  '/nomall/collocation/update_plan_collocation': saveDrink,
  '/new_admin/yun/plan_create': saveDrink,
  '/new_admin/yun/plan_update': saveDrink,
  '/nomall/collocation/del_collocation'({ fields, world }) {
    const chosen = ids(fields.detail_id)
    const is = (drink: Row) => chosen.includes(Number(drink.detail_id))
    for (const content of Object.values(world.planContents))
      if (fields.state === '2') content.drinks = content.drinks.filter(drink => !is(drink))
      else for (const drink of content.drinks) if (is(drink)) drink.state = Number(fields.state)
    return ok()
  },
  /** The machines get the goods of the plan's lanes. */
  '/new_admin/yun/plan_copy'({ fields, world }) {
    const { lanes } = contentOf(world, fields.co_id)
    for (const machine of ids(fields.tar_machine_id)) {
      drinksOf(world, machine)
      for (const lane of lanesOf(world, machine)) {
        const from = lanes.find(one => one.channel_name === lane.channel_name_show)
        if (from?.goods_id)
          Object.assign(lane, {
            goods_master_id: from.goods_id,
            goods_title: from.goods_title,
            goods_cover: from.goods_cover,
          })
      }
    }
    return lanes.length ? ok() : refuse('配方不存在')
  },
  '/nomall/collocation/sweet_set': ({ fields }) =>
    list(
      [203, 2144].map((machine_dev, n) => ({
        id: n + 1,
        machine_dev,
        title: fields.type === '1' ? '常规甜度' : '常规温度',
      })),
    ),
}
