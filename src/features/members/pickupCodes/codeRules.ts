// Rules for the content of pick-up codes, and the requests that create them.
import type { CollocationRecord } from '@/api/drinks'
import type { ChannelRecord } from '@/api/lanes'
import type { DrinkChoice } from '@/api/members'
import type { Id } from '@/api/records'
import { allMachineDev } from '@/deployment/devices'
import { sameId } from '@/domain/records'
import type { TextKey } from '@/language'
import { editorOf } from '@/shared/drinks/editors'
import { isAlwaysUsed, juiceLane, laneGoods, laneNumbers } from '@/shared/lanes/givenOut'
import { isLocker } from '@/shared/lanes/laneTile'

const { saleType, freshType, iceCreamType, juiceType, milkTeaType, pizzaType } = allMachineDev
const { frenchFriesType, hamburgerType, frenchFriesSodaWaterType } = allMachineDev

export interface CodeMachine {
  code: string
  id: Id
  /** Family and model. */
  type: number
  dev: number
}

/**
 * How a code is filled. `pieces`: any number from each lane. `lanes`: one piece from each. `cups`: several of the same kind.
 * `drinks`: with options, as customers buy them.
 */
type Content = 'pieces' | 'lanes' | 'cups' | 'drinks'
const contents: Partial<Record<number, Content>> = {
  [saleType]: 'pieces',
  [freshType]: 'pieces',
  [iceCreamType]: 'cups',
  [juiceType]: 'cups',
  [milkTeaType]: 'drinks',
  [pizzaType]: 'lanes',
  [frenchFriesType]: 'lanes',
  [hamburgerType]: 'lanes',
  [frenchFriesSodaWaterType]: 'lanes',
}
export const contentOf = ({ type }: Pick<CodeMachine, 'type'>): Content | undefined => contents[type]

/** Whether a machine takes codes. Omit `screen` if it is unknown. */
export const takesCodes = ({ type, dev, screen }: Pick<CodeMachine, 'type' | 'dev'> & { screen?: number }): boolean =>
  Boolean(contents[type]) &&
  !(type === saleType && screen === allMachineDev.noScreen) &&
  !(type === milkTeaType && dev === allMachineDev.milkTeaII)

/** The most pieces or cups per code. */
export const mostPieces = 10
export const mostCups = 4

interface Counted {
  num: number
}
export const sumOf = (chosen: readonly Counted[]): number => chosen.reduce((sum, { num }) => sum + num, 0)
/** The maximum for one kind: what the other kinds leave of `most`. */
export const mostOf = (one: Counted, chosen: readonly Counted[], most: number): number => most - sumOf(chosen) + one.num

/** Goods from a lane. */
export interface Piece extends Counted {
  lane: ChannelRecord
}
const isOf =
  (lane: ChannelRecord) =>
  (piece: Piece): boolean =>
    sameId(piece.lane.channel_id, lane.channel_id)

const isAlwaysIncluded = ({ type, dev }: CodeMachine, lane: ChannelRecord): boolean =>
  isAlwaysUsed(type, lane) || (type === iceCreamType && dev === allMachineDev.iceCreamIII)
export const isMarked = (machine: CodeMachine, lane: ChannelRecord, chosen: readonly Piece[]): boolean =>
  isAlwaysIncluded(machine, lane) || chosen.some(isOf(lane))

/** Whether a tap on a lane does nothing. */
export function isLocked(machine: CodeMachine, lane: ChannelRecord, chosen: readonly Piece[]): boolean {
  if (isAlwaysIncluded(machine, lane)) return true
  if (contentOf(machine) === 'pieces') return isLocker(lane)
  if (machine.type !== pizzaType) return false
  return Number(lane.channel_stock) <= 0 || (chosen.length >= mostPieces && !chosen.some(isOf(lane)))
}

/** The error if a lane can't be selected. */
export function laneFault(machine: CodeMachine, lane: ChannelRecord, chosen: readonly Piece[]): TextKey | undefined {
  if (!Number(lane.channel_goods_id)) return 'pages.machine.channelUnBindGoods'
  const isFull = contentOf(machine) === 'pieces' && sumOf(chosen) >= mostPieces && !chosen.some(isOf(lane))
  return isFull ? 'pages.market.maxSelectGoodsTip' : undefined
}

export const withLaneToggled = (lane: ChannelRecord, chosen: readonly Piece[]): Piece[] =>
  chosen.some(isOf(lane)) ? chosen.filter(piece => !isOf(lane)(piece)) : [...chosen, { lane, num: 1 }]

/** The selected goods that the reloaded lanes still have. */
export const stillInLanes = (
  machine: CodeMachine,
  lanes: readonly ChannelRecord[],
  chosen: readonly Piece[],
): Piece[] =>
  chosen.flatMap(piece => {
    const lane = lanes.find(one => isOf(one)(piece))
    const isSame = lane && sameId(lane.channel_goods_id, piece.lane.channel_goods_id) && !isLocked(machine, lane, [])
    return isSame ? { ...piece, lane } : []
  })

