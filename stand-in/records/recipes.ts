// The recipes of the initial drinks, on machines and in plans. Plans store coffees in another format than machines do.
import type { CollocationFormula, OtherFormula, Portion } from '../../src/api/drinks'
import type { CoffeeDrinkSettings, PlanGoods, PlanLane, PlatformFormula } from '../../src/api/recipes'
import { drinksModels, modelIds, type DrinksModel } from '../../src/deployment/models'

/** The recipe of all initial drinks of a model. */
interface Mix {
  /** Lanes with their amounts: `08:60.00` takes 60 ml from lane 08, `13:2` two doses, and `12:2,3` two doses and three of water. */
  base: string
  /** The add-ons, written like `base`. If there are three, customers may choose two. */
  addOn?: string
  /** The lane of the syrup. */
  syrup: string
  /** If a temperature, sweetness or add-on adds something, the drink takes less from the first lane. */
  reduces?: true
  /** The amount that each temperature adds, in ml or doses. */
  temperatures?: string
  /** Lanes that foam milk. */
  foam?: string
  /** The cups besides the large cold one. */
  cups?: 'hot' | 'hot and small'
  /** Coffee is extracted in stages, and there are several milk foams to choose from. */
  inStages?: true
}
/**
 * Number formats carry meaning here. Two decimals, as in `60.00`, mark ml for `isMl`, and a plain
 * number counts doses. The first lane of `base` is the one that `reduces` takes from, so the order
 * matters too. The `Record` type makes a new model fail to compile until it has a mix.
 */
const mixes: Record<DrinksModel, Mix> = {
  milkTeaI: {
    base: '08:60.00 09:40.00 13:2',
    addOn: '13:1 14:1 15:1',
    syrup: '06',
    reduces: true,
    temperatures: '20 30 10 20 20',
  },
  milkTeaII: {
    base: '12:60.00 13:2 20:40.00',
    addOn: '08:10.00',
    syrup: '06',
    reduces: true,
    temperatures: '20 30 10',
  },
  milkTeaIII: {
    base: '08:60.00 09:40.00 13:2',
    addOn: '13:1 14:1 15:1',
    syrup: '06',
    reduces: true,
    temperatures: '20 30 10 20 20',
  },
  milkTeaIV: {
    base: '06:60.00 08:40.00 14:2',
    addOn: '16:1',
    syrup: '04',
    reduces: true,
    temperatures: '20 30 10 0 20',
  },
  milkTeaV: { base: '09:60.00 11:40.00 19:2', addOn: '10:10.00', syrup: '06', temperatures: '20 30 10 0 20' },
  milkTeaVI: { base: '09:60.00 11:40.00 19:2', addOn: '10:10.00', syrup: '06', temperatures: '20 30 10 0 20' },
  milkTeaVII: { base: '09:60.00 11:40.00 19:2', addOn: '10:10.00', syrup: '06', temperatures: '20 30 10 0 20' },
  milkTeaVIII: { base: '09:60.00 11:40.00 21:2', addOn: '10:10.00', syrup: '06', temperatures: '20 30 10 0 20' },
  milkTeaIX: { base: '09:60.00 11:40.00 19:2', addOn: '10:10.00', syrup: '06', temperatures: '20 30 10 0 20' },
  milkTeaX: { base: '09:60.00 11:40.00 17:2', addOn: '10:10.00', syrup: '06', temperatures: '20 30 10 0 20' },
  coffeeI: { base: '11:60.00 14:40.00', syrup: '10' },
  coffeeII: { base: '12:60.00 13:40.00 16:2', syrup: '09' },
  coffeeIII: { base: '08:3 12:2,3', syrup: '07', temperatures: '2 0 0 0 2' },
  coffeeIV: { base: '09:3 12:2,3', syrup: '07', temperatures: '2' },
  coffeeV: { base: '06:3 07:2', syrup: '05', temperatures: '2', foam: '07', cups: 'hot and small' },
  coffeeVI: { base: '08:2,3 09:1,2', syrup: '05', temperatures: '2', cups: 'hot' },
  coffeeVII: { base: '10:3 12:2 13:2,3', syrup: '08', temperatures: '2', foam: '12', cups: 'hot and small' },
  coffeeVIII: {
    base: '10:3 13:2 15:2,3',
    syrup: '08',
    temperatures: '2',
    foam: '12 13 14',
    cups: 'hot and small',
    inStages: true,
  },
  coffeeIX: {
    base: '06:3 09:2',
    syrup: '05',
    temperatures: '2',
    foam: '08 09 10',
    cups: 'hot and small',
    inStages: true,
  },
  coffeeX: { base: '08:2,3 13:3 16:2', syrup: '05', temperatures: '2', foam: '15 16 17', cups: 'hot', inStages: true },
}
/** 4 is the `developmentMode` of `deployments/example.json`. */
const ids = modelIds(4)
/**
 * An id without a model gets an empty base, so its recipe has no portions. That mix doesn't set
 * `reduces`, so nothing reads the missing first lane.
 */
