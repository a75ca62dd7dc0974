// The parts of a recipe, as machines' drinks and the milk teas of operators' plans store them.
import type { CollocationFormula, Portion } from '@/api/drinks'
import { recordsOf } from '@/api/oddReplies'
import type { Amount } from '@/api/records'
import { mathTime } from '@/domain/numbers'
import { readAmount } from '@/shared/lanes/drinkAmounts'
import { decChannel, hasWaterChannel, syrupChannel } from '@/shared/lanes/laneRules'
import { readMl, storedAmount, storedMl } from '../doses'
import type { Choice, Drink, DrinkLane, LaneDose, Level, Levels } from '../drink'
import type { Editor } from '../editors'
import { partsOf } from './parts'

type Row = LaneDose & { water?: number }
export const inMl = ({ volumes, model }: Editor, { lane }: Row) => volumes && decChannel(model).includes(lane.name)

/** Reads stored amounts into the rows of their lanes. */
export function readRows(editor: Editor, rows: readonly Row[], stored?: readonly Portion[]): void {
  for (const entry of recordsOf<Portion>(stored))
    for (const row of rows.filter(({ lane }) => lane.name === entry.channel_name)) {
      const { num, num1 } = readAmount(editor.model, entry, row.volume)
      if (inMl(editor, row)) readMl(row, Number(num), entry.time)
      else row.amount = Number(num) || 0
      if (row.water !== undefined) row.water = Number(num1) || 0
    }
}
function storedRow(editor: Editor, row: Row): Amount {
  if (inMl(editor, row)) return storedMl(row)
  const amount = storedAmount(row.amount)
  return row.water === undefined || !hasWaterChannel(editor.model).includes(row.lane.name)
    ? amount
    : `${amount},${storedAmount(row.water)}`
}
export const writeRows = (editor: Editor, rows: readonly Row[]): Portion[] =>
  rows.map(row => ({ channel_name: row.lane.name, time: storedRow(editor, row) }))

interface StoredRates {
  use_pre?: number
  pre_set?: { channel_name: string; pre: Amount }[]
}
export function readRates(levels: Levels, stored: StoredRates): void {
  const { use_pre, pre_set = [] } = partsOf(stored)
  levels.useRates = Number(use_pre) === 1
  for (const { channel_name, pre } of pre_set)
    for (const row of levels.rates) if (row.lane.name === channel_name) row.rate = pre
}
export const writeRates = ({ useRates, rates }: Levels) => ({
  use_pre: useRates ? 1 : 0,
  pre_set: rates.map(({ lane, rate }) => ({ channel_name: lane.name, pre: rate })),
})

/** The first list of `add` has the add-ons. Each of the others has what one add-on takes off the recipe. */
function readAddOns({ editor, addOns }: Drink, stored: CollocationFormula['add']): void {
  readRates(addOns, stored)
  const [amounts = [], ...reductions] = partsOf(stored).add ?? []
  for (const [n, amount] of amounts.entries())
    for (const addOn of addOns.levels.filter(({ lane }) => lane.name === amount.channel_name)) {
      readRows(editor, [addOn], [amount])
      readRows(editor, addOn.reductions, reductions[n])
    }
}
const writeAddOns = ({ editor, addOns }: Drink) => ({
  add: [writeRows(editor, addOns.levels), ...addOns.levels.map(({ reductions }) => writeRows(editor, reductions))],
  ...writeRates(addOns),
})

/** `counted`: the levels are stored in portions, not in ml. */
function readChoice(
  editor: Editor,
  choice: Choice,
  levels: Level[],
  stored: CollocationFormula['temp'],
  counted = false,
): void {
  const { type_set = [], temp = [] } = partsOf(stored)
  choice.customerChooses = Number(stored.opt) === 1
  choice.chosen = Number(stored.type) || 0
  readRates(choice, stored)
  levels.forEach((level, n) => {
    const time = Number(type_set[n]?.time) || 0
    if (editor.volumes && !counted) readMl(level, mathTime(time, level.volume), time)
    else level.amount = time
    readRows(editor, level.reductions, temp[n])
  })
}
function writeChoice(editor: Editor, choice: Choice, counted = false) {
  const time = (level: Level) =>
    !editor.volumes ? level.amount.toFixed(2) : counted ? storedAmount(level.amount) : storedMl(level)
  return {
    opt: choice.customerChooses ? 1 : 0,
    type: choice.chosen,
    type_set: choice.levels.map(level => ({ time: time(level) })),
    ...writeRates(choice),
    temp: choice.levels.map(({ reductions }) => writeRows(editor, reductions)),
  }
}

/** Whether the selected syrup is stored in portions, not in ml. */
export const countsSyrup = ({ editor, sweetness }: Drink) =>
  Boolean(editor.alwaysTemperatures) && sweetness.syrup !== syrupChannel(editor.model)[0]

/** Selects a syrup by its lane. The amounts stay. */
export function takeSyrup({ editor, sweetness }: Drink, lane: string): void {
  const offered = syrupChannel(editor.model)
  sweetness.syrup = offered.includes(lane) ? lane : (offered[0] ?? '')
  const giver = sweetness.syrups.find(({ name }) => name === sweetness.syrup)
  for (const level of sweetness.levels) Object.assign(level, { lane: giver, volume: giver?.volume ?? 0 })
}
/** The levels that add syrup: all but the last, which is without sugar. */
export const sweetLevels = ({ sweetness }: Drink): Level[] => sweetness.levels.slice(0, 3)

/** The making steps with these names, in the order of the names. */
export const stepsNamed = ({ making }: Drink, names: readonly string[] = []): DrinkLane[] =>
  [...new Set(names)].flatMap(name => making.order.filter(lane => lane.name === name))

/** Reads everything but the making, which differs by kind of drink. */
export function readFormula(drink: Drink, { formula, add, temp, sweet }: Partial<CollocationFormula>): void {
  const { editor, recipe, temperature, sweetness } = drink
  readRows(editor, recipe.cold_big, formula)
  if (editor.milkTea && add) readAddOns(drink, add)
  if (temp) readChoice(editor, temperature, temperature.levels, temp)
  if (!sweet) return
  takeSyrup(drink, sweet.channel_type)
  readChoice(editor, sweetness, sweetLevels(drink), sweet, countsSyrup(drink))
}
export function writeFormula(drink: Drink) {
  const { editor, recipe, temperature, sweetness, making } = drink
  return {
    formula: writeRows(editor, recipe.cold_big),
    add: writeAddOns(drink),
    temp: writeChoice(editor, temperature),
    sweet: { channel_type: sweetness.syrup, ...writeChoice(editor, sweetness, countsSyrup(drink)) },
    make: { rock: making.shake ? 1 : 0, order: making.order.map(({ name }) => name) },
  }
}
