/*
 * Keeps plans, which are sets of lanes and drinks, and copies them to agents and machines. A
 * plan's record is in `world.plans`, its lanes and drinks in `world.planContents` under the same
 * `co_id`. Handlers get these through `contentOf`, which fills them in at first use, and then edit
 * the stored rows in place. Requests may name a drink by `detail_id` alone, so these ids have to
 * be unique across all plans. On the way to a machine, `toMachineDrink` turns a plan's row into a
 * machine's drink.
 */
import type { CollocationFormula } from '../../src/api/drinks'
import type { PlanLane } from '../../src/api/recipes'
import { sameId } from '../../src/domain/records'
import { ids, list, ok, page, refuse, type Answers, type Context } from '../answer'
import { paged, remove, save } from '../general'
import { drinks, menuOf, plans, withRecipe, type Drink } from '../records/drinks'
import { isCoffeeModel, lanesOfMachine, type Lane } from '../records/lanes'
import { aMachine } from '../records/machines'
import { coffeeWithTitles, formulaOf, toMachineRecipe, settingsOf, withTitles, type Settings } from '../records/recipes'
import type { Row } from '../table'
import type { World } from '../world'
import { giveDrinks } from './drinks'
import { storedLanes } from './lanes'

/** The drinks of plan 27 have ids from 50027000 on. */
const firstDrink = 50_000_000

/**
 * A plan's `goods_id` holds the lane's `goods_master_id`, not the lane's own `goods_id`.
 * `plan_copy` writes it back to `goods_master_id`, so both places have to agree.
 */
const planLane = (lane: Lane): Row => ({
  channel_name: lane.channel_name_show,
  goods_id: lane.goods_master_id,
  goods_title: lane.goods_title,
  goods_cover: lane.goods_cover,
  size: lane.goods_size,
  water_size: lane.goods_water_size,
  water1_size: 0,
  water2_size: 0,
  water3_size: 0,
})

/** Models whose plans store milk teas in a format of their own. All others use the format of coffees. */
const ofMilkTea = [203, 475, 170]

/**
 * For the models in `ofMilkTea` the recipe is nested in `info`. For others the settings lie flat
 * in the row. `toMachineDrink` tells the two apart by whether `info` is there.
 */
const planDrink = (drink: Drink, model: number): Row => ({
  detail_id: drink.collocation_id,
  title: drink.collocation_title,
  cover: drink.collocation_pic,
  price: drink.price,
  cost_price: drink.cost_price,
  promotion_price: drink.discount_price,
  member_price: drink.member_price,
  cate_title: '',
  state: drink.state,
  ...(ofMilkTea.includes(model) ? { info: formulaOf(model), coll_set: drink.add_set } : settingsOf(model)),
})

const planWith = ({ plans }: World, co_id: unknown) => plans.find(one => sameId(one.co_id, co_id))

/** Converts a plan's drink for a machine with these lanes. */
function toMachineDrink(drink: Row, model: number, lanes: Lane[]): Drink {
  const recipe = (drink.info as CollocationFormula | undefined) ?? toMachineRecipe(drink as unknown as Settings, model)
  // The conversions are needed because a saved drink holds whatever the editor sent, which may be
  // numbers as text. The recipe is spread last, so its fields win.
  return drinks.make({
    collocation_title: String(drink.title),
    collocation_pic: String(drink.cover),
    price: Number(drink.price),
    cost_price: Number(drink.cost_price),
    discount_price: Number(drink.promotion_price),
    member_price: Number(drink.member_price),
    state: Number(drink.state),
    ...withRecipe(recipe, lanes),
  })
}

/** The lanes and drinks of a plan, created on first use. */
function contentOf(world: World, co_id: unknown): { lanes: Row[]; drinks: Row[] } {
  const plan = planWith(world, co_id)
  // Callers recognize an unknown plan by its lack of lanes. These empty lists aren't stored.
  if (!plan) return { lanes: [], drinks: [] }
  const fill = () => {
    // This machine serves only to get the usual lanes and menu for the plan's family and model. It
    // isn't added to the world.
    const machine = aMachine({ machine_id: plan.co_id, machine_has_type: plan.co_type, machine_has_dev: plan.co_dev })
    const lanes = lanesOfMachine(machine, world.goods)
    // Each plan has a range of 1000 ids, which `findDrink` uses to get from a drink back to its
    // plan.
    const drinks = menuOf(firstDrink + plan.co_id * 1000, machine, lanes, world.goods)
    return { lanes: lanes.map(planLane), drinks: drinks.map(drink => planDrink(drink, plan.co_dev)) }
  }
  // `fill` runs only if nothing is stored yet. Later calls return the same object, so edits last.
  return (world.planContents[plan.co_id] ??= fill())
}

