// Which lane of which machine holds what. Lanes go by the number that people see, as a two-digit text; a rule that reads
// one lane says no to several lanes at once.
import { allMachineDev } from '@/deployment/devices'
import { layoutOf } from './laneLayouts'

const { iceCreamType, milkTeaType, coffeeType, frenchFriesType, frenchFriesSodaWaterType } = allMachineDev
const { iceCreamI, iceCreamIII } = allMachineDev

const known = new Map<string, readonly string[]>()
/** "05-07 20" as 05, 06, 07, 20. */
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

/** Lanes that are dosed in tenths of a portion and whose amount a recipe stores as a volume. */
export const decChannel = (model: number) => lanes(layoutOf(model).tenths)
/** Lanes of a recipe that add-ons, temperatures and sweetnesses may take something off. */
export const decrementChannel = (model: number) => lanes(layoutOf(model).reducible)
/** Lanes that a milk-tea machine never offers as add-ons. */
export const disableAddChannel = (model: number) => lanes(layoutOf(model).noAddOn ?? '06 07 12 20-23')
/** Lanes with which a recipe is still too plain for add-ons. */
export const basicChannel = (model: number) => lanes(layoutOf(model).basic ?? '06 07 12 20-23')
/** The syrups, in the order in which they are offered. */
export const syrupChannel = (model: number) => lanes(layoutOf(model).syrup)
/** The order in which a drink is made; "00" is the coffee stand. */
export const makeSort = (model: number) => lanes(layoutOf(model).making)
/** Lanes of a coffee machine that give water beside their own amount. */
export const hasWaterChannel = (model: number) => lanes(layoutOf(model).withWater)
/** Whether what a lane gives with water is powder. */
export const isPowderChannel = (model: number, lane: string): boolean =>
  Boolean(layoutOf(model).powder) && hasWaterChannel(model).includes(lane)
/** Lanes of a milk-tea machine without goods in one of which it makes no drink. */
export const baseChannel = (model: number) => lanes(layoutOf(model).base ?? '12 20-23')
/** Lanes that nothing can be put into. */
export const unusedChannel = (model: number) => lanes(layoutOf(model).unused)
/** Lanes of milk foam; the last one holds the settings of the foam. */
export const hasMilkFoamChannel = (model: number) => lanes(layoutOf(model).foam)

/** The lanes that give water, each empty where a machine has none; undefined for machines that mix no drinks. */
export function temperatureChannel(model: number): { iceWater: string; hotWater: string; water: string } | undefined {
  const [iceWater, hotWater = '', water = ''] = layoutOf(model).water ?? []
  return iceWater === undefined ? undefined : { iceWater, hotWater, water }
}

/** The first and the last lane that belong to a base recipe. */
export function getRecipeChannel(family: number, model: number): { min: number; max: number } {
  const usual = family === coffeeType ? 5 : family === milkTeaType ? 6 : undefined
  if (usual === undefined) return { min: 0, max: 999 }
  const [min = usual, max = 999] = layoutOf(model, family).recipe ?? []
  return { min, max }
}

/** Whether a lane holds coffee beans, which take three amounts of water. */
export const isBeansChannel = (family: number, model: number, lane: string | number): boolean =>
  layoutOf(model, family).beans === Number(lane)

/** Whether a portion of a lane has a volume. */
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
/** The numbers of the lanes that hold sauces; none where a machine sells no french fries. */
export const getSauceChannel = (family: number): readonly number[] => sauces.get(family) ?? []

/** Whether a noodle machine heats a lane; of several lanes, whether it heats them all. */
export const isHotNoodleChannel = (lanes: string | readonly string[]): boolean =>
  [lanes].flat().every(lane => !(Number(lane) >= 1 && Number(lane) <= 18))
