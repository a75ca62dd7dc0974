/*
 * Lists pick-up codes, changes their state and creates new ones. For a new code, `orderedLines`
 * checks the requested goods against the machine's lanes or drinks and turns them into order
 * lines; its helpers refuse by throwing through `need`, so they need no error results. A code
 * keeps its lines but no order: `orderOf` makes one whenever an answer needs it, and `codeOrder`
 * offers it to the order details. Expiry isn't stored either, which is why the handlers ask
 * `stateOf` and don't read `self_status` directly.
 */
import { isRecord, sameId } from '../../src/domain/records'
import { ok, refuse, type Answers, type Context } from '../answer'
import { never, timeAgo } from '../clock'
import { paged } from '../general'
import type { Drink } from '../records/drinks'
import type { Lane } from '../records/lanes'
import type { Machine } from '../records/machines'
import { pickupCodes, takesCodes, type CodeLine, type PickupCode } from '../records/pickupCodes'
import { anOrder } from '../records/sales'
import { InvalidField } from '../table'
import type { World } from '../world'
import { choiceOf, drinksOf } from './drinks'
import { lanesToRead } from './lanes'
import { orderDetails } from './sales'

/** Refuses the request with `otherwise` if the value is missing. */
function need<T>(value: T | undefined | false, otherwise: string): T {
  // Only undefined and false count as missing, while 0 and an empty text pass. Callers rely on
  // this when they write `condition && value` with a value that may be 0.
  if (value === undefined || value === false) throw new InvalidField(otherwise)
  return value
}
/**
 * Accepts whole numbers from 1 to `most`, also as text: '3' gives 3, while 0, 2.5 or a missing
 * value is refused.
 */
function count(sent: unknown, most: number): number {
  const number = Number(sent)
  return need(
    Number.isInteger(number) && number >= 1 && number <= most && number,
    `This can’t be a number of pieces: ${String(sent)}`,
  )
}
type Sent = Record<string, unknown>
/**
 * An empty list passes, because `every` is true for it. A drink without extras needs that; whoever
 * needs at least one piece has to count them.
 */
const listOf = (value: unknown): Sent[] =>
  need(Array.isArray(value) && value.every(isRecord) && value, 'There are no products')

/** An order line for goods from one lane, or mixed from several. */
function laneLine(lanes: readonly Lane[], num: number): CodeLine {
  // The first lane sets the picture and the prices, the others only add to the names and titles.
  // Lanes 01 and 03 make the name '01,03'. Without any lane the texts are empty and the prices 0.
  const [first] = lanes
  const names = lanes.map(lane => lane.channel_name_show).join()
  return {
    goods_cover: first?.goods_cover ?? '',
    goods_title: lanes.map(lane => lane.goods_title).join('+'),
    cost_price: first?.goods_cost_price ?? 0,
    goods_price: first?.goods_price ?? 0,
    promo_price: first?.goods_promotion_price ?? 0,
    member_price: first?.goods_member_price ?? 0,
    detail_goods_num: num,
    detail_name: names,
    detail_name_new: names,
  }
}
const drinkLine = (drink: Drink, num: number, chosen: Partial<CodeLine> = {}): CodeLine => ({
  goods_cover: drink.collocation_pic,
  goods_title: drink.collocation_title,
  cost_price: drink.cost_price,
  goods_price: drink.price,
  promo_price: drink.discount_price,
  member_price: drink.member_price,
  detail_goods_num: num,
  detail_name: drink.channel_name,
  detail_name_new: drink.channel_name,
  ...chosen,
})

/** The ordered lane, if it still holds the ordered goods. */
const orderedLane = (lanes: readonly Lane[], { channel_id, goods_id }: Sent): Lane =>
  need(
    lanes.find(lane => sameId(lane.channel_id, channel_id) && lane.goods_id && sameId(lane.goods_id, goods_id)),
    `This lane doesn’t have the product: ${String(channel_id)}`,
  )
