import { table, type RecordOf } from '../table'

export const categories = table('cate_id', { cate_id: 0, cate_title: '', cate_alias_title: '', cate_img: '' })
export const aCategory = categories.make

/** `label_colour`: red, green, blue and alpha, joined by commas. */
export const tags = table('label_id', { label_id: 0, label_title: '', label_colour: '10,95,74,1' })
export const aTag = tags.make

/** The operator's goods library, by the names under which pages read it. */
export const goods = table(
  'master_id',
  {
    master_id: 0,
    master_title: '',
    master_alias_title: '',
    master_cate: 0,
    master_cost_price: 0,
    master_price: 0,
    master_promotion_price: 0,
    master_discount_rate: 0,
    master_member_price: 0,
    goods_tax: 0,
    master_code: '',
    master_cover: '',
    master_show: '',
    master_distribution: 1,
    master_desc: '',
    master_alias_desc: '',
    /** Ids of its tags, joined by commas. */
    label: '',
    network: '',
    networkIntegral: '',
  },
  id => ({ master_title: `商品 ${id}`, master_cover: `/pictures/goods/${id}.svg` }),
)
export type Goods = RecordOf<typeof goods>
export const aGoods = goods.make

/** With what their goods' pictures show. */
const shelves = [
  ['饮料', 'drinks'],
  ['零食', 'snacks'],
  ['乳品', 'dairy'],
  ['便当', 'meals'],
  ['咖啡', 'coffee'],
  ['原料', 'materials'],
  ['耗材', 'supplies'],
] as const
const coverOf = (id: number, category: number) => `/pictures/${shelves[category - 1]![1]}/${id}.svg`
/** What drink machines work with; it is bought, not sold. */
const materialCategories = [6, 7]
export const isMaterial = ({ master_cate }: Goods): boolean => materialCategories.includes(master_cate)

const oldest = (goods: readonly Goods[], count: number) =>
  [...goods].sort((one, other) => one.master_id - other.master_id).slice(0, count)
/** What machines are filled with at first. Goods that come later, also to the shelf below, change nothing in them. */
export const firstGoods = (goods: readonly Goods[]): Goods[] =>
  oldest(
    goods.filter(one => !isMaterial(one)),
    24,
  )
export const firstMaterials = (goods: readonly Goods[]): Goods[] => oldest(goods.filter(isMaterial), 10)

const shelf: [title: string, price: number, category: number][] = [
  ['可乐 330ml', 3.5, 1],
  ['柠檬茶', 4, 1],
  ['纯牛奶', 5, 3],
  ['全麦饼干', 6.8, 2],
  ['巧克力棒', 7.5, 2],
  ['冷萃咖啡', 12, 5],
  ['矿泉水', 2, 1],
  ['苹果汁', 6, 1],
  ['三明治', 15, 4],
  ['无糖乌龙茶 500ml', 5, 1],
  ['气泡水（白桃味）', 5.5, 1],
  ['原味薯片 70g', 7.9, 2],
  ['每日坚果混合装 25g × 7 袋（蔓越莓、腰果、核桃）', 29.9, 2],
  ['老酸奶', 6.5, 3],
  ['鸡胸肉沙拉', 22, 4],
  ['红烧牛肉饭', 26, 4],
  ['番茄鸡蛋面', 18, 4],
  ['拿铁咖啡', 14, 5],
  ['“夜猫子”能量饮料 ⚡', 8, 1],
  ['海苔卷', 9.9, 2],
  ['椰子水', 8.5, 1],
  ['火腿肠', 3, 2],
  ['燕麦奶', 9, 3],
  ['泡面', 6, 2],
  ['意式咖啡豆', 0, 6],
  ['纯牛奶基底', 0, 6],
  ['果糖糖浆', 0, 6],
  ['红茶汤', 0, 6],
  ['珍珠', 0, 6],
  ['可可粉', 0, 6],
  ['椰果', 0, 6],
  ['香草糖浆', 0, 6],
  ['90 口径纸杯', 0, 7],
  ['封口膜', 0, 7],
]
const described = `<h2>冰爽一刻</h2><p>第二瓶 <b style="color:#c0342b">50% off</b>，开盖前请勿摇晃。</p><ul><li>净含量 330 ml</li><li>保质期 12 个月</li></ul>`
const percentOf = (price: number, percent: number) => Math.round(price * percent) / 100

const cloud: [title: string, category: number][] = [
  ['苏打饼干', 2],
  ['乌梅汁', 1],
  ['蜂蜜柚子茶', 1],
  ['肉松面包', 4],
  ['芝士蛋糕', 2],
  ['杏仁露', 3],
  ['牛肉干', 2],
  ['绿豆汤', 1],
]

export const goodsRecords = () => ({
  /** The platform's own library, from which operators take goods over. */
  cloudGoods: Array.from({ length: 43 }, (_, n) => {
    const [title, master_cate] = cloud[n % cloud.length]!
    return aGoods({
      master_id: 9001 + n,
      master_title: n < cloud.length ? title : `${title} ${n}`,
      master_cover: coverOf(9001 + n, master_cate),
      master_price: 4 + (n % 7),
      master_cost_price: 2 + (n % 5),
      master_cate,
    })
  }),
  categories: shelves.map(([cate_title], n) => aCategory({ cate_id: n + 1, cate_title })),
  tags: ['新品', '热销', '低糖'].map((label_title, n) => aTag({ label_id: n + 1, label_title })),
  goods: shelf.map(([master_title, master_price, master_cate], n) =>
    aGoods({
      master_id: n + 1,
      master_title,
      master_cover: coverOf(n + 1, master_cate),
      master_price,
      master_cate,
      master_promotion_price: n % 3 ? 0 : percentOf(master_price, 90),
      master_discount_rate: n % 3 || !master_price ? 0 : 90,
      master_member_price: n % 4 ? 0 : percentOf(master_price, 85),
      master_cost_price: master_price ? percentOf(master_price, 55) : 1.2,
      master_code: String(6901234500000 + n * 17),
      label: n % 5 ? '' : '1,2',
      ...(!n && {
        master_alias_title: 'Cola 330 ml',
        master_desc: encodeURIComponent(described),
        master_show: JSON.stringify([coverOf(1, 1), coverOf(7, 1)]),
      }),
    }),
  ),
})
