import { drinksModel, familyOf } from '@/deployment/devices'
import type { DrinksModel } from '@/deployment/models'

/** The lanes of a machine that mixes drinks. "05-11 20" means lanes 05 to 11, and 20. */
export interface LaneLayout {
  /** The lanes for cups, lids, straws and film. The others hold ingredients. */
  supplies: Supplies
  /** Recipes store all amounts in portions. On other models, they store ml for the lanes listed in `tenths`. */
  portions?: true
  /** Lanes dosed in tenths of a portion. The others give whole portions. */
  tenths: string
  /** Lanes that can give less when something is added to a drink. */
  reducible?: string
  /** Lanes that are never offered as add-ons. */
  noAddOn?: string
  /** Drinks have add-ons only if a lane other than these and 01 to 05 has goods. */
  basic?: string
  syrup: string
  /** The lanes for iced, hot and plain water. */
  water: readonly [ice: string, hot?: string, plain?: string]
  /** Lanes that give an ingredient together with water. */
  withWater?: string
  /** The lanes of milk foam. In a drink, the last one has the settings for all. */
  foam?: string
  beans?: number
  /** The lanes that a recipe lists. */
  recipe?: readonly [first: number, last?: number]
  /** The lanes whose portions have a volume in ml: `from` and all after it, and `also`. */
  volume?: readonly [from: number, also?: number]
  /** The order in which the lanes make a drink. "00" is the coffee stand, a step without a lane. */
  making: string
  /** A milk-tea machine's page shows its drinks only if it has one of these lanes. */
  base?: string
  /** Virtual lanes, from `from` on: drinks refer to them, but the machine lacks them. `stocked`: the lane editor shows a stock. */
  virtual?: { from: number; stocked: boolean }
  /** Lanes that the machine doesn't use. The app hides them. */
  unused?: string
  /** The lanes in `withWater` hold powder. */
  powder?: true
  /** The lane for lids that are sold. */
  soldLids?: number
  /** The capacity of a lane if the server sends none. */
  capacity?: number
}
export type Supplies = Partial<Record<'cup' | 'lid' | 'straw' | 'film', readonly number[]>>

export const usualSupplies = { cup: [1, 2], straw: [3], film: [4] } as const satisfies Supplies