const mixOf = (id: number): Mix => {
  const model = drinksModels.find(one => ids[one] === id)
  return model ? mixes[model] : { base: '', syrup: '05' }
}

/**
 * Splits a mix text into portions. A missing or empty text gives an empty list.
 */
const portions = (text = ''): Portion[] =>
  text
    .split(' ')
    .filter(Boolean)
    .map(entry => {
      const [channel_name = '', time = ''] = entry.split(':')
      // A plain count gets one decimal, so `13:2` becomes `2.0` and stays distinct from ml.
      // `60.00` and `2,3` already have a dot or comma and are kept.
      return { channel_name, time: /[.,]/.test(time) ? time : `${time}.0` }
    })
/**
 * Pads to `count` levels with zeros: `20 30 10` with a count of 5 gives 20, 30, 10, 0, 0. An empty
 * text gives only zeros.
 */
const amounts = (text = '', count: number) => {
  const given = text.split(' ').map(Number)
  return Array.from({ length: count }, (_, n) => given[n] || 0)
}
/**
 * In ml. `formulaOf` asks for four levels, so the last one adds 0.
 */
const sweetnesses = '10 15 5'

/** The initial recipe of a milk tea. */
export function formulaOf(model: number): CollocationFormula {
  const { base, addOn, syrup, reduces, temperatures } = mixOf(model)
  const formula = portions(base)
  const added = portions(addOn)
  /** How much less the drink takes from the first lane. */
  const off = (ml: number): Portion[] =>
    reduces && ml ? [{ channel_name: formula[0]!.channel_name, time: ml.toFixed(2) }] : []
  const rates = {
    use_pre: 0,
    pre_set: reduces ? [{ channel_name: formula[0]!.channel_name, pre: '100.00' }] : [],
  }
  // `type_set` and `temp` are parallel lists: entry n of `temp` is what the first lane gives up
  // when level n adds its ml. For 20 ml on `milkTeaI`, that is 20.00 less from lane 08. A level of
  // 0 ml gets an empty list.
  const levels = (ml: number[]) => ({
    opt: 1,
    type: 0,
    ...rates,
    type_set: ml.map(one => ({ time: one.toFixed(2) })),
    temp: ml.map(off),
  })
  // In `add.add`, the first list holds the add-ons, and list n + 1 holds the reduction for add-on
  // n, here 10 ml. `withTitles` relies on this layout. With three add-ons `add_set` is 2, with one
  // it is 1.
  return {
    formula,
    add: { add: [added, ...added.map(() => off(10))], ...rates, add_set: Math.max(1, added.length - 1) },
    temp: levels(amounts(temperatures, 5)),
    sweet: { channel_type: syrup, ...levels(amounts(sweetnesses, 4)) },
    make: { rock: 1, order: formula.map(({ channel_name }) => channel_name) },
  }
}

