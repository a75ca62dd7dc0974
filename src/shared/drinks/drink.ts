// A drink in an editor. It belongs to an operator's plan, to a plan of the platform, or to a machine. `editors.ts` lists what the
// editor offers for each. `stored/` converts from and to the server's forms. `DrinkEditor.vue` shows the `sections/` behind tabs.
import type { ChannelRecord } from '@/api/lanes'
import type { PlanLane } from '@/api/recipes'
import type { Amount, Id } from '@/api/records'
import {
  decrementChannel,
  disableAddChannel,
  getRecipeChannel,
  hasMilkFoamChannel,
  makeSort,
  syrupChannel,
  temperatureChannel,
} from '@/shared/lanes/laneRules'
import { getChannelDefaultValue } from '@/shared/machines/laneDefaults'
import { defaultBrewing, type Brewing } from './brewing'
import type { Dose } from './doses'
import { cups, type Cup, type Editor } from './editors'
import { noGoods, type DrinkGoods } from './goods'

/** A lane of a plan or of a machine. */
export interface DrinkLane {
  id: Id
  /** The displayed number, two digits. */
  name: string
  /** The id and title of its goods. The id is 0 if there are none. */
  goods: Id
  title: string
  /** The ml of a portion, and of the water that comes with it. */
  volume: number
  water: number
  /** Prices of a portion. */
  cost: Amount
  price: Amount
}
export const planLane = (lane: PlanLane): DrinkLane => ({
  id: lane.channel_id ?? 0,
  name: lane.channel_name,
  goods: lane.goods_id,
  title: lane.goods_title,
  volume: Number(lane.size) || 0,
  water: Number(lane.water_size) || 0,
  cost: lane.cost_price ?? 0,
  price: lane.goods_price ?? 0,
})
export const machineLane = (lane: ChannelRecord): DrinkLane => ({
  id: lane.channel_id,
  name: lane.new_channel_name,
  goods: lane.channel_goods_id,
  title: lane.channel_goods_title,
  volume: Number(lane.goods_size) || 0,
  water: Number(lane.goods_water_size) || 0,
  cost: lane.channel_goods_cost_price,
  price: lane.channel_goods_price,
})
export const hasGoods = ({ lane }: { lane: DrinkLane }): boolean => Number(lane.goods) !== 0

export interface LaneDose extends Dose {
  lane: DrinkLane
}
export interface Foam {
  bubbleRate: number
  motorRate: number
  hotTemperature: number
}
/** A lane in a recipe. `water`: the portions of water that some lanes also give. */
export interface RecipeRow extends LaneDose {
  water: number
  foam?: Foam
}
/** An add-on, a temperature or a sweetness adds a dose. In return, the recipe's lanes may give less: `reductions`. */
export interface Level extends Dose {
  /** The lane that gives the dose. */
  lane?: DrinkLane | undefined
  /** The amount for a small cup, and its ml if the server sends them. */
  small: number
  smallMl?: number
  reductions: LaneDose[]
}
export interface AddOn extends Level {
  lane: DrinkLane
}
/** Levels whose reductions can be calculated from `rates`: percentages of the added amount, one for each reducible lane. */
export interface Levels<One extends Level = Level> {
  levels: One[]
  useRates: boolean
  rates: { lane: DrinkLane; rate: Amount }[]
}
/** The temperatures or the sweetnesses of a drink. */
export interface Choice extends Levels {
  /**
   * For a coffee of a plan. `as`: the rates as the server sent them, which a save repeats unless the user has changed them. `was`:
   * the loaded rates as a save would write them, to detect changes.
   */
  storedRates?: { as: object; was: string }
  /** The default's index in `temperatureNames` or `sweetnessNames`. For the temperature of a milk tea: in `temperatureChoices`. */
  chosen: number
  customerChooses: boolean
}

