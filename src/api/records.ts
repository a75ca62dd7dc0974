/** Arrives as a number or a text: compare with `sameId`. */
export type Id = number | string
/** Money, a volume or a count. */
export type Amount = number | string
/** Several ids or values, joined by commas. */
export type Joined = string

/** A line of an order. */
export interface OrderLine {
  goods_cover: string
  goods_title: string
  /** These four prices are per piece or, from a weighing cabinet, per 500 g. */
  cost_price?: Amount
  goods_price?: Amount
  promo_price?: Amount
  member_price?: Amount
  /** In pieces or, from a weighing cabinet, in grams. */
  detail_goods_num?: Amount
  /** The displayed number of the lane. If missing, use `detail_name`, the internal one. */
  detail_name_new?: string
  detail_name: string
  /** 1 not shipped, 2 shipped, 3 error, 4 shipping. */
  detail_out_result?: number
  /** The failed lanes. For ice cream, juice and yogurt, the number of failed pieces. */
  detail_new_channel_failure?: number | string | string[]
  /** The number of failed pieces, for all other families. */
  detail_channel_fail?: number
  detail_channel_id?: Id
  /** The promotion's id, or the lanes that it covers. */
  detail_active_cid?: Id | Id[]
  /** Every line has the prices of all lines, in order. */
  detail_new_cost_price?: Joined
  detail_new_one_price?: Joined
  detail_new_promo_price?: Joined
  detail_new_member_price?: Joined
  /** The free pieces that the promotion adds. */
  active_num?: Amount
  /** The add-ons of a drink. */
  add?: { goods_title: string; goods_price: Amount; goods_num?: number }[]
  /** The selected levels of temperature and sweetness, counted from 0. Missing or negative: none. */
  detail_temp?: number
  detail_sweet?: number
}
