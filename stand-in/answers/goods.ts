/*
 * Answers requests about goods, their tags and categories, the goods library and the goods open to
 * promotions. Plain lists, saves and deletions are built with the helpers `paged`, `whole`, `save`
 * and `remove`; the handlers written out here change several rows of the shared `world` at once.
 * Goods refer to one category by `master_cate` and to tags by the joined ids in `label`, so counts
 * are worked out from the goods on each request. Lanes hold their own copies of titles and prices,
 * which `update_price` refreshes.
 */
import { sameId } from '../../src/domain/records'
import { ids, list, ok, refuse, type Answers } from '../answer'
import { paged, remove, save, whole } from '../general'
import { soldBy } from '../records/assortments'
import { menuOf } from '../records/drinks'
import { isMaterial, type Goods } from '../records/goods'
import type { Machine } from '../records/machines'
import type { Row } from '../table'
import type { World } from '../world'
import { lanesToRead, storedLanes } from './lanes'

const withCategory = (goods: Goods, { categories }: World) => ({
  ...goods,
  goods_cate_name: categories.find(one => one.cate_id === goods.master_cate)?.cate_title ?? '',
})
/** Goods with the field names of the platform's goods library. */
const cloud = (goods: Goods, world: World) => ({
  ...Object.fromEntries(Object.entries(goods).map(([name, value]) => [name.replace('master_', 'goods_'), value])),
  ...withCategory(goods, world),
  goods_id: goods.master_id,
})
/**
 * Without a `cate_id`, or with '0', all goods pass.
 */
const inCategory = (goods: Goods, { fields }: { fields: Record<string, string> }) =>
  !Number(fields.cate_id) || sameId(goods.master_cate, fields.cate_id)

const categoryWithCount = (category: Row, { goods }: World) => ({
  ...category,
  count: goods.filter(one => one.master_cate === category.cate_id).length,
})
/**
 * `label` is text such as '2,5', so it is split into ids first; a plain text search for 2 would
 * also find 12.
 */
const tagWithCount = (tag: Row, { goods }: World) => ({
  ...tag,
  count: goods.filter(one => ids(one.label).includes(Number(tag.label_id))).length,
})

/** The `goods` that a machine sells. Not cotton candies (family 14), which the app loads separately. */
function soldOn(world: World, machine: Machine, goods: readonly Goods[]): Goods[] {
  const { machine_id, machine_has_type: family } = machine
  // Leaving early also keeps the fallback at the end from offering goods for this family.
  if (family === 14) return []
  // Reads the lanes without storing them, since this may run for thousands of machines.
  const filled = lanesToRead(world, machine).filter(lane => lane.goods_id)
  // A machine without a saved drinks menu gets the one that `menuOf` builds.
  const drinks = world.drinks[machine_id] ?? menuOf(0, machine, [], goods)
  // Lanes and drinks may name the same goods; the set merges them.
  const own = new Set([...filled.map(lane => lane.goods_master_id), ...drinks.map(drink => drink.master_id)])
  const sold = goods.filter(one => own.has(one.master_id))
  // Some machines have only ingredients in their lanes, and no drinks, or drinks without goods.
  return sold.length || !filled.length ? sold : soldBy(family, world.goods).filter(one => goods.includes(one))
}
/** Goods that a promotion can include. Some have a `goods_master_id` instead of a `goods_id`. */
const onOffer = (goods: Goods, { categories }: World) => ({
  [goods.master_id % 5 ? 'goods_id' : 'goods_master_id']: goods.master_id,
  master_id: goods.master_id,
  goods_title: goods.master_title,
  goods_cate: categories.find(one => one.cate_id === goods.master_cate)?.cate_title ?? 0,
  goods_cover: goods.master_cover,
  goods_cost_price: goods.master_cost_price,
  goods_price: goods.master_price,
  goods_promotion_price: goods.master_promotion_price,
  goods_member_price: goods.master_member_price,
})

const saveGoods = save('goods', {
  sent: 'goods_id',
  // Turns request names into stored ones: `goods_title` becomes `master_title`. `goods_id` keeps
  // its name because `sent` refers to it.
  named: name => (name === 'goods_id' ? name : name.replace(/^goods_/, 'master_')),
})

