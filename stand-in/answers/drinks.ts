/*
 * Answers requests about the drinks, ice creams and cotton candies that machines sell. Each
 * machine's menu is created by `drinksOf` on first use and then kept in `world.drinks`, where
 * saving, sorting, copying and deleting change it. Drinks refer to lanes by id and by displayed
 * name, so prices, add-ons and copies are worked out from the machine's stored lanes. The same
 * stored drink is sent with different field names depending on the path, which `drinkRow`, `candy`
 * and `gen_cate_detail` take care of.
 */
import type { CollocationFormula } from '../../src/api/drinks'
import { plus } from '../../src/domain/money'
import { sameId } from '../../src/domain/records'
import { ids, list, ok, refuse, type Answers } from '../answer'
import type { Goods } from '../records/goods'
import { drinks, menuOf, type Drink } from '../records/drinks'
import type { Lane } from '../records/lanes'
import { knownFields } from '../table'
import type { World } from '../world'
import { storedLanes } from './lanes'

/** The drinks of a machine, created on first use. */
export function drinksOf(world: World, machine_id: unknown): Drink[] {
  const machine = world.machines.find(one => sameId(one.machine_id, machine_id))
  if (!machine) return []
  // `??=` stores the new menu, so later callers get the same array and may change it in place. The
  // first ids derive from the machine's id, which `findDrink` uses to create a missing menu.
  return (world.drinks[machine.machine_id] ??= menuOf(
    machine.machine_id * 1000,
    machine,
    storedLanes(world, machine.machine_id),
    world.goods,
  ))
}
const machineWith = ({ machines }: World, code: string | undefined) =>
  machines.find(machine => machine.machine_code === code)
function findDrink(world: World, id: unknown): { machine_id: number; drink: Drink } | undefined {
  drinksOf(world, Math.floor(Number(id) / 1000)) // creates the initial drinks: those of machine 118 begin at 118000
  // Drinks that were added or copied have ids from `world.nextId`, which don't reveal their
  // machine. The search therefore goes through all menus created so far.
  for (const [machine, own] of Object.entries(world.drinks)) {
    const drink = own.find(one => sameId(one.collocation_id, id))
    if (drink) return { machine_id: Number(machine), drink }
  }
  return undefined
}

/** Copies drinks to a machine, where they replace those of the same name. */
export function giveDrinks(world: World, machine_id: number, given: readonly Drink[]): void {
  const lanes = storedLanes(world, machine_id)
  const own = drinksOf(world, machine_id)
  for (const drink of given) {
    const old = own.findIndex(one => one.collocation_title === drink.collocation_title)
    // The same lane has another `channel_id` on another machine, so lanes are matched by their
    // displayed names and the ids are collected anew for the target.
    const used = lanes.filter(lane => drink.channel_name.split(',').includes(lane.channel_name_show))
    // A drink of the same name is replaced at its position and keeps its id. Otherwise `old` is
    // -1: the copy goes to the end, where `splice` finds nothing to remove, and `own[-1]` is
    // undefined, so it gets a new id.
    own.splice(old < 0 ? own.length : old, 1, {
      ...drink,
      collocation_id: own[old]?.collocation_id ?? world.nextId++,
      channel_id: used.map(lane => lane.channel_id).join(),
    })
  }
}

/** The positions of the two lanes in each default mix of an ice-cream machine. */
const defaultLanes = [
  [1, 4],
  [1, 5],
  [2, 4],
  [2, 6],
  [3, 5],
]
/**
 * Positions count from 0. A mix is dropped unless both of its lanes exist: a machine with five
 * lanes gets just [1, 4] and [2, 4]. These mixes aren't stored. Their id is 0, which `saveDrink`
 * takes as a request to create a drink.
 */
