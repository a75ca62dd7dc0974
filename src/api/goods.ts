import { needed, nullable, optional, optionalRows, recordsOf } from './oddReplies'
import { data, form, inData, list, post, put, read, shaped } from './operation'
import type { Amount, Id, Joined } from './records'

/** Goods in the operator's library. A price of 0 means that none is set. */
export interface GoodsRecord {
  master_id: Id
  master_title: string
  master_cost_price: Amount
  master_price: Amount
  master_promotion_price: Amount
  /** The discount price, in percent of the retail price. */
  master_discount_rate: Amount
  master_member_price: Amount
  /** 0: no category. */
  master_cate: Id
  goods_cate_name: string
  goods_tax?: Amount
  master_cover: string
  /** Set if the user can't select the goods. */
  disabled?: unknown
  /** The communities (neighbourhoods with a shop) that sell them for money, and for points. */
  network?: Joined
  networkIntegral?: Joined
}
/** Returns 20 a page. `is_phone` 1: only goods for machines that print phone cases. An empty filter matches all goods. */
export const getGoodsListNew = read(
  '/new_admin/good/cloud_agent_list',
  'agent_id page keyword cate_id is_phone',
  list<GoodsRecord>('master_title'),
)
/** Returns 20 a page. `label` joins the ids of the tags. */
export const getGoodsList = read(
  '/nomall/goods/index',
  'agent_id page keywords cate_id?',
  list<GoodsRecord & { label: Joined }>('master_title', 'label', { master_id: needed, master_cate: optional(0) }),
)

export interface GoodsDetail extends Omit<GoodsRecord, 'master_id' | 'goods_cate_name'> {
  /** Name and description in the second language. Descriptions are URL-encoded HTML. */
  master_alias_title: string
  master_alias_desc: string
  master_desc: string
  /** The JSON of the list of pictures. Empty: `master_cover` is the only one. */
  master_show: string
  /** The delivery option, counted from 1. The editor doesn't show it. */
  master_distribution: number
  label: { label_id: Id }[]
  /** The bar code. */
  master_code: string
}
export const getGoodsDetail = read(
  '/nomall/goods/goodsInfo',
  'agent_id master_id',
  data<GoodsDetail>({
    master_price: nullable(''),
    master_cate: optional(0),
    label: optionalRows({ label_id: needed }),
  }),
)
/** `label` joins the ids of the tags. */
export const uploadGoods = post(
  '/nomall/goods/goods_create',
  'agent_id goods_title goods_cost_price goods_price goods_promotion_price goods_discount_rate goods_member_price goods_code goods_cate goods_cover goods_desc master_distribution master_show label master_alias_title= master_alias_desc=',
)
export const changeGoods = put(
  '/nomall/goods/goods_update',
  'agent_id goods_id goods_title goods_cost_price goods_price goods_promotion_price goods_discount_rate goods_member_price goods_code goods_cate goods_cover goods_desc master_distribution master_show label master_alias_title= master_alias_desc=',
)
/** `goods_id` takes several ids, joined by commas. */
export const delGoods = post('/nomall/goods/goods_delete', 'agent_id goods_id')
/** Updates goods on these machines, to match the library. `machine_id` joins the machines' ids, `machine_type` their families. */
export const updateMachineGoods = put('/nomall/goods/update_price', 'goods_id machine_id machine_type')

/** Goods that machines or communities (neighbourhoods with a shop) sell. */
export interface SoldGoods {
  goods_id?: Id
  /** Identifies the goods if `goods_id` is missing. */
  goods_master_id?: Id
  master_id: Id
  goods_title?: string
  master_title?: string
  /** The category's title. 0: none. */
  goods_cate: string | number
  goods_cover?: string
  goods_cost_price: Amount
  goods_price: Amount
  goods_promotion_price: Amount
  goods_member_price: Amount
}
/** `machine_id` joins the ids of machines (`active_range` 1) or communities (2). */
export const getMachineGoods = read('/nomall/Active/active_machine_goods', 'machine_id active_range', list<SoldGoods>())

/** Goods in the platform's library. */
export interface CloudGoodsRecord {
  goods_id: Id
  goods_title: string
  goods_cover: string
  goods_cate: Id
  goods_cate_name: string
  goods_cost_price: Amount
  goods_price: Amount
}
/** Returns 20 a page. `is_phone` as in `getGoodsListNew`. */
export const getCloudGoodsListNew = read(
  '/new_admin/good/cloud_list',
  'page is_phone cate_id keyword',
  list<CloudGoodsRecord>('goods_title'),
)
/** Returns only the categories. */
export const getCloudGoodsList = read(
  '/nomall/goods/yun_index',
  'page=1 keywords= cate_id=',
  shaped(inData(form<{ cate: unknown }>()), ({ cate }) => recordsOf<{ cate_id: Id; cate_title: string }>(cate)),
)
/** Copies goods from the platform's library into the operator's. `goods_id` joins their ids. */
export const putInGoodsListNew = post('/new_admin/good/add_cloud_agent', 'agent_id goods_id')

export interface TagRecord {
  label_id: Id
  label_title: string
  /** Red, green, blue and opacity, such as 0,0,0,1 for black. */
  label_colour: Joined
  /** Number of goods. */
  count: number
}
/** Page 0 of size 0 returns all tags. */
export const getGoodsTags = read(
  '/nomall/goods/getLabel',
  'agent_id page search pagesize',
  list<TagRecord>('label_title', 'label_colour'),
)
/** `label_id` 0 creates a tag. */
export const changeGoodsTag = post('/nomall/goods/labelSave', 'agent_id label_id label_title label_colour')
export const delGoodsTag = post('/nomall/goods/labelDelete', 'agent_id label_id')
/** Replaces a tag's goods. `master_id` joins their ids by commas. Omit it for none. */
export const setTagGoods = put('/nomall/goods/goodsLable', 'label_id master_id')

export interface CategoryRecord {
  cate_id: Id
  cate_title: string
  /** In the second language. */
  cate_alias_title: string
  cate_img: string
  /** Number of goods. */
  count: number
}
export const getCategoryList = read('/nomall/goods/cate_index', 'agent_id', list<CategoryRecord>('cate_title'))
export const addCategory = post('/nomall/goods/cate_create', 'agent_id cate_title cate_img cate_alias_title')
export const changeCategory = put('/nomall/goods/cate_update', 'agent_id cate_id cate_title cate_img cate_alias_title')
export const delCategory = post('/nomall/goods/cate_delete', 'agent_id cate_id')
/** Replaces a category's goods. `goods_id` joins their ids by commas, or is -1 for none. */
export const setCategoryGoods = put('/nomall/goods/cate_set', 'agent_id cate_id goods_id')

// Unused from here on
export const putInGoodsList = post('/nomall/goods/add_goods', 'agent_id goods_id')