/** A plan's coffee, without its name, prices and category. */
export type Settings = Omit<CoffeeDrinkSettings, keyof PlanGoods>
/**
 * These names are also the stems of the fields with water and foam, such as `hot_big_water`, so
 * they can't be renamed on their own.
 */
type Cup = 'cold_big' | 'cold_small' | 'hot_big' | 'hot_small'
/** The default parameters of the brewing unit. */
const brewing = (model: number): Record<string, number> =>
  mixOf(model).inStages
    ? { p1: 12.5, p2: 10, p3: 4, p4: 70, p5: 12, p6: 60, p7: 100, p8: 12, p9: 140, p13: 0, p14: 0 }
    : { p1: 6, p2: 6, p3: 14, p4: 1, p5: 3, p6: 0, p7: 0, p8: 1, p9: 0 }

/** The initial recipe of a coffee in a plan. */
export function settingsOf(model: number): Settings {
  const { base, syrup, temperatures, foam = '', cups } = mixOf(model)
  const rows = portions(base)
  // Without foam lanes, splitting the empty text still gives one entry with an empty name. The
  // list is therefore used only for the models with small cups, which all name foam lanes.
  const foams = foam.split(' ').map(channel_name => ({ channel_name, p10: 20, p11: 70, p12: 40 }))
  // One portion in ml is enough: `coffeeII` mixes 60.00 ml with 2.0 doses and counts as ml.
  const inMl = rows.some(({ time }) => /\.\d\d$/.test(String(time)))
  // The position of an amount becomes its `type`, and `part` scales it, for example to half for a
  // small cup.
  const levels = (of: number[], part = 1) => of.map((time, type) => ({ time: time * part, type }))
  // Plans keep water apart from doses: `12:2,3` becomes a time of 2 in the cup and 3 in its
  // `_water` list. Recipes in ml keep their texts, because turning `60.00` into a number would
  // lose the decimals that mark it as ml.
  const cup = <Name extends string>(name: Name) =>
    ({
      [name]: inMl ? rows : rows.map(row => ({ ...row, time: Number(String(row.time).split(',')[0]) })),
      [`${name}_water`]: rows.flatMap(({ channel_name, time }) => {
        const water = String(time).split(',')[1]
        return water ? { channel_name, time: Number(water) } : []
      }),
      ...(cups === 'hot and small' && { [`${name}_foam`]: foams }),
    }) as Settings
  const brewed = brewing(model)
  // Sweetness is 1, 2, 1 and 0 doses, or four zeros for a recipe in ml.
  const sweet = amounts(inMl ? '' : '1 2 1', 4)
  // The fields that exist tell later code which cups there are: `ccb` means that there are hot
  // cups, and `ccs` that there are small ones as well. Without hot cups, the hot lists are present
  // but empty. Models without small cups still get levels for them, all 0.
  return {
    ...cup('cold_big'),
    ...(cups ? { ...cup('hot_big'), ccb: brewed, chb: brewed } : { hot_big: [], hot_big_water: [] }),
    ...(cups === 'hot and small' && { ...cup('cold_small'), ...cup('hot_small'), ccs: brewed, chs: brewed }),
    temp_big: levels(amounts(temperatures, 5), inMl ? 0.1 : 1),
    temp_small: levels(amounts(cups === 'hot and small' ? temperatures : '', 5), 0.5),
    sweet_big: levels(sweet),
    sweet_small: levels(sweet, cups === 'hot and small' ? 0.5 : 0),
    temp_opt: { opt: 1, type: 0 },
    sweet_opt: { channel_type: syrup, opt: 1, type: 0 },
    make: rows.map(({ channel_name }) => ({ channel_name })),
    ...(cups === 'hot and small' && { make_opt: { is_rock: 0, is_stamp: 1 } }),
  }
}