const defaultMixes = (lanes: readonly Lane[]) =>
  defaultLanes
    .map(places => lanes.filter((_, n) => places.includes(n)))
    .filter(({ length }) => length === 2)
    .map(used => ({
      ...drinkRow(drinks.make({ collocation_id: 0, price: 12 })),
      cate_title: used.map(lane => lane.goods_title).join('+'),
      channel_id: used.map(lane => lane.channel_id).join(),
      channel_name: used.map(lane => lane.channel_name_show).join(),
    }))

/** A drink in a machine's list. For ice cream the app reads `money`, for other drinks `coll_price`. */
export const drinkRow = (drink: Drink) => ({
  cate_id: drink.collocation_id,
  cate_title: drink.collocation_title,
  cate_pic: drink.collocation_pic,
  coll_state: drink.state,
  coll_price: drink.price,
  coll_discount_price: drink.discount_price,
  coll_member_price: drink.member_price,
  money: drink.price,
  promotion_money: drink.discount_price,
  member_money: drink.member_price,
  coll_goods_id: drink.collocation_id,
  channel_id: drink.channel_id,
  channel_name: drink.channel_name,
})
/** A cotton candy, with the field names of the `cotton_…` paths. */
const candy = (drink: Drink) => ({
  id: drink.collocation_id,
  coll_title: drink.collocation_title,
  coll_pic: drink.collocation_pic,
  master_id: drink.master_id,
  money: drink.price,
  promotion_money: drink.discount_price,
  member_money: drink.member_price,
  coll_cate_id: drink.coll_cate_id,
  state: drink.state,
  coll_set: drink.collocation_set,
  detail_out: drink.out,
})

/**
 * An empty text means that the drink has no such step. `JSON.parse` would throw on it, while
 * undefined simply disappears from the JSON reply.
 */
const parsed = (text: string): unknown => (text ? JSON.parse(text) : undefined)
const recipeOf = ({ formula, add, temp, sweet, make, other_formula }: Drink) => ({
  formula: parsed(formula),
  add: parsed(add),
  temp: parsed(temp),
  sweet: parsed(sweet),
  make: parsed(make),
  ...(other_formula && { other_formula: parsed(other_formula) }),
})

/** The choices for a milk tea: add-ons, sweetness and temperature. */
export function choiceOf(world: World, machine_id: number, drink: Drink) {
  const lanes = storedLanes(world, machine_id)
  // The first list in `add` holds the add-ons.
  const { add: [offered = []] = [] } = (parsed(drink.add) ?? {}) as Partial<CollocationFormula['add']>
  /** `opt` 1: the customer may choose the level. `type`: the default level. */
  const level = (part: string) => {
    // A drink that says nothing about a level gets level 0 and leaves the choice to the customer.
    const { type = 0, opt = 1 } = (parsed(part) ?? {}) as { type?: number; opt?: number }
    return { type, opt }
  }
  return {
    add: offered.flatMap(({ channel_name, time }) => {
      const lane = lanes.find(one => one.channel_name_show === channel_name)
      // An add-on is left out if its lane doesn't exist, holds no goods, or has a `time` that is
      // zero or no number. The empty array makes `flatMap` skip it.
      if (!lane?.goods_id || !Number(time)) return []
      const { goods_title, goods_price, channel_id, goods_id } = lane
      // The recipe names the lane by `channel_name_show`, but the reply gives its `channel_name`.
      return { goods_title, goods_price, channel_id, goods_id, channel_name: lane.channel_name }
    }),
    coll_set: drink.add_set,
    sweet: level(drink.sweet),
    temp: level(drink.temp),
  }
}

