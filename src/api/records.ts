/** Arrives as a number or as a text; `sameId` compares two. */
export type Id = number | string
/** Money, a volume or a count that arrives as a number or as a decimal text. */
export type Amount = number | string
/** Several ids or values in one text, joined by commas. */
export type Joined = string

/** A goods line of an order, as the older order details give it. */
export interface OrderLine {
  /** Path of its picture. */
  goods_cover: string
  goods_title: string
  /** Prices of one piece; a weighing cabinet's are for 500 g. */
  cost_price?: Amount
  goods_price?: Amount
  promo_price?: Amount
  member_price?: Amount
  /** How many, or how many grams. */
  detail_goods_num?: Amount
  /** The lane as people see it, and its number in the machine, which stands in for it. */
  detail_name_new?: string
  detail_name: string
  /** 1 not shipped, 2 shipped, 3 error, 4 shipping. */
  detail_out_result?: number
  /** What failed: the lanes on some machines, the number of pieces on others. */
  detail_new_channel_failure?: number | string | string[]
  detail_channel_fail?: number
  detail_channel_id?: Id
  /** The promotion's id, or the lanes that it covers. */
  detail_active_cid?: Id | Id[]
  /** The prices of all lines of the order, each in one text: this line's are at its position. */
  detail_new_cost_price?: Joined
  detail_new_one_price?: Joined
  detail_new_promo_price?: Joined
  detail_new_member_price?: Joined
  /** Pieces given free. */
  active_num?: Amount
  add?: { goods_title: string; goods_price: Amount; goods_num?: number }[]
  /** The chosen levels; none or negative where there was no choice. */
  detail_temp?: number
  detail_sweet?: number
}