export const goodsAnswers: Answers = {
  '/new_admin/good/cloud_agent_list': paged('goods', { keep: inCategory, view: withCategory }),
  '/nomall/goods/index': paged('goods', { keep: inCategory, view: withCategory }),
  '/nomall/goods/goodsInfo'({ fields, world }) {
    const goods = world.goods.find(row => sameId(row.master_id, fields.master_id))
    // The stored `label` holds ids, but this answer carries the tags themselves. The spread makes
    // a copy, so the stored goods keep their text.
    return goods
      ? ok({ ...goods, label: world.tags.filter(tag => ids(goods.label).includes(tag.label_id)) })
      : refuse('This product doesn’t exist')
  },
  '/nomall/goods/goods_create': saveGoods,
  '/nomall/goods/goods_update': saveGoods,
  '/nomall/goods/goods_delete': remove('goods', 'goods_id'),
  '/nomall/goods/update_price'({ fields, world }) {
    const goods = world.goods.find(row => sameId(row.master_id, fields.goods_id))
    if (!goods) return refuse('This product doesn’t exist')
    // Takes `storedLanes` because the lanes are changed: lanes that were only read would be built
    // anew next time and lose the prices. An unknown machine id gives no lanes and is passed over.
    for (const machine of ids(fields.machine_id))
      for (const lane of storedLanes(world, machine))
        if (lane.goods_master_id === goods.master_id)
          Object.assign(lane, {
            goods_title: goods.master_title,
            goods_cover: goods.master_cover,
            goods_price: goods.master_price,
            goods_promotion_price: goods.master_promotion_price,
            goods_member_price: goods.master_member_price,
          })
    return ok()
  },
  /** `machine_id` holds the ids of machines, or of communities (`active_range` 2). */
  '/nomall/Active/active_machine_goods'({ fields, world }) {
    const chosen = new Set(ids(fields.machine_id))
    // The same request field holds ids of two kinds, so this picks the machine's field to compare
    // them with.
    const idField = fields.active_range === '2' ? 'network_id' : 'machine_id'
    const goods = world.goods.filter(one => !isMaterial(one))
    const sold = new Set<Goods>()
    for (const machine of world.machines) {
      // Once every candidate is found, further machines can't add anything.
      if (sold.size === goods.length) break // there may be thousands of machines
      if (chosen.has(machine[idField])) for (const one of soldOn(world, machine, goods)) sold.add(one)
    }
    // Filtering `goods` keeps its order, whichever machine was found to sell an item first.
    return list(goods.filter(one => sold.has(one)).map(one => onOffer(one, world)))
  },
  '/new_admin/good/cloud_list': paged('cloudGoods', { keep: inCategory, view: cloud }),
  '/nomall/goods/yun_index': ({ world }) => ok({ list: [], cate: world.categories }),
  '/new_admin/good/add_cloud_agent'({ fields, world }) {
    const chosen = ids(fields.goods_id)
    const copies = world.cloudGoods.filter(goods => chosen.includes(goods.master_id))
    // The copies get ids of their own, so editing or deleting one leaves the library's row alone.
    // Adding the same goods twice makes two copies. They go to the front of the list.
    world.goods.unshift(...copies.map(goods => ({ ...goods, master_id: world.nextId++ })))
    // Refuses only if no id matched; unknown ids among known ones are ignored.
    return copies.length ? ok() : refuse('This product doesn’t exist')
  },

  '/nomall/goods/getLabel': context =>
    (context.fields.pagesize === '0' ? whole : paged)('tags', { view: tagWithCount })(context),
  '/nomall/goods/labelSave': save('tags'),
  '/nomall/goods/labelDelete': remove('tags'),
  '/nomall/goods/goodsLable'({ fields, world }) {
    // The request lists all goods that should carry the tag, so the tag is also taken off goods
    // that aren't listed.
    const [chosen, label] = [ids(fields.master_id), Number(fields.label_id)]
    for (const goods of world.goods) {
      // Removing the tag first prevents duplicates. With tag 5, goods labelled '2,5' end as '2,5'
      // if chosen and as '2' if not.
      const others = ids(goods.label).filter(id => id !== label)
      goods.label = [...others, ...(chosen.includes(goods.master_id) ? [label] : [])].join()
    }
    return ok()
  },
  '/nomall/goods/cate_index': whole('categories', { view: categoryWithCount }),
  '/nomall/goods/cate_create': save('categories'),
  '/nomall/goods/cate_update': save('categories'),
  '/nomall/goods/cate_delete': remove('categories'),
  '/nomall/goods/cate_set'({ fields, world }) {
    // The chosen goods become the category's whole content. Goods that were in it and aren't
    // chosen fall back to 0, no category; goods of other categories stay as they are unless
    // chosen.
    const [chosen, cate] = [ids(fields.goods_id), Number(fields.cate_id)]
    for (const goods of world.goods)
      if (chosen.includes(goods.master_id)) goods.master_cate = cate
      else if (goods.master_cate === cate) goods.master_cate = 0
    return ok()
  },
}