/** Adds goods titles and ml to a coffee. The server does this only for the platform's own plans. */
export function coffeeWithTitles(drink: Settings, lanes: PlanLane[]): Settings {
  const laneOf = (name: string) => lanes.find(lane => lane.channel_name === name)
  const shown = (row: Portion) => {
    const lane = laneOf(row.channel_name)
    return { ...row, goods_title: lane?.goods_title ?? '', size: mlOf(row, lane) }
  }
  // Water is counted in doses of the lane's `water_size`, so 3 doses of 20 are shown as 60. An
  // unknown lane or size gives 0. A cup that the drink lacks stays undefined.
  const cup = (name: Cup) => ({
    [name]: drink[name]?.map(shown),
    [`${name}_water`]: drink[`${name}_water`]?.map(row => ({
      ...row,
      size: Number(row.time) * (Number(laneOf(row.channel_name)?.water_size) || 0),
    })),
  })
  // `make` is either a list of steps or an object with an `order`, and a step may be a bare lane
  // name or an object. Both forms are accepted here and in `toMachineRecipe`.
  const steps = Array.isArray(drink.make) ? drink.make : (drink.make?.order ?? [])
  return {
    ...drink,
    ...cup('cold_big'),
    ...cup('hot_big'),
    ...(drink.ccs && { ...cup('cold_small'), ...cup('hot_small') }),
    make: steps.map(step => {
      const channel_name = typeof step === 'string' ? step : step.channel_name
      return { channel_name, goods_title: laneOf(channel_name)?.goods_title ?? '' }
    }),
  }
}

/**
 * Looks at the text, not the amount: `60.00` is ml, but `2.0`, `2,3` and the number 60 are not.
 */
const isMl = ({ time }: Portion) => /\.\d\d$/.test(String(time))
/**
 * Doses are multiplied by the lane's size, so 2 doses of 15 are 30 ml. A missing or zero size
 * counts as 1.
 */
const mlOf = (row: Portion, lane?: PlanLane): number =>
  isMl(row) ? Number(row.time) : Number(row.time) * (Number(lane?.size) || 1)

/**
 * Reverses `settingsOf`: doses and water are joined again, and the large cold cup becomes the main
 * formula. The others go to `other_formula`, which is added only if the drink has `ccb`. Add-ons
 * are left to the caller.
 */
export function toMachineRecipe(drink: Settings, model: number): Omit<CollocationFormula, 'add'> {
  const inMl = drink.cold_big?.some(isMl)
  const joined = (cup: Cup): Portion[] =>
    (drink[cup] ?? []).map(({ channel_name, time }) => {
      // Matches water by lane name, so 2 doses with 3 of water become `2,3` again. A lane without
      // water keeps its time unchanged.
      const water = drink[`${cup}_water`]?.find(one => one.channel_name === channel_name)
      return { channel_name, time: water ? `${time},${water.time}` : time }
    })
  // Plans in ml store these levels in tenths, hence the factor of 10: 2 becomes `20.00`. Doses
  // keep their value. Each level gets an empty list in `temp`, so none takes less from a lane.
  const levels = (opt: Settings['temp_opt'], big: Settings['temp_big'] = []) => ({
    opt: opt?.opt ?? 0,
    type: opt?.type ?? 0,
    use_pre: 0,
    pre_set: [],
    type_set: big.map(({ time }) => ({ time: (inMl ? time * 10 : time).toFixed(2) })),
    temp: big.map(() => []),
  })
  const times = (levels: Settings['temp_big'] = []) => levels.map(({ time }) => ({ time }))
  // The last foam of the cup is merged into its brewing parameters, without the lane name. A cup
  // without foam gets the usual values if the model extracts in stages, and otherwise nothing. If
  // the drink lacks `name`, the result is undefined and spreading it adds no field.
  const brewed = (name: 'ccb' | 'chb' | 'ccs' | 'chs', cup: Cup) => {
    const usual = mixOf(model).inStages ? { p10: 10, p11: 80, p12: 35 } : {}
    const { channel_name: _, ...foam } = drink[`${cup}_foam`]?.at(-1) ?? { ...usual, channel_name: '' }
    return drink[name] && { [name]: { ...drink[name], ...foam } }
  }
  // With small cups, all four cups and their levels are listed; otherwise only `hot` is. The slice
  // takes the first foam lane, `12` from `12 13 14`.
  const other: OtherFormula = {
    ...(drink.ccs
      ? {
          hot_big: joined('hot_big'),
          cold_big: joined('cold_big'),
          hot_small: joined('hot_small'),
          cold_small: joined('cold_small'),
          temp_big: times(drink.temp_big),
          temp_small: times(drink.temp_small),
          sweet_big: times(drink.sweet_big),
          sweet_small: times(drink.sweet_small),
        }
      : { hot: joined('hot_big') }),
    ...(mixOf(model).inStages && { cmf: { p1: 0, p2: mixOf(model).foam?.slice(0, 2) ?? '' } }),
    ...brewed('ccb', 'cold_big'),
    ...brewed('chb', 'hot_big'),
    ...brewed('ccs', 'cold_small'),
    ...brewed('chs', 'hot_small'),
  }
  const steps = Array.isArray(drink.make) ? drink.make : (drink.make?.order ?? [])
  return {
    formula: joined('cold_big'),
    temp: levels(drink.temp_opt, drink.temp_big),
    sweet: { channel_type: drink.sweet_opt?.channel_type ?? '', ...levels(drink.sweet_opt, drink.sweet_big) },
    make: {
      rock: drink.make_opt?.is_rock ?? 0,
      order: steps.map(step => (typeof step === 'string' ? step : step.channel_name)),
      cup_type: 0,
    },
    ...(drink.ccb && { other_formula: other }),
  }
}