function orderedDrink(world: World, { machine_id }: Machine, sent: Sent): CodeLine {
  // The line is built from the machine's own recipe, so a title or price in the request has no
  // effect.
  const drink = need(
    drinksOf(world, machine_id).find(one => sameId(one.collocation_id, sent.coll_goods_id)),
    'This recipe doesn’t exist',
  )
  const { add, coll_set, temp, sweet } = choiceOf(world, machine_id, drink)
  // An extra that is sent twice stays in the list twice, and counts twice towards `coll_set`.
  const added = listOf(sent.detail).map(one =>
    need(
      add.find(addOn => sameId(addOn.channel_id, one.channel_id)),
      'This extra doesn’t exist',
    ),
  )
  need(added.length <= coll_set, 'Too many extras')
  // Some models store the temperature 4, hot, as 3: its position among their choices.
  const isDefault = (chosen: unknown, type: number) => sameId(chosen, type) || (type === 3 && sameId(chosen, 4))
  // With `opt` 1 the customer may choose. Otherwise the choice has to be the default in `type`,
  // where a default of 3 also accepts 4. Level 0 is a valid result, which `need` lets through.
  const level = (chosen: unknown, { type, opt }: typeof temp) =>
    need((opt === 1 || isDefault(chosen, type)) && Number(chosen), 'This temperature or sweetness isn’t offered')
  return drinkLine(drink, count(sent.goods_num, 4), {
    add: added.map(({ goods_title, goods_price }) => ({ goods_title, goods_price })),
    detail_temp: level(sent.temp, temp),
    detail_sweet: level(sent.sweet, sweet),
  })
}

/** The most pieces on one code, by family. Ice cream and juice have their own limit below. */
const most: Partial<Record<number, number>> = { 1: 10, 2: 10, 5: 4, 10: 10 }
/** The order lines of a new pick-up code. Refuses what the machine can't give out. */
function orderedLines(
  world: World,
  machine: Machine,
  { channel_name, shopp_arr, goods_num }: Context['fields'],
): CodeLine[] {
  const family = machine.machine_has_type
  const lanes = lanesToRead(world, machine)
  // Stays a list, so that it can go to `laneLine` as it is or in front of the toppings.
  const base = lanes.slice(0, 1)
  // Juice comes from lane 01.
  if (family === 4)
    return [laneLine(need(channel_name === '01' && base, 'This lane can’t be used'), count(goods_num, 4))]

  // A missing or empty `shopp_arr` becomes null, which `listOf` refuses with a proper message.
  // `JSON.parse` itself would fail on an empty text.
  const sent = JSON.parse(shopp_arr || 'null') as unknown
  // Ice cream comes from the first lane, its toppings from the lanes in the request.
  if (family === 3) {
    // The toppings go behind the base, since `laneLine` takes the prices from the first lane.
    // `goods_num` counts portions, however many toppings each has.
    const toppings = listOf(sent).map(one => orderedLane(lanes, one))
    return [laneLine([...base, ...toppings], count(goods_num, 4))]
  }
  // These families send their goods inside `orderReqs`. Anything that isn't an object turns into
  // false here, and `listOf` refuses it.
  const lines = listOf(isRecord(sent) && sent.orderReqs).map(one =>
    family === 5 ? orderedDrink(world, machine, one) : laneLine([orderedLane(lanes, one)], count(one.goods_num, 10)),
  )
  // Called only for its refusal. The lines have passed their own limits, but their sum may still
  // be too high: two lines of 6 make 12, and family 1 allows 10. An empty list adds up to 0 and is
  // refused too. A family without an entry has no upper limit for the sum.
  count(piecesOf(lines), most[family] ?? Infinity)
  return lines
}
const piecesOf = (lines: readonly CodeLine[]) => lines.reduce((sum, line) => sum + line.detail_goods_num, 0)

/** Invents order lines for a code that has none. */
function anyLines(world: World, machine: Machine, num: number): CodeLine[] {
  const lanes = lanesToRead(world, machine)
  const [drink] = machine.machine_has_type === 5 ? drinksOf(world, machine.machine_id) : []
  if (drink) return [drinkLine(drink, num, { detail_temp: 0, detail_sweet: 0 })]
  if ([3, 4].includes(machine.machine_has_type)) return [laneLine(lanes.slice(0, 1), num)]
  // One piece from each of the first `num` lanes with goods. A machine with fewer such lanes gives
  // fewer lines than the code has pieces.
  return lanes
    .filter(lane => lane.goods_id)
    .slice(0, num)
    .map(lane => laneLine([lane], 1))
}

/** The state of a code: 0 unused, 1 used, 2 expired, 3 void. */
const stateOf = ({ self_status, self_vali_time }: PickupCode): number =>
  self_status === 0 && self_vali_time !== never && self_vali_time < timeAgo(0) ? 2 : self_status
/**
 * Undefined if the machine is gone. The list still shows such a code, without machine details,
 * while `codeOrder` finds nothing.
 */
