import { reactive } from 'vue'
import { addCategory, changeCategory, type CategoryRecord } from '@/api/goods'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useSave } from '@/shared/page/useSave'

/** A new category, or the one that the address brings. */
export function useCategory() {
  const old = usePageQuery().json<CategoryRecord>('cate')
  const category = reactive({
    cate_title: old?.cate_title ?? '',
    cate_alias_title: old?.cate_alias_title ?? '',
    cate_img: old?.cate_img ?? '',
  })

  const { save, faults, maySave } = useSave({ may: ['categoryAdd', 'categroyEdit'] })
  const confirm = () =>
    save({
      checks: [!category.cate_title && { text: t('pages.goods.categoryNameTip'), at: 'title' }],
      indicator: 'mask',
      send() {
        const fields = { ...category, cate_img: category.cate_img || undefined }
        return Number(old?.cate_id) ? changeCategory({ ...fields, cate_id: old!.cate_id }) : addCategory(fields)
      },
      done: { text: t('tips.operateSuccess'), duration: 1500 },
      refused: { text: t('tips.operateError'), duration: 1500 },
      backAfter: 700,
    })
  return { category, faults, confirm, maySave }
}