/** A drink, the lanes of its plan, and whether the plan is the platform's. */
function findDrink({ fields, world }: Pick<Context, 'fields' | 'world'>) {
  const is = (drink: Row) => sameId(drink.detail_id, fields.detail_id)
  // Id 50027003 gives 27003 / 1000, rounded down to plan 27. An id that leads to no plan has no
  // effect here, and the search below still covers all stored contents.
  contentOf(world, Math.floor((Number(fields.detail_id) - firstDrink) / 1000)) // creates the initial drinks if needed
  for (const [co_id, { lanes, drinks }] of Object.entries(world.planContents)) {
    const drink = drinks.find(is)
    // `shared` is true if the plan has no agent or an agent id of 0, and also if its record is
    // gone.
    if (drink) return { drink, lanes: lanes as unknown as PlanLane[], shared: !planWith(world, co_id)?.agent_id }
  }
  return undefined
}

/** Creates or changes a plan's drink. The milk-tea editor has its own names for some fields. */
function saveDrink({ fields, world }: Context) {
  const { pic, disprice, memberprice, ...goods } = JSON.parse(fields.goods ?? '{}') as Row
  // `pic` is the sign of the milk-tea editor. Only then are the picture and the two prices set, so
  // a request from another editor can't overwrite them with undefined.
  const changes: Row = {
    ...goods,
    ...(pic !== undefined && { cover: pic, promotion_price: disprice, member_price: memberprice }),
    ...(fields.formula && { info: JSON.parse(fields.formula) as unknown }),
  }
  // An existing drink keeps the fields that weren't sent. For a new one, `detail_id` is set after
  // the spread, so an id within `goods` can't replace the fresh one.
  const old = findDrink({ fields, world })
  if (old) Object.assign(old.drink, changes)
  else contentOf(world, fields.co_id).drinks.push({ ...changes, detail_id: world.nextId++ })
  return ok()
}

const savePlan = save('plans', { named: name => (name === 'machine_dev' ? 'co_dev' : name) })