const machineOf = ({ machine_id }: PickupCode, { machines }: World) =>
  machines.find(one => one.machine_id === machine_id)
/**
 * This order isn't added to `world.orders`, so a change to it would be lost. Both amounts are 0.
 */
const orderOf = ({ self_orders_id: id, machine_id, self_create_time: time }: PickupCode) =>
  anOrder({ id, machine_id, time, money: 0, pay_money: 0 })

/** The requested order of a pick-up code, with its machine and lines. */
export function codeOrder({ fields, world }: Context) {
  const code = world.pickupCodes.find(one => sameId(one.self_orders_id, fields.orders_id))
  const machine = code && machineOf(code, world)
  if (!machine) return undefined
  const lines = code.lines.length ? code.lines : anyLines(world, machine, code.self_goods_num)
  // A used code shows the result 2. All other states show 1, expired and void included.
  return {
    ...orderDetails(orderOf(code), world),
    lines: lines.map(line => ({ ...line, detail_out_result: code.self_status === 1 ? 2 : 1 })),
  }
}

export const pickupCodeAnswers: Answers = {
  '/nomall/cardc/lists': paged('pickupCodes', {
    size: 10,
    // A filter that is missing, empty or '0' lets every code pass. The state doesn't go through
    // `fits`, because 0 is a real state there: unused. `machine_code` may hold the machine's code
    // or its id.
    keep: (code, { fields, world }) => {
      const machine = machineOf(code, world)
      const fits = (asked: string | undefined, value: unknown) => !asked || asked === '0' || sameId(asked, value)
      return (
        sameId(stateOf(code), fields.state) &&
        (fits(fields.machine_code, machine?.machine_code) || fits(fields.machine_code, machine?.machine_id)) &&
        fits(fields.machine_place_id, machine?.machine_place_id) &&
        fits(fields.machine_group_id, machine?.machine_group_id) &&
        fits(fields.is_screen, machine?.machine_has_screen) &&
        fits(fields.machine_has_type, machine?.machine_has_type) &&
        fits(fields.machine_has_dev, machine?.machine_has_dev)
      )
    },
    view: (code, world) => {
      const machine = machineOf(code, world)
      // `self_status` has to come after the spread: the record of an expired code still says 0,
      // and the list should show 2.
      return {
        ...code,
        self_status: stateOf(code),
        orders_out: orderOf(code).out,
        self_type: machine?.machine_has_type,
        machine_title: machine?.machine_title,
        machine_code: machine?.machine_code,
        machine_has_dev: machine?.machine_has_dev,
        machine_has_screen: machine?.machine_has_screen,
      }
    },
  }),
  '/nomall/cardc/set'({ fields, world }) {
    const asked = (fields.id ?? '').split(',')
    // Used, expired and void codes are skipped without a message. If two codes are sent and one
    // was used, the other changes and the answer is still ok; it is a refusal only if none is
    // left.
    const codes = world.pickupCodes.filter(code => stateOf(code) === 0 && asked.includes(code.self_code))
    for (const code of codes) code.self_status = Number(fields.state)
    return codes.length ? ok() : refuse('This pick-up code doesn’t exist or was used')
  },
  /** Remote commands for a machine. `type` 7 gives out goods at once or, with `style` 2, creates a pick-up code. */
  '/nomall/machine/machine_remote_control'({ fields, world }) {
    const machine = world.machines.find(one => one.machine_code === fields.code)
    if (!machine) return refuse('This machine doesn’t exist')
    // All other commands need a machine that is online. A new pick-up code doesn't, as it is only
    // recorded here.
    if (fields.type !== '7' || fields.style !== '2') {
      if (machine.machine_off_state !== 2) return refuse('This machine is offline')
      world.nextId++ // numbers the command: a second one isn't the same
      return ok()
    }
    if (!takesCodes(machine)) return refuse('This machine takes no pick-up codes')
    // Has to come before the code is made: a refusal throws here, while no id is taken and the
    // list is unchanged.
    const lines = orderedLines(world, machine, fields)
    // The newest code goes to the front. Its number of pieces is the sum of the lines and not
    // `goods_num`, since some families count per line.
    world.pickupCodes.unshift(
      pickupCodes.make({
        self_id: world.nextId++,
        machine_id: machine.machine_id,
        self_goods_num: piecesOf(lines),
        self_create_time: timeAgo(0),
        self_vali_time: fields.vali_time,
        lines,
      }),
    )
    return ok()
  },
}
