// Plans: lanes and drinks for one model of milk-tea or coffee machine, copied to machines as a whole.
import type { CollocationFormula, Portion } from './drinks'
import { needed, optionalRecord, optionalRows } from './oddReplies'
import { get, list, one, post, put, read } from './operation'
import type { Amount, Id } from './records'

export interface RecipePlan {
  co_id: Id
  co_title: string
  /** The model. */
  co_dev: number
  /** The family: 5 milk tea, 8 coffee. */
  co_type: number
}
/** Returns 20 plans a page. `type`: the family, or 0 for both. `agent_id` 0: the platform's plans. */
export const getCloudRecipe = read('/nomall/collocation/yun_index', 'type keywords page agent_id', list<RecipePlan>())
/** Copies plans of the platform to the operator's library. `co_id` and `co_type` join their ids and families by commas. */
export const addMyRecipeNew = post('/new_admin/yun/add', 'co_id agent_id co_type')
export const createMyRecipe = post('/new_admin/yun/agent_plan_create', 'agent_id machine_dev co_title')
export const changeMyRecipe = put('/nomall/collocation/update_plan', 'agent_id co_id machine_dev co_title')
export const deleteMyRecipe = post('/nomall/collocation/del_plan', 'co_id')
/** Copies a plan to machines. `tar_machine_id` joins their ids by commas. */
export const copyToMachineNew = post('/new_admin/yun/plan_copy', 'co_id tar_machine_id agent_id')

export interface PlanLane {
  channel_id?: Id
  /** Such as "01". */
  channel_name: string
  /** 0: no goods. */
  goods_id: Id
  goods_title: string
  /** The picture, under either name. */
  goods_cover?: string
  cover?: string
  /** Ml of goods per second or dose. */
  size: Amount
  /** Ml of water per second or dose. */
  water_size?: Amount
  /** The same for coffee beans: brewing, hot and cold water. */
  water1_size?: Amount
  water2_size?: Amount
  water3_size?: Amount
  cost_price?: Amount
  goods_price?: Amount
}
const channelPath = '/nomall/collocation/yun_tea'
export interface PlanDrink {
  detail_id: Id
  title?: string
  goods_title?: string
  cover?: string
  goods_cover?: string
  price: Amount
  promotion_price: Amount
  member_price: Amount
  /** 1 enabled, 0 disabled. */
  state: number
}
/** `lanes` returns all lanes of a plan, `drinks` 20 of its drinks a page. */
export const getCloudChannel = {
  lanes: read(channelPath, 'co_id type:0 page:1', list<PlanLane>()),
  drinks: read(channelPath, 'co_id type:1 page', list<PlanDrink>()),
}
/** `channel` is the JSON of the changed lanes. */
export const changeChannelDetail = put('/nomall/collocation/update_plan_channel', 'co_id channel')

/** A plan's drink without its recipe. */
export interface PlanGoods {
  title: string
  cost_price: Amount
  price: Amount
  promotion_price: Amount
  member_price: Amount
  cate_title: string
  /** 1: enabled. */
  state: number
  cover: string
}

/** A portion in the platform's plans. */
export interface PlatformPortion extends Portion {
  goods_title: string
  /** The amount in ml. `time` has it in seconds or doses. */
  size: Amount
}
/** A level of temperature or sweetness, or an add-on, adds something to the drink. In return, the recipe's lanes may give less. */
interface PlatformReductions {
  /** 1: each lane in `pre_set` is reduced by `pre` percent of the added amount. */
  use_pre: number
  pre_set?: { channel_name: string; goods_title: string; pre: Amount }[]
}
/** The levels of temperature or sweetness. `detail` lists the reductions for each. */
interface PlatformLevels extends PlatformReductions {
  /** 1: the customer may choose. */
  opt: number
  /** The default level, counted from 0. */
  type: number
  temp: { size: Amount; time: Amount; size1?: Amount; time1?: Amount; detail: PlatformPortion[] }[]
}
/** A recipe in the platform's plans, which are read-only. */
export interface PlatformFormula {
  formula: (PlatformPortion & {
    channel_goods_id: Id
    size1?: Amount
    time1?: Amount
    bubbleRate?: Amount
    motorRate?: Amount
    hotTemperature?: Amount
  })[]
  add: PlatformReductions & {
    /** How many add-ons a customer may choose. */
    add_set: number
    add: (PlatformPortion & { cost_price: Amount; price: Amount; detail: PlatformPortion[] })[]
  }
  temp: PlatformLevels
  /** `channel_type`: the number of the syrup's lane. */
  sweet: PlatformLevels & { channel_type: string }
  /** `rock` 1: the cup is shaken. `order`: the lanes in the order in which they run. */
  make?: { rock: number; order: { channel_name: string; goods_title: string }[] }
}
const detailPath = '/nomall/collocation/yun_tea_detail'
/** A recipe may never have been saved, but every drink has a name. */
const planDrink = <Formula extends object>() =>
  one<PlanGoods & { info: Partial<Formula> }>({ title: needed, info: optionalRecord })
