// The lanes of each model by purpose, as displayed numbers with two digits. `LaneLayout` explains the lists.
import { allMachineDev } from '@/deployment/devices'
import { layoutOf } from './laneLayouts'

const { iceCreamType, milkTeaType, coffeeType, frenchFriesType, frenchFriesSodaWaterType } = allMachineDev
const { iceCreamI, iceCreamIII } = allMachineDev

const known = new Map<string, readonly string[]>()
/** Expands "05-07 20" to 05, 06, 07, 20. */
function lanes(text = ''): readonly string[] {
  const list =
    known.get(text) ??
    text
      .split(' ')
      .filter(Boolean)
      .flatMap(range => {
        const [first = 0, last = first] = range.split('-').map(Number)
        return Array.from({ length: last - first + 1 }, (_, n) => String(first + n).padStart(2, '0'))
      })
  known.set(text, list)
  return list
}

export const decChannel = (model: number) => lanes(layoutOf(model).tenths)
export const decrementChannel = (model: number) => lanes(layoutOf(model).reducible)
export const disableAddChannel = (model: number) => lanes(layoutOf(model).noAddOn ?? '06 07 12 20-23')
export const basicChannel = (model: number) => lanes(layoutOf(model).basic ?? '06 07 12 20-23')
/** The syrups in display order. */
export const syrupChannel = (model: number) => lanes(layoutOf(model).syrup)
export const makeSort = (model: number) => lanes(layoutOf(model).making)
export const hasWaterChannel = (model: number) => lanes(layoutOf(model).withWater)
/** Whether a lane mixes powder with water. */
export const isPowderChannel = (model: number, lane: string): boolean =>
  Boolean(layoutOf(model).powder) && hasWaterChannel(model).includes(lane)
export const baseChannel = (model: number) => lanes(layoutOf(model).base ?? '12 20-23')
export const unusedChannel = (model: number) => lanes(layoutOf(model).unused)
export const hasMilkFoamChannel = (model: number) => lanes(layoutOf(model).foam)

/** The lanes for water; '' for a kind that the machine lacks. Undefined if it mixes no drinks. */
export function temperatureChannel(model: number): { iceWater: string; hotWater: string; water: string } | undefined {
  const [iceWater, hotWater = '', water = ''] = layoutOf(model).water ?? []
  return iceWater === undefined ? undefined : { iceWater, hotWater, water }
}

/** The first and the last lane that a recipe lists. */
export function getRecipeChannel(family: number, model: number): { min: number; max: number } {
  const usual = family === coffeeType ? 5 : family === milkTeaType ? 6 : undefined
  if (usual === undefined) return { min: 0, max: 999 }
  const [min = usual, max = 999] = layoutOf(model, family).recipe ?? []
  return { min, max }
}

/** Whether a lane holds coffee beans. */
export const isBeansChannel = (family: number, model: number, lane: string | number): boolean =>
  layoutOf(model, family).beans === Number(lane)

/** Whether the portions of a lane have a volume in ml; false for several lanes, such as "05,07". */
export function isVolumeChannel(family: number, model: number, lane: string | number): boolean {
  const number = Number(lane)
  if (family === iceCreamType) return model !== iceCreamI && model !== iceCreamIII && number >= 2 && number <= 7
  if (family !== milkTeaType && family !== coffeeType) return false
  const [from, also] = layoutOf(model, family).volume ?? [5]
  return number >= from || number === also
}

const sauces = new Map<number, readonly number[]>([
  [frenchFriesType, [121, 122, 123, 124, 125, 126]],
  [frenchFriesSodaWaterType, [11, 12, 13, 14, 15, 16]],
])
/** The lanes for sauces, on machines that sell french fries. */
export const getSauceChannel = (family: number): readonly number[] => sauces.get(family) ?? []

/** Whether a noodle machine heats this lane, or all of these lanes. */
export const isHotNoodleChannel = (lanes: string | readonly string[]): boolean =>
  [lanes].flat().every(lane => !(Number(lane) >= 1 && Number(lane) <= 18))
