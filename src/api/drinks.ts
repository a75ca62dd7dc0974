import { neededNumber, nullable, optional, optionalRecord, recordsOf } from './oddReplies'
import { data, list, one, post, put, read, shaped, texts } from './operation'
import type { Amount, Id, Joined } from './records'

/** A machine's drink. */
export interface CollocationRecord {
  /** The drink's id. 0: an ice cream that the machine came with. */
  cate_id: Id
  cate_title: string
  cate_pic: string
  goods_cover?: string
  /** 1 enabled, 0 disabled. */
  coll_state?: number
  /** Retail, discount and member price. 0: none. Ice cream has `money`, `promotion_money` and `member_money` instead. */
  coll_price?: Amount
  coll_discount_price?: Amount
  coll_member_price?: Amount
  money?: Amount
  promotion_money?: Amount
  member_money?: Amount
  coll_goods_id: Id
  /** The ids and numbers of its lanes. */
  channel_id: Joined
  channel_name: Joined
}
/** A machine's drinks, as sorted by the operator. */
export const getCollocation = read('/dev', 'req_type:gen_cream_cate code', {
  from: ({ data }) => recordsOf<CollocationRecord>(Array.isArray(data) ? data : data?.detail),
})

/** The amount that a drink takes from a lane. `time` is in ml, seconds or doses, depending on model and lane. */
export interface Portion {
  channel_name: string
  time: Amount
}
/** A level of temperature or sweetness, or an add-on, adds something to the drink. In return, the recipe's lanes may give less. */
interface Reductions {
  /** 1: each lane in `pre_set` is reduced by `pre` percent of the added amount. */
  use_pre: number
  pre_set?: { channel_name: string; pre: Amount }[]
}
/** The levels of temperature or sweetness. */
interface Levels extends Reductions {
  /** 1: the customer may choose. */
  opt: number
  /** The default level, counted from 0. */
  type: number
  /** The amount that each level adds. */
  type_set: { time: Amount }[]
  /** The recipe's reductions for each level. */
  temp: Portion[][]
}
/**
 * More data for newer coffee machines. Models with one cup size have the hot recipe in `hot`, and the cold one in
 * `CollocationFormula.formula`.
 * Brewing parameters: `ccb` is for a cold big cup, `chs` for a hot small one.
 */
export interface OtherFormula
  extends
    Partial<Record<'hot' | 'hot_big' | 'cold_big' | 'hot_small' | 'cold_small', Portion[]>>,
    Partial<Record<'temp_big' | 'temp_small' | 'sweet_big' | 'sweet_small', { time: Amount }[]>>,
    Partial<Record<'ccb' | 'chb' | 'ccs' | 'chs', Partial<Record<`p${number}`, number>>>> {
  /** `p1` 1: the customer may choose the milk foam. `p2`: its default lane. */
  cmf?: { p1: number; p2: string }
}
export interface CollocationFormula {
  formula: Portion[]
  /** `add`: first the list of add-ons, then a list of reductions for each. `add_set`: how many add-ons a customer may choose. */
  add: Reductions & { add: Portion[][]; add_set?: number }
  temp: Levels
  /** `channel_type`: the number of the syrup's lane. */
  sweet: Levels & { channel_type: string }
  /** `rock` 1: the cup is shaken. `order`: the sequence of the lanes. */
  make?: { rock: number; order: string[]; cup_type?: number }
  other_formula?: OtherFormula
}

/** A machine's drink with its recipe. A price of 0 means none. */
export interface CollocationDetail {
  goods_master_id: Id
  collocation_title: string
  collocation_pic: string
  coll_cost_price: Amount
  coll_price: Amount
  /** The price of a small cup. */
  price1?: Amount
  coll_discount_price: Amount
  coll_member_price: Amount
  goods_tax?: Amount
  /** The discount price, in percent of the retail price. */
  coll_rate: Amount
  /** 0: none. */
  coll_cate_id: Id
  coll_cate_title: string
  /** 0: disabled. */
  collocation_state: number
  /** The weight of the recipe, in grams. */
  coll_weight?: Amount
  /** 1: plain coffee. */
  coll_is_coffee?: number
  /** The "Cold drink percentage" that the editor shows. */
  coll_cold?: Amount
  /** How many add-ons a customer may choose. */
  coll_set: number
  /** 1: with latte art. */
  stamp?: number
  /** Parts that were never saved are missing. */
  info: Partial<CollocationFormula>
}
export const recipeColDetail = read(
  '/dev',
  'req_type:gen_cate_detail code cate_id',
  data<CollocationDetail>({
    collocation_state: neededNumber,
    goods_master_id: nullable(0),
    coll_cate_id: optional(0),
    info: optionalRecord,
  }),
)
/** `collocation_id` 0 creates a drink. `formula`, `add`, `temp`, `sweet`, `make` and `other_formula` are JSON texts. */
export const recipeCollocate = post(
  '/nomall/goods/collocation_update',
  'agent_id machine_id collocation_id master_id channel_id channel_name collocation_title collocation_pic cost_price price discount_price member_price rate coll_cate_id coll_cate_title state formula add_set add temp sweet make coll_is_coffee=0 goods_tax=0 coll_cold= coll_weight=0 other_formula= price1=0 stamp=0',
)
/** Saves an ice cream. `collocation_id` 0 creates one. */
export const changeCollocate = post(
  '/nomall/Goods/collocation_update',
  'agent_id machine_id collocation_id channel_id channel_name collocation_title collocation_pic',
)
/** `state`: 1 enables, 0 disables, 2 deletes. `collocation_id` takes several ids, joined by commas. */
export const delCollocate = post('/nomall/Goods/collocation_del', 'collocation_id agent_id state')
/** `json` lists each `collocation_id` with `sort`, its position from 1. */
export const collocationSort = put('/nomall/goods/collocation_sort', 'json agent_id')

export interface CandyRecord {
  id: Id
  coll_title: string
  coll_pic: string
  money: Amount
  promotion_money: Amount
  member_money: Amount
  coll_cate_id: Id
  /** 0: shown as "Abnormal". */
  state: number
}
/** The cotton candies that a machine makes. An empty `coll_cate_id` returns all. */
export const getCandyCollocation = read(
  '/nomall/goods/cotton_collocation',
  'machine_id coll_cate_id',
  shaped(list<{ detail?: unknown }>(), ([first]) => recordsOf<CandyRecord>(first?.detail)),
)
export interface CandyDetail {
  coll_pic: string
  master_id: Id
  coll_title: string
  money: Amount
  promotion_money: Amount
  member_money: Amount
  /** The shape, 1 to 5. */
  coll_set: number
  /** The sugar lane of each step. */
  detail_out: Joined
}
export const getCandyCollocationDetail = read(
  '/nomall/goods/cotton_collocation_detail',
  'id',
  one<CandyDetail>({ master_id: nullable(0), coll_set: neededNumber }),
)
/** `id` 0 creates a cotton candy. `collocation_set` is the shape, `out` the sugar lane of each step. */
export const updateCandyCollocation = post(
  '/nomall/goods/cotton_collocation_create',
  'id machine_id collocation_set out master_id',
)

/** A machine's pictures for latte art. An empty text is a position without a picture. */
export const getLatteArtImgs = read('/new_admin/machine/stamp_pic_list', 'machine_code', texts())
export const setLatteArtPrice = put('/new_admin/machine/stamp_price_save', 'machine_code stamp_price stamp_pic')

// Unused from here on
export const getCollocationDetail = recipeColDetail