export interface Drink {
  editor: Editor
  goods: DrinkGoods
  recipe: Record<Cup, RecipeRow[]>
  weight: number
  /** Plain coffee can only be iced or hot, and has no reductions. */
  plainCoffee: boolean
  /** The default lane for milk foam, and whether customers may choose another. */
  milkFoam: { lane: string; customerChooses: boolean; choices: DrinkLane[] }
  brewing: Record<Cup, Brewing>
  /** `most`: how many add-ons a customer may take. */
  addOns: Levels<AddOn> & { most: number }
  temperature: Choice
  /** `syrup`: the name of the syrup's lane. */
  sweetness: Choice & { syrup: string; syrups: DrinkLane[]; coldPercent: string }
  making: { shake: boolean; latteArt: boolean; cupType: number; order: DrinkLane[] }
}

export const eachCup = <T>(make: () => T) => Object.fromEntries(cups.map(cup => [cup, make()])) as Record<Cup, T>

/** The last making step of some coffees, which has no lane. */
export const coffeeStand = '00'
const standLane: DrinkLane = { id: 0, name: coffeeStand, goods: 0, title: '', volume: 0, water: 0, cost: 0, price: 0 }

/** An empty drink, with the lanes of its plan or machine. */
export function newDrink(editor: Editor, lanes: readonly DrinkLane[]): Drink {
  const { family, model } = editor
  const { min, max } = getRecipeChannel(family, model)
  const { p10 = 0, p11 = 0, p12 = 0 } = getChannelDefaultValue(family, model)
  const named = (names: readonly string[]) => lanes.filter(({ name }) => names.includes(name))
  const inOrder = (names: readonly string[]) => names.flatMap(name => named([name]))
  const laneNamed = (name: string | undefined) => lanes.find(lane => lane.name === name)

  const reducible = named(decrementChannel(model))
  const level = (lane?: DrinkLane): Level => ({
    lane,
    amount: 0,
    small: 0,
    volume: lane?.volume ?? 0,
    reductions: reducible.map(lane => ({ lane, amount: 0, volume: lane.volume })),
  })
  const rates = () => ({ useRates: false, rates: reducible.map(lane => ({ lane, rate: 0 })) })
  const choice = (givers: (DrinkLane | undefined)[]): Choice => ({
    ...rates(),
    levels: givers.map(level),
    chosen: 0,
    customerChooses: false,
  })

  const { iceWater, water, hotWater } = temperatureChannel(model) ?? {}
  const ice = laneNamed(iceWater)
  const notAddOns = disableAddChannel(model)
  const [syrup = ''] = syrupChannel(model)
  const syrupLane = laneNamed(syrup)
  const foamLanes = hasMilkFoamChannel(model)
  const foams = named(foamLanes).filter(lane => hasGoods({ lane }))
  return {
    editor,
    goods: noGoods(),
    recipe: eachCup(() =>
      lanes
        .filter(({ name }) => Number(name) >= min && Number(name) <= max)
        .map(lane => ({
          lane,
          amount: 0,
          volume: lane.volume,
          water: 0,
          ...(foamLanes.includes(lane.name) && { foam: { bubbleRate: p10, motorRate: p11, hotTemperature: p12 } }),
        })),
    ),
    weight: 0,
    plainCoffee: false,
    milkFoam: { lane: foams[0]?.name ?? '', customerChooses: false, choices: foams },
    brewing: eachCup(() => defaultBrewing(family, model)),
    addOns: {
      ...rates(),
      levels: editor.milkTea
        ? lanes
            .filter(({ name }) => Number(name) > 5 && !notAddOns.includes(name))
            .map(lane => ({ ...level(lane), lane }))
        : [],
      most: 1,
    },
    temperature: choice([ice, ice, ice, laneNamed(water), laneNamed(hotWater)]),
    sweetness: {
      ...choice([syrupLane, syrupLane, syrupLane, syrupLane]),
      syrup,
      syrups: inOrder(syrupChannel(model)),
      coldPercent: '',
    },
    making: {
      shake: false,
      latteArt: false,
      cupType: 0,
      order: [...inOrder(makeSort(model)), ...(editor.coffeeStand ? [standLane] : [])],
    },
  }
}