/** Like `coffeeWithTitles`, for a milk tea. */
export function withTitles(
  { formula, add, temp, sweet, make }: CollocationFormula,
  lanes: PlanLane[],
): PlatformFormula {
  const laneOf = (name: string) => lanes.find(lane => lane.channel_name === name)
  const titled = (channel_name: string) => ({ channel_name, goods_title: laneOf(channel_name)?.goods_title ?? '' })
  const shown = (row: Portion) => {
    const lane = laneOf(row.channel_name)
    const ml = mlOf(row, lane)
    // Both units are shown: `40.00` from a lane of size 20 has size 40.00 and time 2. The fallback
    // of 1 avoids dividing by zero.
    return { ...titled(row.channel_name), size: ml.toFixed(2), time: ml / (Number(lane?.size) || 1) }
  }
  const rates = ({ use_pre, pre_set = [] }: CollocationFormula['add']) => ({
    use_pre,
    pre_set: pre_set.map(({ channel_name, pre }) => ({ ...titled(channel_name), pre })),
  })
  // Joins the parallel lists into one row per level. 20.00 ml is shown with a time of 2, whatever
  // the lane's size is. The empty `add` only satisfies the parameter type of `rates`.
  const levels = (part: CollocationFormula['temp']) => ({
    opt: part.opt,
    type: part.type,
    ...rates({ ...part, add: [] }),
    temp: part.type_set.map(({ time }, n) => ({
      size: time,
      time: Number(time) / 10,
      detail: (part.temp[n] ?? []).map(shown),
    })),
  })
  // Undoes the layout from `formulaOf`: add-on n finds its reductions at `off[n]`. An empty
  // `add.add` gives no add-ons.
  const [offered = [], ...off] = add.add
  return {
    formula: formula.map(row => ({ ...shown(row), channel_goods_id: laneOf(row.channel_name)?.goods_id ?? 0 })),
    add: {
      ...rates(add),
      add_set: add.add_set ?? 1,
      add: offered.map((row, n) => ({
        ...shown(row),
        cost_price: 1,
        price: 2,
        detail: (off[n] ?? []).map(shown),
      })),
    },
    temp: levels(temp),
    sweet: { ...levels(sweet), channel_type: sweet.channel_type },
    make: { rock: make?.rock ?? 0, order: (make?.order ?? []).map(titled) },
  }
}