/** The fields that a cotton candy takes from its goods. */
const fromGoods = (goods: Goods): Partial<Drink> => ({
  collocation_title: goods.master_title,
  collocation_pic: goods.master_cover,
  price: goods.master_price,
  discount_price: goods.master_promotion_price,
  member_price: goods.master_member_price,
})
/** Adds up the prices of an ice cream's lanes. */
function pricesOf(lanes: readonly Lane[], used: string | undefined) {
  // `used` is a text of joined lane ids, and lanes not named in it don't count.
  const sum = (priceOf: (lane: Lane) => number) =>
    plus(...lanes.filter(lane => ids(used).includes(lane.channel_id)).map(priceOf))
  const price = sum(lane => lane.goods_price)
  const discount = sum(lane => lane.goods_promotion_price || lane.goods_price)
  // A lane without a member price uses its promotion price, then its normal one. Take lanes at 8
  // with promotion 6 and at 5 without, neither with a member price: the price is 13, and the
  // discount and member prices are both 6 + 5 = 11.
  const member = sum(lane => lane.goods_member_price || lane.goods_promotion_price || lane.goods_price)
  // A sum equal to the normal price becomes 0, which stands for no special price.
  return {
    price,
    discount_price: discount === price ? 0 : discount,
    member_price: member === price ? 0 : member,
  }
}

/** Creates or changes a drink. The request's id field is `id` for cotton candy, `collocation_id` for other drinks. */
const saveDrink =
  (id: 'id' | 'collocation_id'): Answers[string] =>
  ({ fields, world }) => {
    const own = drinksOf(world, fields.machine_id)
    const old = own.find(drink => sameId(drink.collocation_id, fields[id]))
    // `false` for drinks other than cotton candy, and undefined if a candy's goods don't exist.
    // Both skip `fromGoods`.
    const goods = id === 'id' && world.goods.find(one => sameId(one.master_id, fields.master_id))
    // Later spreads win. A candy that is new or gets other goods takes its title, picture and
    // prices from those goods, whatever the request says. If the goods stay the same, the sent
    // values apply.
    const changes = {
      ...knownFields(drinks.blank, fields),
      ...(goods && goods.master_id !== old?.master_id && fromGoods(goods)),
      // Ice creams are sent without a price.
      ...(!goods && !('price' in fields) && pricesOf(storedLanes(world, fields.machine_id), fields.channel_id)),
    }
    // The id is set last, so that a request can't change it. An id that isn't found is refused,
    // while a missing one or 0 creates a drink.
    if (old) Object.assign(old, changes, { collocation_id: old.collocation_id })
    else if (Number(fields[id])) return refuse('This recipe doesn’t exist')
    else own.push(drinks.make({ ...changes, collocation_id: world.nextId++ }))
    return ok()
  }

/** The answers about drinks at the path `/dev`, by `req_type`. */
export const drinkGateway: Answers = {
  gen_cream_cate({ fields, world }) {
    const machine = machineWith(world, fields.code)
    if (!machine) return refuse('This machine doesn’t exist')
    const rows = drinksOf(world, machine.machine_id).map(drinkRow)
    // Ice-cream machines get the bare list, others an object with `detail`. The default mixes
    // appear only while an ice-cream machine has no drinks of its own.
    if (machine.machine_has_type !== 3) return ok({ detail: rows }) // 3: ice cream
    return ok(rows.length ? rows : defaultMixes(storedLanes(world, machine.machine_id)))
  },
  gen_cate_detail({ fields, world }) {
    const drink = drinksOf(world, machineWith(world, fields.code)?.machine_id).find(one =>
      sameId(one.collocation_id, fields.cate_id),
    )
    if (!drink) return refuse('This recipe doesn’t exist')
    // These fields are taken out because the reply gives them other names. `others` then holds the
    // rest, and no value is sent twice.
    const { master_id, cost_price, price, discount_price, member_price, rate, state, add_set, ...others } = drink
    return ok({
      ...others,
      goods_master_id: master_id,
      coll_cost_price: cost_price,
      coll_price: price,
      coll_discount_price: discount_price,
      coll_member_price: member_price,
      coll_rate: rate,
      collocation_state: state,
      coll_set: add_set,
      info: recipeOf(drink),
    })
  },
}

