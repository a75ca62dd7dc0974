import { ref } from 'vue'
import { getCategoryList, getGoodsListNew, type GoodsRecord } from '@/api/goods'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { useGoodsPick } from '@/shared/goods/pickGoods'
import { useGoodsByCategory } from '@/shared/goods/useGoodsByCategory'
import { afterSearch } from '@/shared/page/afterSearch'
import { toast } from '@/ui/notice'

export function useGoodsPicker() {
  const { given, choose } = useGoodsPick()

  const { rows, scroll, search, reload } = useGoodsByCategory<GoodsRecord>(
    () => getCategoryList(),
    (page, { keyword, cate_id = 0 }) => getGoodsListNew({ page, keyword, cate_id, is_phone: given?.phone ? 1 : 0 }),
    goods => goods.master_id,
  )
  void reload()

  const marked = ref<GoodsRecord['master_id']>()
  const isMarked = (goods: GoodsRecord) => sameId(goods.master_id, marked.value)

  /** Only visible rows count: a search may have hidden the selected one. */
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
    isMarked,
    mark: (goods: GoodsRecord) => void (marked.value = goods.master_id),
    confirm: afterSearch(scroll, confirm),
  }
}
