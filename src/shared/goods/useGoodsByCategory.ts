import { computed, ref } from 'vue'
import type { CategoryRecord } from '@/api/goods'
import type { Answer } from '@/api/operation'
import type { Id } from '@/api/records'
import { t } from '@/language'
import { onPageShow } from '@/navigation/pageStack'
import { usePagedList } from '../page/usePagedList'
import { useReading } from '../page/useReading'

type Category = Pick<CategoryRecord, 'cate_id' | 'cate_title'>
interface Asked {
  keyword: string
  /** Missing for those of every category. */
  cate_id: Id | undefined
}

/** Goods that are found by category and name, page by page. Bind `search` to `CategorySearch` and `scroll` to `ScrollList`. */
export function useGoodsByCategory<Goods>(
  readCategories: () => Promise<Answer<readonly Category[]>>,
  load: (page: number, asked: Asked) => Promise<Answer<readonly Goods[]>>,
) {
  const known = useReading(readCategories, { keeps: true })
  // What could not be read is asked for again when the user comes back.
  onPageShow(() => void (known.isRead.value || known.read()))
  const category = ref(0)

  const list = usePagedList<Goods, Asked>({
    ask: keyword => ({ keyword, cate_id: known.value.value?.[category.value - 1]?.cate_id }),
    load,
    endsOn: 20,
    isFiltered: () => category.value > 0,
    clearFilter: () => void (category.value = 0),
  })

  const search = computed(() => ({
    ...list.search.value,
    title: t('pages.goods.category'),
    placeholder: t('pages.goods.goodsNameTip'),
    categories: [t('common.all'), ...(known.value.value ?? []).map(({ cate_title }) => cate_title)],
    category: category.value,
    'onUpdate:category'(position: number) {
      category.value = position
      void list.reload()
    },
  }))
  return { ...list, search }
}
