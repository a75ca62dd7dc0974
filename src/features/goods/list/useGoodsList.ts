/*
 * Joins the goods list, the selection and the actions on a row for the list page. Rows come by
 * category and search; `marks` follows them so that a selection survives rows that drop out of
 * view. Deleting one goods from its row's menu and deleting the selected ones share `remove`,
 * which reloads the list after a change.
 */
import { delGoods, getCategoryList, getGoodsDetail, getGoodsListNew, type GoodsRecord } from '@/api/goods'
import { counted, t } from '@/language'
import { nav, onPageShow, usePageQuery } from '@/navigation/pageStack'
import { useGoodsByCategory } from '@/shared/goods/useGoodsByCategory'
import { useMarks } from '@/shared/page/useMarks'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'
import type { DialogWords } from '@/ui/overlay/dialog'

export function useGoodsList() {
  /** 1: only goods for a machine that prints phone cases. */
  const is_phone = usePageQuery().number('phone') ?? 0
  const list = useGoodsByCategory<GoodsRecord>(
    () => getCategoryList(),
    (page, { keyword, cate_id = '' }) => getGoodsListNew({ page, keyword, cate_id, is_phone }),
    goods => goods.master_id,
  )
  // Brings in what was changed on another page, such as the editor, before the user came back.
  onPageShow(() => void list.reload())
  const marks = useMarks<GoodsRecord>(goods => goods.master_id)
  // The request for a single goods lets `marks` check one that the loaded rows lack: it may have
  // been deleted, or only be on another page.
  marks.follow(list, ({ master_id }) => getGoodsDetail({ master_id }))

  const { save } = useSave({ changed: () => list.reload() })
  async function remove(goods: readonly GoodsRecord[], question: string | DialogWords) {
    const { done } = await save({
      called: goods.length === 1 ? goods[0]!.master_title : undefined,
      rows: goods.map(({ master_id }) => master_id),
      // Stops an empty selection before any question or request.
      checks: () => [!goods.length && t('pages.goods.goodsTip')],
      question,
      danger: true,
      // Ids go in one request, joined by commas: "2,3,1".
      send: () => delGoods({ goods_id: goods.map(({ master_id }) => master_id).join() }),
    })
    // Also covers a goods deleted from its row's menu while it was selected.
    if (done) marks.toggleAll(goods, false)
  }
  /** The question names the selected goods, since a search may have hidden some. */
  function removeMarked() {
    const goods = marks.rows(list.rows.value)
    const names = goods.map(({ master_title }) => master_title).join('\n')
    return remove(goods, {
      content: t('own.goodsList.deleteMarked', [goods.length, names]),
      confirmText: counted('common.delete', goods.length),
    })
  }

  const edit = (goods_id?: GoodsRecord['master_id']) =>
    nav.open('managementItem_3/goodsAddNew/goodsAddNew', { state: goods_id === undefined ? 0 : 1, goods_id })

  const { sheet, openerOf } = useRowActions<GoodsRecord>(
    goods => goods.master_title,
    goods => [
      { title: t('operate.productEdit'), right: 'productEdit', run: () => edit(goods.master_id) },
      {
        title: t('operate.updateToDeviceEnd'),
        right: 'updateToDeviceEnd',
        run: () =>
          nav.open('managementItem_12/salesPromotionAdd/salesSelectEquip', {
            disabled: 0,
            update_goods: 1,
            goods_id: goods.master_id,
          }),
      },
      {
        title: t('common.delete'),
        right: 'productDelete',
        danger: true,
        run: () => remove([goods], t('pages.goods.deleteGoodsTip')),
      },
    ],
    row => row.master_id,
  )

  return {
    ...list,
    marks,
    sheet,
    openerOf,
    // Wrapped so that a click event can't arrive as `goods_id` and open the editor for an existing
    // goods.
    add: () => edit(),
    removeMarked,
  }
}
