/*
 * Reads the goods categories and offers them twice: as options of the list's filter and as titles
 * in `search`. Both work on `list.chosen`, so they share one choice. `ask` joins that choice with
 * the keyword into what `load` gets for a page.
 */
import { computed } from 'vue'
import type { CategoryRecord } from '@/api/goods'
import { orNone, type Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { t } from '@/language'
import { onPageShow } from '@/navigation/pageStack'
import type { IdOf } from '../page/rowIds'
import { usePagedList } from '../page/usePagedList'
import { useReading } from '../page/useReading'

type Category = Pick<CategoryRecord, 'cate_id' | 'cate_title'>
interface Asked {
  keyword: string
  /** Undefined for all categories. */
  cate_id: Id | undefined
}

/** A paged list of goods, searched by category and name. Bind `search` to `CategorySearch` and `scroll` to `ScrollList`. */
export function useGoodsByCategory<Goods>(
  readCategories: () => Promise<Answer<readonly Category[]>>,
  load: (page: number, asked: Asked) => Promise<Answer<readonly Goods[]>>,
  idOf: IdOf<Goods>,
) {
  const categoryReading = useReading(() => orNone(readCategories(), []), { keeps: true })
  // If the categories fail to load, retries when the user comes back.
  onPageShow(() => void (categoryReading.isRead.value || categoryReading.read()))
  const categories = () => categoryReading.value.value ?? []

  const list = usePagedList<Goods, Asked>({
    filter: () => [
      {
        key: 'category',
        title: t('pages.goods.category'),
        options: categories().map(({ cate_id, cate_title }) => ({ value: cate_id, text: cate_title })),
      },
    ],
    ask: (keyword, _, { category }) => ({ keyword, cate_id: category }),
    load,
    endsOn: 20,
    idOf,
  })

  // Position 0 is "all", so positions are one ahead of the categories' indexes. With ids 7 and 9,
  // choosing 9 gives index 1 and position 2; no choice or an unknown id gives -1 + 1 = 0.
  const search = computed(() => ({
    ...list.search.value,
    title: t('pages.goods.category'),
    placeholder: t('pages.goods.goodsNameTip'),
    categories: [t('common.all'), ...categories().map(({ cate_title }) => cate_title)],
    category: 1 + categories().findIndex(({ cate_id }) => cate_id === list.chosen.value.category),
    'onUpdate:category'(position: number) {
      // Replaces the whole choice; `{}` leaves `category` undefined, which asks for all
      // categories.
      list.chosen.value = position ? { category: categories()[position - 1]!.cate_id } : {}
    },
  }))
  // `search` must follow the spread, or the list's own would replace it.
  return { ...list, search }
}