const layouts: Record<DrinksModel, LaneLayout> = {
  milkTeaI: {
    supplies: usualSupplies,
    tenths: '05-11 20-25',
    reducible: '07-11 20-22',
    noAddOn: '06-12',
    basic: '06-12',
    syrup: '06 12',
    water: ['05', '07', '08'],
    making: '26 27 23-25 05 15 16 20 17 21 18 22 19 12-14 06-11',
    base: '07-11',
  },
  milkTeaII: {
    supplies: usualSupplies,
    tenths: '05-12 20-23',
    reducible: '12 20-23',
    syrup: '06 07',
    water: ['05'],
    making: '05-11 13-23 12',
  },
  milkTeaIII: {
    supplies: usualSupplies,
    tenths: '05-11 20-27',
    reducible: '07-11 20-22',
    noAddOn: '06-12',
    basic: '06-12',
    syrup: '06 12',
    water: ['05', '07', '08'],
    making: '26 27 23-25 05 15 16 20 17 21 18 22 19 12-14 06-11 28 29',
    base: '07-11',
  },
  milkTeaIV: {
    supplies: { cup: [1], film: [2] },
    tenths: '03-13 21 22',
    reducible: '05-13',
    noAddOn: '04 06-15',
    basic: '04 06-13',
    syrup: '04',
    water: ['03', '05'],
    recipe: [5],
    volume: [3],
    making: '03-22',
    base: '06-11',
  },
  milkTeaV: {
    supplies: usualSupplies,
    tenths: '06-18 23 24',
    noAddOn: '06-08 11-18',
    basic: '11-18',
    syrup: '06 07',
    water: ['05', '08'],
    recipe: [8],
    making: '05-08 19-24 09 10 17 18 11-16',
    base: '11-18',
  },
  milkTeaVI: {
    supplies: usualSupplies,
    tenths: '06-18 24 25',
    noAddOn: '06 07 12',
    syrup: '06 07',
    water: ['05', '08'],
    making: '05-08 19-25 09 10 17 18 11-16',
  },
  milkTeaVII: {
    supplies: usualSupplies,
    tenths: '06-18 20-25',
    noAddOn: '06 07 12',
    basic: '11-18',
    syrup: '06 07',
    water: ['05', '08'],
    volume: [3],
    making: '05-08 19-25 09 10 17 18 11-16',
  },
  milkTeaVIII: {
    supplies: usualSupplies,
    tenths: '06-20 26',
    noAddOn: '06 07 12',
    syrup: '06 07',
    water: ['05', '08'],
    making: '05-08 19-26 09 10 17 18 11-16',
  },
  milkTeaIX: {
    supplies: usualSupplies,
    tenths: '06-18',
    noAddOn: '06 07 12',
    syrup: '06 07',
    water: ['05', '08'],
    making: '05-08 19-24 09 10 17 18 11-16',
  },
  milkTeaX: {
    supplies: usualSupplies,
    tenths: '06-16',
    noAddOn: '06-08 12',
    syrup: '06 07',
    water: ['05', '08'],
    recipe: [9],
    making: '05-08 19 20 09 10 17 18 11-16',
    capacity: 900,
  },
  coffeeI: {
    supplies: { cup: [1, 2], film: [3, 4], straw: [5] },
    tenths: '06-17',
    reducible: '14-25',
    syrup: '10 14',
    water: ['05'],
    recipe: [10],
    volume: [6],
    making: '06 10-17 00',
    virtual: { from: 18, stocked: false },
  },
  coffeeII: {
    supplies: { cup: [1, 2], film: [3, 4], straw: [5] },
    tenths: '05-15 17-19',
    reducible: '12-15 20-44',
    syrup: '09 12',
    water: ['05', '30'],
    recipe: [12],
    making: '05 12-19 00',
    virtual: { from: 20, stocked: false },
    unused: '09-11 45-47',
  },
  coffeeIII: {
    supplies: { cup: [1, 2], lid: [3, 4] },
    portions: true,
    tenths: '07-16',
    reducible: '07-26',
    syrup: '07 08',
    water: ['05', '22'],
    withWater: '11-16',
    making: '05 07-16 06',
    virtual: { from: 17, stocked: true },
  },
  coffeeIV: {
    supplies: { cup: [1, 2], lid: [3, 4] },
    portions: true,
    tenths: '07-14',
    reducible: '07-24',
    syrup: '07 08',
    water: ['05'],
    withWater: '12-14',
    recipe: [9],
    making: '05 07-14',
    virtual: { from: 15, stocked: true },
    powder: true,
  },
  coffeeV: {
    supplies: { cup: [1, 2] },
    tenths: '03-05',
    reducible: '03-15',
    syrup: '05',
    water: ['04'],
    foam: '07',
    beans: 3,
    recipe: [6],
    volume: [3],
    making: '04-07 03',
  },
  coffeeVI: {
    supplies: { cup: [1], lid: [2] },
    portions: true,
    tenths: '05-12',
    reducible: '05-22',
    syrup: '05 06',
    water: ['03'],
    withWater: '07-12',
    beans: 4,
    recipe: [7],
    volume: [5, 3],
    making: '03 05-12 04',
  },
  coffeeVII: {
    supplies: { cup: [1, 2, 3], lid: [4, 5] },
    portions: true,
    tenths: '07-15',
    reducible: '07-24',
    syrup: '08 09 16',
    water: ['07'],
    withWater: '13-15',
    foam: '12',
    beans: 6,
    recipe: [10, 15],
    volume: [7, 5],
    making: '07-16 06',
  },
  coffeeVIII: {
    supplies: { cup: [1, 2, 3], lid: [4, 5] },
    portions: true,
    tenths: '07-18',
    syrup: '08 09 18',
    water: ['07'],
    withWater: '15-17',
    foam: '12-14',
    beans: 6,
    recipe: [10, 17],
    volume: [7, 5],
    making: '07-18 06',
    soldLids: 5,
  },
  coffeeIX: {
    supplies: { cup: [1, 2] },
    tenths: '03-05',
    syrup: '05',
    water: ['04'],
    foam: '08-10',
    beans: 3,
    recipe: [6],
    volume: [3],
    making: '04-10 03',
  },
  coffeeX: {
    supplies: { cup: [1], lid: [2] },
    portions: true,
    tenths: '05-17',
    syrup: '05 06',
    water: ['03'],
    withWater: '07-12',
    foam: '15-17',
    beans: 4,
    recipe: [7],
    volume: [5, 3],
    making: '03 05-17 04',
  },
}

/** The layout of a model; empty if it mixes no drinks or isn't of the family. */
export function layoutOf(model: unknown, family?: unknown): Partial<LaneLayout> {
  const known = drinksModel(model)
  return known && (family ?? familyOf(known)) === familyOf(known) ? layouts[known] : {}
}