export interface ChosenDrink extends Counted {
  drink: CollocationRecord
  addOns: (DrinkChoice['add'][number] & { isChosen: boolean })[]
  mostAddOns: number
  sweetness: Level
  temperature: Level
}
export interface Level {
  number: number
  /** Customers may change it. */
  isOpen: boolean
}
/** `choices`: the numbers that the model offers, if it stores the position among them. */
const levelOf = (given: DrinkChoice['sweet'], choices = ''): Level => ({
  number: Number(choices[Number(given?.type)] ?? given?.type) || 0,
  isOpen: Number(given?.opt) === 1,
})
export const chosenDrink = (drink: CollocationRecord, choice: DrinkChoice, machine: CodeMachine): ChosenDrink => ({
  drink,
  num: 1,
  addOns: choice.add.map(addOn => ({ ...addOn, isChosen: false })),
  mostAddOns: Number(choice.coll_set) || 0,
  sweetness: levelOf(choice.sweet),
  temperature: levelOf(choice.temp, editorOf('machine', machine.type, machine.dev).choices),
})

export const canToggleAddOn = ({ addOns, mostAddOns }: ChosenDrink, { isChosen }: { isChosen: boolean }): boolean =>
  isChosen || addOns.filter(one => one.isChosen).length < mostAddOns

/** The numbers of the temperatures. One model lacks 3, room temperature. */
export const temperaturesOf = ({ dev }: CodeMachine): number[] =>
  [0, 1, 2, 3, 4].filter(number => number !== 3 || dev !== allMachineDev.milkTeaV)

const isSameDrink = (one: CollocationRecord, other: CollocationRecord) =>
  sameId(one.cate_id, other.cate_id) && sameId(one.coll_goods_id, other.coll_goods_id)
export const hasDrink = (chosen: readonly ChosenDrink[], drink: CollocationRecord): boolean =>
  chosen.some(one => isSameDrink(one.drink, drink))
export const withoutDrink = (chosen: readonly ChosenDrink[], drink: CollocationRecord): ChosenDrink[] =>
  chosen.filter(one => !isSameDrink(one.drink, drink))
/** The selected drinks that the machine still mixes. */
export const stillMixed = (drinks: readonly CollocationRecord[], chosen: readonly ChosenDrink[]): ChosenDrink[] =>
  chosen.flatMap(one => {
    const drink = drinks.find(other => isSameDrink(other, one.drink))
    return drink ? { ...one, drink } : []
  })

/** The order that creates a code. Fields without a value aren't sent. */
interface CodeOrder {
  goods_num?: number
  channel_name?: string
  shopp_arr?: string
  stock_json?: string
}

/** The amount from each lane, by its internal number. */
function stockOf(lanes: readonly (readonly [name: string, num: number])[]): string {
  const stock = new Map<string, number>()
  for (const [name, num] of lanes) if (name) stock.set(name, (stock.get(name) ?? 0) + num)
  return JSON.stringify(Object.fromEntries(stock))
}
const piecesOf = (chosen: readonly Piece[]): CodeOrder => ({
  channel_name: laneNumbers(chosen.map(({ lane }) => lane)),
  shopp_arr: JSON.stringify({ orderReqs: chosen.map(({ lane, num }) => ({ ...laneGoods(lane), goods_num: num })) }),
})

/** The order for goods from lanes, or for cups. Undefined if the lanes or a selection are missing. */
export function laneOrder(
  machine: CodeMachine,
  lanes: readonly ChannelRecord[],
  chosen: readonly Piece[],
  cups: number,
): CodeOrder | undefined {
  const content = contentOf(machine)
  if (machine.type === juiceType) return { goods_num: cups, channel_name: juiceLane }
  if (!lanes.length) return undefined // an empty list may be a refusal: the order would then lack toppings
  if (content === 'cups') {
    const toppings = lanes.filter(lane => isMarked(machine, lane, chosen) && !isAlwaysUsed(machine.type, lane))
    return {
      goods_num: cups,
      channel_name: laneNumbers(toppings),
      shopp_arr: JSON.stringify(toppings.map(laneGoods)),
      stock_json: stockOf(toppings.map(lane => [lane.channel_name, cups])),
    }
  }
  if (!chosen.length) return undefined
  if (content === 'pieces') return piecesOf(chosen)
  const marked = lanes.flatMap(lane => chosen.find(isOf(lane)) ?? [])
  return { ...piecesOf(marked), stock_json: stockOf(marked.map(({ lane, num }) => [lane.channel_name, num])) }
}

/** The order for drinks. Undefined if none is selected. */
export function drinkOrder({ code, type }: CodeMachine, chosen: readonly ChosenDrink[]): CodeOrder | undefined {
  if (!chosen.length) return undefined
  const drinks = chosen.map(({ addOns, ...one }) => ({ ...one, added: addOns.filter(({ isChosen }) => isChosen) }))
  return {
    shopp_arr: JSON.stringify({
      code,
      type,
      orderReqs: drinks.map(({ drink, num, sweetness, temperature, added }) => ({
        active_discount: 0,
        active_id: 0,
        coll_goods_id: drink.coll_goods_id,
        goods_num: num,
        sweet: sweetness.number,
        temp: temperature.number,
        detail: added.map(({ channel_id, goods_id }) => ({ channel_id, goods_id })),
      })),
    }),
    stock_json: stockOf(
      drinks.flatMap(({ drink, num, added }) =>
        [...String(drink.channel_name ?? '').split(','), ...added.map(({ channel_name }) => channel_name)].map(
          name => [name, num] as const,
        ),
      ),
    ),
  }
}
