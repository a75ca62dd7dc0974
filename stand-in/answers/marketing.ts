/*
 * Answers requests about coupons, promotions, adverts, uploaded materials and drink
 * recommendations, as a table from request path to function. The functions read and change the
 * collections of one shared `world`, so a change shows in the answers to later requests. Plain
 * listing, saving and removing is left to the general helpers, which get callbacks for filtering,
 * renaming and added fields. The wrappers `byKind`, `ranked` and `setState` stand in front of
 * these helpers and pick an answer or refuse the request before anything is saved.
 */
import { sameId } from '../../src/domain/records'
import { ids, list, ok, refuse, type Answers, type Context } from '../answer'
import { timeAgo } from '../clock'
import { dropFiles } from '../files'
import { change, one, paged, remove, save, whole } from '../general'
import { materials } from '../records/marketing'
import type { World } from '../world'
import { drinksOf, drinkRow } from './drinks'

/** Adds the period and the discount in words, as the server does in lists. */
const coupon = (row: World['coupons'][number]) => ({
  ...row,
  coupon_use_time: row.coupon_cycle
    ? `${row.coupon_cycle} days from receipt`
    : `${row.coupon_time_start} to ${row.coupon_time_end}`,
  coupon_door_discount: `save ${row.coupon_discount} ${row.coupon_door ? `from ${row.coupon_door}` : 'on any order'}`,
})
/** The codes of an offline coupon, one for each left in stock. */
export function couponCodes({ fields: { id }, world }: Context) {
  // An unknown id gives a length of 0, so the callback never runs and `row!` holds inside it.
  // Codes aren't stored but follow from the id and the stock: coupon 7 with a stock of 2 gives
  // YHQ700001 and YHQ700002.
  const row = world.coupons.find(one => sameId(one.coupon_id, id))
  return Array.from({ length: row?.coupon_stock ?? 0 }, (_, n) => ({
    coupon: row!.coupon_title,
    code: `YHQ${row!.coupon_id}${String(n + 1).padStart(5, '0')}`,
  }))
}
/**
 * Adds the counts and leaves both id fields as they are stored. `advert_select` spreads this
 * result first and then puts lists of ids in their place.
 */
const counted = (row: World['adverts'][number]) => ({
  ...row,
  machine_num: ids(row.machine_id).length,
  source_num: ids(row.source_id).length,
})

/** Saves a record, unless another one has the same priority. `first`: the field with the priority. 0 means none. */
const ranked =
  (name: 'activities' | 'adverts', id: string, first: string, saved: Answers[string]): Answers[string] =>
  context => {
    // Typed loosely, because `first` and `id` name the fields only at run time.
    const rows: Record<string, unknown>[] = context.world[name]
    // A missing priority or 0 never collides, as `Number` makes it falsy. The record being edited
    // is left out by its id, so it can be saved again with the priority it already has.
    const taken = rows.some(
      row =>
        Number(context.fields[first]) &&
        sameId(row[first], context.fields[first]) &&
        !sameId(row[id], context.fields[id]),
    )
    // `saved` runs only after the check, so a refused request changes nothing.
    return taken ? refuse('验证失败：优先级重复') : saved(context)
  }

/** Sets a record's state to the request's `status`. -1 deletes the record. */
const setState =
  (name: 'activities' | 'adverts' | 'pushes', id: string, state: string): Answers[string] =>
  context =>
    context.fields.status === '-1'
      ? remove(name)(context)
      : change(name, id, ({ status }) => ({ [state]: Number(status) }))(context)

/** The `active_state` that each tab of promotions or gifts shows. The last two are swapped. */
const stateOfTab: Record<string, number> = { 1: 1, 2: 2, 3: 4, 4: 3 }

/** Adds the taken priorities to a reply. */
const taken = (first: number[]) => ({ first: first.filter(Boolean) })

/**
 * Picks an answer by `req_type`, for paths that serve several operations. A missing or unknown
 * `req_type` is refused.
 */
const byKind =
  (answers: Answers): Answers[string] =>
  context =>
    answers[context.fields.req_type ?? '']?.(context) ?? refuse(`unknown req_type ${context.fields.req_type}`)