/** Loads a milk tea: `own` from an operator's plan, `shown` from a plan of the platform. */
export const getCloudColDetail = {
  own: read(detailPath, 'detail_id', planDrink<CollocationFormula>()),
  shown: read(detailPath, 'detail_id', planDrink<PlatformFormula>()),
}
/** `detail_id` 0 creates a drink. `goods` and `formula` are JSON. */
export const changeCollocation = post('/nomall/collocation/update_plan_collocation', 'co_id detail_id goods formula')

type Cup = 'cold_big' | 'cold_small' | 'hot_big' | 'hot_small'
interface Foam {
  channel_name: string
  /** Bubble rate, motor rate, heating temperature. */
  p10: number
  p11: number
  p12: number
}
/** As in `PlatformLevels`. */
interface ChosenLevel {
  opt: number
  type: number
  use_pre?: number
  pre_set?: { channel_name: string; pre: Amount }[]
}
/** `time` is the amount that a level adds, `type` the level, counted from 0. */
interface CoffeeLevel {
  time: number
  type: number
  size?: Amount
}
/** A lane, or only its number. */
type CoffeeStep = string | { channel_name: string; goods_title?: string }
/** A coffee in a plan, saved as the JSON `goods`. Only some models have small cups. */
export type CoffeeDrinkSettings = PlanGoods & { [C in Cup]?: (Portion & Partial<PlatformPortion>)[] } & {
  [C in Cup as `${C}_water`]?: (Portion & { size?: Amount })[]
} & { [C in Cup as `${C}_foam`]?: Foam[] } & {
  /** The brewing parameters of each cup. `ccb`: cold, big; `chs`: hot, small. */
  [Brew in 'ccb' | 'ccs' | 'chb' | 'chs']?: Record<string, number>
} & { [Levels in 'temp_big' | 'temp_small' | 'sweet_big' | 'sweet_small']?: CoffeeLevel[] } & {
  temp_opt?: ChosenLevel
  sweet_opt?: ChosenLevel & { channel_type: string }
  /** The lanes in the order in which they run. Older drinks have them in `order`. */
  make?: CoffeeStep[] | { order?: CoffeeStep[] }
  /** `is_rock` 1: the cup is shaken. `is_stamp` 1: with latte art. */
  make_opt?: { is_rock: number; is_stamp: number }
}
const cup = optionalRows<Portion>({})
export const getCloudColDetailNew = read(
  '/new_admin/yun/detail',
  'detail_id',
  one<CoffeeDrinkSettings>({ title: needed, cold_big: cup, cold_small: cup, hot_big: cup, hot_small: cup }),
)
export const addCollocation = post('/new_admin/yun/plan_create', 'co_id goods agent_id')
export const updateCollocation = put('/new_admin/yun/plan_update', 'co_id detail_id goods')
/** `state`: 1 enables, 0 disables, 2 deletes. `detail_id` joins ids by commas. */
export const changeStateCol = post('/nomall/collocation/del_collocation', 'detail_id state')

/** Preset volumes for the levels of temperature or sweetness, to copy into drinks. */
export interface LevelPreset {
  /** The model. */
  machine_dev: number
  title: string
  /** In ml, per level. */
  size: Amount
  size1: Amount
  size2: Amount
  size3: Amount
  size4?: Amount
}
/** `type`: 0 temperature, 1 sweetness. */
export const temperatureOrSweet = get('/nomall/collocation/sweet_set', 'agent_id type page:0', list<LevelPreset>())

// Unused from here on
export const addMyRecipe = post('/nomall/collocation/add_collocation', 'co_id agent_id co_type')
export const copyToMachine = post('/nomall/collocation/copy_collocation', 'co_id tar_machine_id is_copy')
export const delTemperatureOrSweet = post('/nomall/collocation/del_sweet', 'id')
