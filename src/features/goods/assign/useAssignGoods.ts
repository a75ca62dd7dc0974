import {
  getCategoryList,
  getGoodsList,
  getGoodsTags,
  setCategoryGoods,
  setTagGoods,
  type GoodsRecord,
} from '@/api/goods'
import { mapped, orNone, type Answer } from '@/api/operation'
import type { Id, Joined } from '@/api/records'
import { sameId } from '@/domain/records'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { readAll } from '@/shared/page/readAll'
import { useMarks } from '@/shared/page/useMarks'
import { usePagedList } from '@/shared/page/usePagedList'
import { useReading } from '@/shared/page/useReading'
import { useSave } from '@/shared/page/useSave'

type Goods = GoodsRecord & { label: Joined }

const pageSize = 20
const mostTags = 5
const tagsOf = ({ label }: Goods) =>
  String(label || '')
    .split(',')
    .filter(Boolean)
const failed = { ok: false, msg: '', body: undefined } as const

/** Assigns goods to the category or the tag in the address. */
export function useAssignGoods() {
  const query = usePageQuery()
  const cate_id = query.number('cate_id') ?? 0
  const tag_id = query.number('tag_id') ?? 0
  const belongs = (goods: Goods) =>
    cate_id ? sameId(goods.master_cate, cate_id) : tagsOf(goods).some(tag => sameId(tag, tag_id))

  const categories = useReading(() => orNone(getCategoryList(), []), { keeps: true })
  const categoryOf = (id: Id) => categories.value.value?.find(category => sameId(category.cate_id, id))

  const marks = useMarks<Goods>(goods => goods.master_id)
  /** The loaded goods that have the category or the tag. */
  const belonging = new Set<Id>()
  const list = usePagedList<Goods>({
    async load(page, keywords) {
      if (!categories.isRead.value && !(await categories.read())) return { ...failed, lost: 'failed' }
      const answer = await getGoodsList({ page, keywords: keywords || undefined })
      if (answer.ok) {
        for (const goods of answer.value) belonging[belongs(goods) ? 'add' : 'delete'](goods.master_id)
        marks.start(belonging)
      }
      return answer
    },
    endsOn: pageSize,
    idOf: goods => goods.master_id,
  })
  void list.reload()

  /** Loads the number of goods in the category or the tag. NaN if it is unknown. */
  async function loadCount(): Promise<number> {
    const answer = cate_id
      ? mapped(await getCategoryList(), rows => rows.find(row => sameId(row.cate_id, cate_id)))
      : mapped(await getGoodsTags({ page: 0, pagesize: 0, search: undefined }), rows =>
          rows.find(row => sameId(row.label_id, tag_id)),
        )
    const none = belonging.size ? NaN : 0 // the server may omit a count of 0
    return answer.ok ? Number(answer.value?.count ?? none) : NaN
  }
  /** How many goods of the category or the tag a sub-account or a clerk can't see. A save removes them. */
  let unseen = 0
  /** Loads all goods of the category or the tag, since a save replaces them all. */
  async function readBelonging(): Promise<Answer<void>> {
    const counting = loadCount()
    async function isWhole(goods: readonly Goods[]) {
      const count = await counting
      // Sub-accounts and clerks may not see all. But if none load and none are selected, a save could only remove unseen ones.
      const least = isOwner() || !(goods.length || marks.count.value) ? count : Math.min(count, belonging.size)
      return goods.filter(belongs).length >= least
    }
    const all = await readAll({
      load: page => getGoodsList({ page, keywords: undefined, cate_id: cate_id || undefined }),
      endsOn: pageSize,
      idOf: goods => goods.master_id,
      isWhole,
    })
    if (!all.ok) return all.lost === 'signed out' ? all : failed // not `lost`, since the change wasn't sent
    const found = all.value.filter(belongs).map(({ master_id }) => master_id)
    if (!found.length && !(await isWhole([]))) return failed // a save would empty the category
    if (!isOwner()) unseen = (await counting) - found.length
    if (isNaN(unseen)) return failed // the user must know how many he can't see
    marks.start(found)
    return { ...all, value: undefined }
  }
  function assign() {
    const listed = list.rows.value.filter(marks.has).map(({ master_id }) => String(master_id))
    const ids = [...new Set([...listed, ...marks.ids.value])].join()
    return cate_id
      ? setCategoryGoods({ cate_id, goods_id: ids || -1 })
      : setTagGoods({ label_id: tag_id, master_id: ids || undefined })
  }
  const { save, maySave } = useSave({
    called: () => categoryOf(cate_id)?.cate_title ?? query.text('tag_title'),
    may: cate_id ? 'setProductsOrRawMaterials' : 'productEdit',
  })
  const confirm = () =>
    save({
      question() {
        if (unseen > 0) return { content: t('own.ask.removeUnseenGoods', [unseen]), danger: true }
        return cate_id ? t('pages.goods.categorySetGoodsTip') : question('common.change')
      },
      indicator: 'mask',
      // Sub-accounts and clerks load the goods before the question, which may be about those that they can't see.
      ...(isOwner() ? { send: [readBelonging, assign] } : { reload: readBelonging, send: assign }),
      done: { text: t('tips.setSuccess'), icon: 'success', duration: 1500 },
      refused: { text: t('tips.setFail'), duration: 1500 },
      backAfter: 700,
    })

  return {
    ...list,
    marks,
    categoryOf,
    isFull: (goods: Goods) => !cate_id && !belongs(goods) && tagsOf(goods).length >= mostTags,
    confirm,
    maySave,
  }
}
