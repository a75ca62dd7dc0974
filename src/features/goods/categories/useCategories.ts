import { delCategory, getCategoryList, type CategoryRecord } from '@/api/goods'
import { matchesSearch } from '@/domain/search'
import { phrase, t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'
import { useWholeList } from '@/shared/page/useWholeList'

export function useCategories() {
  const list = useWholeList<CategoryRecord>({
    load: () => getCategoryList(),
    idOf: category => category.cate_id,
    matches: (category, text) => matchesSearch(category.cate_title, text),
  })
  onPageShow(() => void list.reload())

  const { save } = useSave({ changed: () => list.reload() })
  const remove = ({ cate_id, cate_title }: CategoryRecord) =>
    save({
      called: cate_title,
      rows: [cate_id],
      question: phrase('pages.goods.deleteCategoryTip1', '!'),
      danger: true,
      send: () => delCategory({ cate_id }),
    })

  const { sheet, openerOf } = useRowActions<CategoryRecord>(
    category => category.cate_title,
    category => [
      {
        title: t('common.edit'),
        right: 'categroyEdit',
        run: () => nav.open('managementItem_3/goodsCateDetail/goodsCateDetail', { cate: category }),
      },
      {
        title: t('pages.goods.setGoods'),
        right: 'setProductsOrRawMaterials',
        run: () => nav.open('managementItem_3/setCategoryGoods/setCategoryGoods', { cate_id: category.cate_id }),
      },
      { title: t('common.delete'), right: 'categoryDelete', danger: true, run: () => remove(category) },
    ],
    row => row.cate_id,
  )
  return { ...list, sheet, openerOf, add: () => nav.open('managementItem_3/goodsCateDetail/goodsCateDetail') }
}