export const planAnswers: Answers = {
  '/nomall/collocation/yun_index': paged('plans', {
    // Without an `agent_id` the list has the plans of agent 0, which are the platform's. A `type`
    // that is missing or 0 keeps all families.
    keep: (plan, { fields }) =>
      sameId(plan.agent_id, fields.agent_id || 0) && (!Number(fields.type) || sameId(plan.co_type, fields.type)),
  }),
  '/new_admin/yun/add'({ fields, world }) {
    // `filter` makes a new array, so the plans added in the loop don't become part of it.
    const chosen = world.plans.filter(plan => ids(fields.co_id).includes(plan.co_id))
    for (const plan of chosen) {
      // A deep copy, so that an agent's edits don't reach the original. The drinks also need new
      // ids, because `findDrink` would stop at the first plan that has the id.
      const content = structuredClone(contentOf(world, plan.co_id))
      for (const drink of content.drinks) drink.detail_id = world.nextId++
      const co_id = world.nextId++
      world.plans.unshift(plans.make({ ...plan, co_id, agent_id: Number(fields.agent_id) }))
      // Without this, `contentOf` would fill the new plan with the usual menu and the original's
      // changes would be missing.
      world.planContents[co_id] = content
    }
    return chosen.length ? ok() : refuse('This recipe doesn’t exist')
  },
  '/nomall/collocation/yun_tea'(context) {
    const { lanes, drinks } = contentOf(context.world, context.fields.co_id)
    // Only the drinks come in pages. The lanes are sent all at once.
    return list(context.fields.type === '1' ? page(drinks, context) : lanes)
  },
  '/nomall/collocation/yun_tea_detail'(context) {
    const found = findDrink(context)
    if (!found) return refuse('This recipe doesn’t exist')
    const { drink, lanes, shared } = found
    // Only drinks of the platform's plans get titles from the lanes. An agent's drink goes out as
    // it is stored.
    return list(shared && drink.info ? { ...drink, info: withTitles(drink.info as CollocationFormula, lanes) } : drink)
  },
  '/new_admin/yun/detail'(context) {
    const found = findDrink(context)
    if (!found) return refuse('This recipe doesn’t exist')
    const { drink, lanes, shared } = found
    return list(shared ? coffeeWithTitles(drink as Settings, lanes) : drink)
  },
  /** Creates a plan with lanes, but without drinks. */
  '/new_admin/yun/agent_plan_create': context => {
    const reply = savePlan({
      ...context,
      fields: { ...context.fields, co_type: isCoffeeModel(context.fields.machine_dev) ? '8' : '5' },
    })
    // Relies on `savePlan` putting the new plan first. `contentOf` fills in lanes and drinks
    // together, and then only the drinks are emptied.
    contentOf(context.world, context.world.plans[0]?.co_id).drinks = []
    return reply
  },
  '/nomall/collocation/update_plan': savePlan,
  '/nomall/collocation/del_plan': remove('plans'),
  '/nomall/collocation/update_plan_channel'({ fields, world }) {
    const { lanes } = contentOf(world, fields.co_id)
    // Lanes are matched by name. A change for an unknown lane goes into a throwaway object, so
    // this can't add lanes.
    for (const changed of JSON.parse(fields.channel ?? '[]') as Row[])
      Object.assign(lanes.find(lane => lane.channel_name === changed.channel_name) ?? {}, changed)
    return lanes.length ? ok() : refuse('This recipe doesn’t exist')
  },
  '/nomall/collocation/update_plan_collocation': saveDrink,
  '/new_admin/yun/plan_create': saveDrink,
  '/new_admin/yun/plan_update': saveDrink,
  /** `state`: 1 enables, 0 disables, 2 deletes. */
  '/nomall/collocation/del_collocation'({ fields, world }) {
    const chosen = ids(fields.detail_id)
    const is = (drink: Row) => chosen.includes(Number(drink.detail_id))
    // The request names drinks but no plan, so all stored contents are searched.
    for (const content of Object.values(world.planContents))
      if (fields.state === '2') content.drinks = content.drinks.filter(drink => !is(drink))
      else for (const drink of content.drinks) if (is(drink)) drink.state = Number(fields.state)
    return ok()
  },
  /** Copies the plan's drinks, and the goods of its lanes, to the machines. */
  '/new_admin/yun/plan_copy'({ fields, world }) {
    const { lanes, drinks } = contentOf(world, fields.co_id)
    for (const machine of ids(fields.tar_machine_id)) {
      const own = storedLanes(world, machine)
      for (const lane of own) {
        const from = lanes.find(one => one.channel_name === lane.channel_name_show)
        // A plan's lane without goods leaves the machine's lane as it is. Otherwise just these
        // five fields change, and the lane keeps all others.
        if (from?.goods_id)
          Object.assign(lane, {
            goods_master_id: from.goods_id,
            goods_title: from.goods_title,
            goods_cover: from.goods_cover,
            goods_size: Number(from.size),
            goods_water_size: Number(from.water_size),
          })
      }
      // Has to follow the loop above, since the recipes are matched with the lanes in `own`, which
      // by now have the plan's goods. The `!` holds because an unknown plan has no drinks, so the
      // callback doesn't run for it.
      giveDrinks(
        world,
        machine,
        drinks.map(drink => toMachineDrink(drink, planWith(world, fields.co_id)!.co_dev, own)),
      )
    }
    return lanes.length ? ok() : refuse('This recipe doesn’t exist')
  },
  '/nomall/collocation/sweet_set': ({ fields }) =>
    list(
      [203, 475, 170, 1089, 445, 2144, 2194].flatMap((machine_dev, n) =>
        ['Standard', 'Milder'].map((kind, weaker) => ({
          id: 2 * n + weaker + 1,
          machine_dev,
          title: `${kind} ${fields.type === '1' ? 'sweetness' : 'temperature'}`,
          size: 20 - 10 * weaker,
          size1: 30 - 10 * weaker,
          size2: 10 - 5 * weaker,
          size3: 20,
          size4: 20,
        })),
      ),
    ),
}
