import { computed, ref, watch } from 'vue'
import { getCategoryList, getGoodsListNew, type GoodsRecord } from '@/api/goods'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { useGoodsPick } from '@/shared/goods/pickGoods'
import { usePagedList } from '@/shared/page/usePagedList'
import { useReading } from '@/shared/page/useReading'
import { toast } from '@/ui/notice'

/** The operator's goods by category and name, one of which is chosen. */
export function useGoodsPicker() {
  const { given, choose } = useGoodsPick()

  const { value: known, read: readCategories } = useReading(() => getCategoryList())
  void readCategories()
  const categories = computed(() => [{ cate_id: 0, cate_title: t('common.all') }, ...(known.value ?? [])])
  const category = ref(0)

  const { rows, scroll, search, reload } = usePagedList({
    ask: keyword => ({ keyword, cate_id: categories.value[category.value]!.cate_id }),
    load: (page, asked) => getGoodsListNew({ ...asked, page, is_phone: given?.phone ? 1 : 0 }),
    endsOn: 'empty',
  })
  void reload()
  watch(category, reload)

  const marked = ref<GoodsRecord['master_id']>()
  const isMarked = (goods: GoodsRecord) => sameId(goods.master_id, marked.value)

  /** Only a goods that shows: a search may have hidden the marked one. */
  function confirm() {
    const goods = rows.value.find(isMarked)
    if (!goods) return toast(t('pages.goods.goodsTip'), { duration: 2000 })
    choose({
      ...goods,
      master_cover: goods.master_cover || '',
      master_discount_rate: Number(goods.master_discount_rate) || 0,
      goods_tax: goods.goods_tax || 0,
    })
  }

  return {
    rows,
    scroll,
    search,
    category,
    categories: computed(() => categories.value.map(one => one.cate_title)),
    isMarked,
    mark: (goods: GoodsRecord) => void (marked.value = goods.master_id),
    confirm,
  }
}
