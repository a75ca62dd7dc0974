import { getCloudGoodsList, getCloudGoodsListNew, putInGoodsListNew, type CloudGoodsRecord } from '@/api/goods'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useGoodsByCategory } from '@/shared/goods/useGoodsByCategory'
import { useMarks } from '@/shared/page/useMarks'
import { useSave } from '@/shared/page/useSave'

/** The platform's library, from which the operator copies goods to his own. */
export function useCloudGoods() {
  /** 1: only goods for a machine that prints phone cases. */
  const is_phone = usePageQuery().number('phone') ?? 0
  const list = useGoodsByCategory<CloudGoodsRecord>(
    () => getCloudGoodsList(),
    (page, { keyword, cate_id = '' }) => getCloudGoodsListNew({ page, keyword, cate_id, is_phone }),
    goods => goods.goods_id,
  )
  void list.reload()
  const marks = useMarks<CloudGoodsRecord>(goods => goods.goods_id)

  const { save } = useSave()
  async function take() {
    const goods = marks.rows(list.rows.value)
    const ids = goods.map(({ goods_id }) => goods_id)
    const { done } = await save({
      rows: ids,
      checks: () => [!goods.length && t('pages.goods.goodsTip')],
      send: () => putInGoodsListNew({ goods_id: ids.join() }),
      done: { text: t('tips.addSuccess'), icon: 'success', duration: 1000 },
      refused: { text: t('tips.addError'), duration: 1000 },
      unknown: t('own.request.unknownIn', [t('menu.myProductLibrary')]),
      creates: ids,
    })
    if (done) marks.toggleAll(goods, false)
  }

  return { ...list, marks, take }
}
