import type { CoffeeDrinkSettings } from '@/api/recipes'
import { hasMilkFoamChannel, hasWaterChannel } from '@/shared/lanes/laneRules'
import { brewingNames, readBrewing } from '../brewing'
import { keepSteps, readFoam, readLevels, writeFoam } from './coffee'
import { setUseRates } from '../amounts'
import type { Choice, Drink } from '../drink'
import { cupsOf, type Cup, type Editor } from '../editors'
import { readRates, readRows, sweetLevels, takeSyrup, writeRates, writeRows } from './formula'
import { readPlanGoods } from '../goods'
import { partsOf } from './parts'

function readChoice(choice: Choice, stored: CoffeeDrinkSettings['temp_opt']): void {
  if (!stored) return
  choice.customerChooses = Number(stored.opt) === 1
  choice.chosen = Number(stored.type) || 0
  readRates(choice, stored)
  const { use_pre, pre_set } = stored
  if (use_pre !== undefined || pre_set)
    choice.storedRates = { as: { use_pre, pre_set }, was: JSON.stringify(writeRates(choice)) }
}
function writeChoice({ reduces }: Editor, choice: Choice) {
  const { customerChooses, chosen, useRates, rates, storedRates } = choice
  const now = writeRates(choice)
  const isSame = storedRates && JSON.stringify(now) === storedRates.was
  // Rates that were never stored are written only once the user has set some.
  const isSet = storedRates || (reduces && (useRates || rates.some(({ rate }) => Number(rate))))
  return { opt: customerChooses ? 1 : 0, type: chosen, ...(isSame ? storedRates.as : isSet && now) }
}

/** Reads a coffee of a plan into a new drink. */
export function readPlanCoffee(drink: Drink, settings: CoffeeDrinkSettings): void {
  const { editor, recipe, temperature, sweetness, making } = drink
  const stored = partsOf(settings)
  readPlanGoods(drink.goods, settings)
  for (const cup of cupsOf(editor)) {
    const rows = (lane: string) => recipe[cup].filter(row => row.lane.name === lane)
    readRows(editor, recipe[cup], stored[cup])
    for (const { channel_name, time } of stored[`${cup}_water`] ?? [])
      for (const row of rows(channel_name)) row.water = Number(time) || 0
    for (const foam of stored[`${cup}_foam`] ?? []) readFoam(rows(foam.channel_name), foam)
    readBrewing(drink.brewing[cup], stored[brewingNames[cup]])
  }
  readChoice(temperature, stored.temp_opt)
  readLevels(temperature.levels, stored.temp_big, stored.temp_small)
  readChoice(sweetness, stored.sweet_opt)
  if (stored.sweet_opt) takeSyrup(drink, stored.sweet_opt.channel_type)
  readLevels(sweetLevels(drink), stored.sweet_big, stored.sweet_small)
  // Plans for coffee don't store reductions, so they are calculated from the rates.
  for (const levels of [temperature, sweetness]) setUseRates(drink, levels, levels.useRates)
  making.shake = Number(stored.make_opt?.is_rock) === 1
  making.latteArt = Number(stored.make_opt?.is_stamp) === 1
  const steps = Array.isArray(stored.make) ? stored.make : (stored.make?.order ?? [])
  keepSteps(
    drink,
    steps.map(step => (typeof step === 'string' ? step : step.channel_name)),
  )
}

/** A coffee as the JSON text that a save sends in `goods`. */
export function writePlanCoffee(drink: Drink): string {
  const { editor, goods, recipe, temperature, sweetness, making } = drink
  const { model, hot, small } = editor
  const amounts = (cup: Cup) =>
    editor.volumes
      ? writeRows(editor, recipe[cup])
      : recipe[cup].map(({ lane, amount }) => ({ channel_name: lane.name, time: amount }))
  const water = (cup: Cup) =>
    recipe[cup]
      .filter(({ lane }) => hasWaterChannel(model).includes(lane.name))
      .map(({ lane, water }) => ({ channel_name: lane.name, time: water }))
  const foam = (cup: Cup) =>
    recipe[cup]
      .filter(({ lane }) => hasMilkFoamChannel(model).includes(lane.name))
      .map(row => ({ channel_name: row.lane.name, ...writeFoam(row) }))
  const levels = ({ levels }: Choice, size: 'amount' | 'small') =>
    levels.map((level, type) => ({ time: level[size], type }))
  const { cold_big: ccb, hot_big: chb, cold_small: ccs, hot_small: chs } = drink.brewing

  return JSON.stringify({
    cover: goods.picture,
    title: goods.title,
    price: goods.price,
    promotion_price: goods.discount || 0,
    member_price: goods.member || 0,
    cost_price: goods.cost || 0,
    cate_title: goods.category,
    state: goods.disabled ? 0 : 1,
    cold_big: amounts('cold_big'),
    hot_big: hot ? amounts('hot_big') : [],
    ...(hot && { ccb, chb }),
    cold_big_water: water('cold_big'),
    hot_big_water: hot ? water('hot_big') : [],
    temp_big: levels(temperature, 'amount'),
    temp_small: levels(temperature, 'small'),
    sweet_big: levels(sweetness, 'amount'),
    sweet_small: levels(sweetness, 'small'),
    temp_opt: writeChoice(editor, temperature),
    sweet_opt: { channel_type: sweetness.syrup, ...writeChoice(editor, sweetness) },
    make: making.order.map(({ name }) => ({ channel_name: name })),
    ...(small && {
      ccs,
      chs,
      cold_small: amounts('cold_small'),
      hot_small: amounts('hot_small'),
      cold_big_foam: foam('cold_big'),
      hot_big_foam: foam('hot_big'),
      cold_small_foam: foam('cold_small'),
      hot_small_foam: foam('hot_small'),
      cold_small_water: water('cold_small'),
      hot_small_water: water('hot_small'),
      make_opt: { is_rock: making.shake ? 1 : 0, is_stamp: making.latteArt ? 1 : 0 },
    }),
  })
}
