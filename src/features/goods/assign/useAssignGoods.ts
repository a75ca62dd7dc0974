import { getCategoryList, getGoodsList, setCategoryGoods, setTagGoods, type GoodsRecord } from '@/api/goods'
import type { Answer } from '@/api/operation'
import type { Id, Joined } from '@/api/records'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useMarks } from '@/shared/page/useMarks'
import { usePagedList } from '@/shared/page/usePagedList'
import { useReading } from '@/shared/page/useReading'
import { useSave } from '@/shared/page/useSave'

type Goods = GoodsRecord & { label: Joined }

const pageSize = 20
const mostTags = 5
const tagsOf = ({ label }: Goods) => (label || '').split(',').filter(Boolean)
const failed = { ok: false, msg: '', body: undefined } as const

/** All goods of a category, or of the whole library. */
async function everyGoods(cate_id?: Id): Promise<Answer<Goods[]>> {
  const all = new Map<Id, Goods>()
  for (let page = 1; ; page++) {
    const answer = await getGoodsList({ page, keywords: undefined, cate_id })
    if (!answer.ok && (page === 1 || answer.state !== 0)) return answer
    const before = all.size
    const rows = answer.ok ? answer.value : []
    for (const goods of rows) all.set(goods.master_id, goods)
    if (rows.length < pageSize || all.size === before) return { ...answer, ok: true, value: [...all.values()] }
  }
}

/** Which goods belong to the category, or have the tag, that the address names. */
export function useAssignGoods() {
  const query = usePageQuery()
  const cate_id = query.number('cate_id') ?? 0
  const tag_id = query.number('tag_id') ?? 0
  const belongs = (goods: Goods) =>
    cate_id ? sameId(goods.master_cate, cate_id) : tagsOf(goods).some(tag => sameId(tag, tag_id))

  const categories = useReading(() => getCategoryList(), { keeps: true, none: [] })
  const categoryOf = (id: Id) => categories.value.value?.find(category => sameId(category.cate_id, id))

  const marks = useMarks<Goods>(goods => goods.master_id)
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
  })
  void list.reload()

  /** What is sent is the whole set, so it takes in those that belong to it and were never loaded. */
  async function assign(): Promise<Answer<void>> {
    const all = await everyGoods(cate_id || undefined)
    const isEmpty = !all.ok && !all.lost && Number(categoryOf(cate_id)?.count) === 0
    if (!all.ok && !isEmpty) return failed // nothing was sent
    marks.start(all.ok ? all.value.filter(belongs).map(({ master_id }) => master_id) : [])
    const listed = list.rows.value.filter(marks.has).map(({ master_id }) => String(master_id))
    const ids = [...new Set([...listed, ...marks.ids.value])].join()
    return cate_id
      ? setCategoryGoods({ cate_id, goods_id: ids || -1 })
      : setTagGoods({ label_id: tag_id, master_id: ids || undefined })
  }
  const { save, maySave } = useSave({ may: cate_id ? 'setProductsOrRawMaterials' : [] })
  const confirm = () =>
    save({
      question: t('pages.goods.categorySetGoodsTip'),
      indicator: 'mask',
      send: assign,
      done: { text: t('tips.setSuccess'), icon: 'success', duration: 1500 },
      refused: { text: t('tips.setFail'), duration: 1500 },
      backAfter: 700,
    })

  return {
    ...list,
    marks,
    categoryOf,
    /** A goods has room for five tags. */
    isFull: (goods: Goods) => !cate_id && !belongs(goods) && tagsOf(goods).length >= mostTags,
    confirm,
    maySave,
  }
}