export const drinkAnswers: Answers = {
  '/nomall/goods/collocation_update': saveDrink('collocation_id'),
  '/nomall/Goods/collocation_update': saveDrink('collocation_id'),
  /** `state`: 1 enables, 0 disables, 2 deletes. */
  '/nomall/Goods/collocation_del'({ fields, world }) {
    const chosen = ids(fields.collocation_id)
    // Deleting puts a new array in place of the menu, so an array that `drinksOf` returned earlier
    // is out of date afterwards. Changing the state works on the stored drinks themselves.
    for (const [machine, own] of Object.entries(world.drinks))
      if (fields.state === '2') world.drinks[Number(machine)] = own.filter(one => !chosen.includes(one.collocation_id))
      else for (const one of own) if (chosen.includes(one.collocation_id)) one.state = Number(fields.state)
    return ok()
  },
  /** Drinks that the request doesn't list come last. */
  '/nomall/goods/collocation_sort'({ fields, world }) {
    const order = JSON.parse(fields.json ?? '[]') as { collocation_id: number; sort: number }[]
    const place = (drink: Drink) => order.find(one => sameId(one.collocation_id, drink.collocation_id))?.sort
    // Menus without a listed drink stay untouched. In a menu of 5 with three drinks numbered 1 to
    // 3, the other two both count as 6. They end up last and keep their order, because sorting is
    // stable.
    for (const own of Object.values(world.drinks))
      if (own.some(place)) own.sort((one, other) => (place(one) ?? own.length + 1) - (place(other) ?? own.length + 1))
    return ok()
  },
  '/nomall/goods/cotton_collocation': ({ fields, world }) =>
    list([
      {
        detail: drinksOf(world, fields.machine_id)
          .filter(drink => !Number(fields.coll_cate_id) || sameId(drink.coll_cate_id, fields.coll_cate_id))
          .map(candy),
      },
    ]),
  '/nomall/goods/cotton_collocation_detail'({ fields, world }) {
    const found = findDrink(world, fields.id)
    return found ? list(candy(found.drink)) : refuse('This recipe doesn’t exist')
  },
  '/nomall/goods/cotton_collocation_create': saveDrink('id'),
  '/new_admin/machine/stamp_pic_list': ({ fields, world }) =>
    list(machineWith(world, fields.machine_code)?.stamp_pic ?? ''),
  '/new_admin/machine/stamp_price_save'({ fields, world }) {
    const machine = machineWith(world, fields.machine_code)
    if (!machine) return refuse('This machine doesn’t exist')
    machine.stamp_price = Number(fields.stamp_price)
    machine.stamp_pic = fields.stamp_pic ?? ''
    return ok()
  },
  '/tea'({ fields, world }) {
    // The request names just the drink. `findDrink` also supplies its machine, whose lanes decide
    // which add-ons are on offer.
    const found = findDrink(world, fields.cate_id)
    return found ? list(choiceOf(world, found.machine_id, found.drink)) : refuse('This recipe doesn’t exist')
  },
  /** Copies a machine's drinks, and the lanes in `channel_name`, to other machines. */
  '/nomall/goods/collocation_copy'({ fields, world }) {
    const names = (fields.channel_name ?? '').split(',')
    const source = storedLanes(world, fields.machine_id)
    // Drinks are copied for every target, but lanes only if their displayed name is listed and the
    // source has a lane of that name. Other lanes stay as they are.
    for (const target of ids(fields.tar_machine_id)) {
      giveDrinks(world, target, drinksOf(world, fields.machine_id))
      for (const lane of storedLanes(world, target)) {
        // The target lane takes over the source's fields but keeps its `channel_id`, by which its
        // drinks refer to it. The goods id follows from that: lane 42 gets 500042.
        const from =
          names.includes(lane.channel_name_show) && source.find(one => one.channel_name_show === lane.channel_name_show)
        // Each lane has its own `goods_id`.
        if (from) Object.assign(lane, from, { channel_id: lane.channel_id, goods_id: 500_000 + lane.channel_id })
      }
    }
    return ok()
  },
}