export const marketingAnswers: Answers = {
  '/nomall/Coupon/index': byKind({
    1: save('coupons'),
    2: one('coupons'),
    3: remove('coupons'),
    4: change('coupons', 'coupon_id', ({ coupon_state }) => ({ coupon_state: Number(coupon_state) })),
    5: change('coupons', 'coupon_id', ({ coupon_stock }) => ({ coupon_stock: Number(coupon_stock) })),
    7: paged('coupons'),
  }),
  '/new_admin/coupon/list': paged('coupons', {
    // Times are compared as text. The end is cut to its first 10 characters, the day, so a coupon
    // created at 18:00 on the last day is still listed.
    keep: (row, { fields: { begin_time, end_time } }) =>
      (!begin_time || row.coupon_create_time >= begin_time) &&
      (!end_time || row.coupon_create_time.slice(0, 10) <= end_time.slice(0, 10)),
    view: coupon,
  }),
  '/new_admin/coupon/create': context => {
    // The number issued is also the first stock. Without `num`, the stock is 0.
    const { num = '0' } = context.fields
    // The request's names lack the prefix: `title` is saved as `coupon_title`. The fields added
    // below get it too, and win over fields of the same name in the request, because they are
    // spread last.
    const create = save('coupons', { named: name => `coupon_${name}` })
    // No page of the app starts a coupon, so it starts at once.
    return create({ ...context, fields: { ...context.fields, stock: num, state: '2', create_time: timeAgo(0) } })
  },
  '/new_admin/coupon/info': one('coupons', 'id'),
  '/new_admin/coupon/update'({ fields, world }) {
    const row = world.coupons.find(one => sameId(one.coupon_id, fields.id))
    if (!row) return refuse('This coupon doesn’t exist')
    // `num` is an increase, not a new total. With 100 issued and 40 left, 50 more gives 150 and
    // 90, so the 60 already handed out stay the same.
    const more = Number(fields.num) || 0
    row.coupon_title = fields.title ?? row.coupon_title
    // A missing limit becomes 0, whereas a missing title leaves the old one.
    row.coupon_limit = Number(fields.limit) || 0
    row.coupon_num += more
    row.coupon_stock += more
    return ok()
  },
  '/new_admin/coupon/cope'({ fields, world }) {
    const row = world.coupons.find(one => sameId(one.coupon_id, fields.id))
    if (!row || row.coupon_state === 5) return refuse('This coupon doesn’t exist or has ended')
    // State 5 means ended. The check above refuses to end a coupon twice.
    row.coupon_state = 5
    return ok()
  },

  '/nomall/Active/index': byKind({
    1: ranked('activities', 'active_id', 'active_first', save('activities')),
    2: one('activities', 'active_id', (row, { coupons }) => ({
      ...row,
      detail: ids(row.active_machine_id),
      goods: ids(row.active_goods_id),
      coupon: ids(row.coupon_id).flatMap(id => coupons.filter(one => one.coupon_id === id)),
    })),
    3: paged('activities', {
      // The type is 1 unless the request names another. State 0 or none lists every state; tab 3
      // lists those with `active_state` 4.
      keep: (row, { fields }) =>
        sameId(row.type, fields.type || 1) && (!Number(fields.state) || row.active_state === stateOfTab[fields.state!]),
      view: row => ({ ...row, count: ids(row.active_machine_id).length }),
      // Covers all promotions, not just the listed type or state, as `ranked` compares with all of
      // them too.
      beside: ({ activities }) => taken(activities.map(row => row.active_first)),
    }),
    4: setState('activities', 'active_id', 'active_state'),
  }),

  '/nomall/source/advert_list': whole('adverts', {
    // Without `advert_type`, adverts of type 0 are listed.
    keep: (row, { fields }) => sameId(row.advert_type, fields.advert_type || 0),
    view: counted,
    beside: ({ adverts }) => taken(adverts.map(row => row.advert_first)),
  }),
  '/nomall/source/advert_select': one('adverts', 'advert_id', row => ({
    ...counted(row),
    machine_id: ids(row.machine_id),
    source_id: ids(row.source_id),
  })),
  '/nomall/source/advert_create': ranked(
    'adverts',
    'advert_id',
    'advert_first',
    save('adverts', { named: name => name.replace(/^advert_(machine_id|source_id)$/, '$1') }),
  ),
  '/nomall/source/advert_del': setState('adverts', 'advert_id', 'advert_state'),

  '/nomall/source/index': whole('materials'),
  '/nomall/source/source_create'({ fields, world }) {
    // Splitting an empty text gives one empty item, so the filter is what makes a request without
    // files end in the refusal below.
    const paths = (fields.url ?? '').split(',').filter(Boolean)
    const source_type = Number(fields.type)
    // One `unshift` for all files puts them before the older ones and keeps their order: `a,b` is
    // listed as a, then b.
    world.materials.unshift(
      ...paths.map(source_path => materials.make({ source_id: world.nextId++, source_type, source_path })),
    )
    return paths.length ? ok() : refuse('There is no file')
  },
  '/nomall/source/source_del'(context) {
    const doomed = ids(context.fields.source_id)
    // The paths must be read before `remove` below, since afterwards no record links the ids to
    // their files.
    const gone = context.world.materials.filter(({ source_id }) => doomed.includes(source_id))
    dropFiles(
      gone.map(({ source_path }) => source_path),
      context,
    )
    return remove('materials')(context)
  },

  '/nomall/source/advert_picture_list': paged('pushes', {
    size: 10,
    // State 0 or none lists all.
    keep: (row, { fields }) => !Number(fields.state) || sameId(row.picture_state, fields.state),
  }),
  '/nomall/source/advert_picture_select'({ fields, world }) {
    const row = world.pushes.find(one => sameId(one.picture_id, fields.picture_id))
    if (!row) return refuse('This recommendation doesn’t exist')
    // The picture is stored as a material's id. If that material was deleted, the path is empty
    // and the rest is still returned.
    const url_path = world.materials.find(one => one.source_id === row.picture_source_id)?.source_path ?? ''
    return list({ ...row, url_path }, { goods: { detail: drinksOf(world, row.picture_machine_id).map(drinkRow) } })
  },
  '/nomall/source/advert_picture_create'(context) {
    // The first missing value decides the message. An id of 0 counts as not chosen.
    const { picture_title, picture_machine_id, picture_goods_id } = context.fields
    if (!picture_title) return refuse('Please enter a name')
    if (!Number(picture_machine_id)) return refuse('Please choose a machine')
    if (!Number(picture_goods_id)) return refuse('Please choose a drink')
    return save('pushes')(context)
  },
  '/nomall/source/advert_picture_del': setState('pushes', 'picture_id', 'picture_state'),
}
