import { addCategory, changeCategory, getCategoryList, type CategoryRecord } from '@/api/goods'
import { mapped } from '@/api/operation'
import { renewed } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useEditedRecord } from '@/shared/page/useEditedRecord'
import { useForm } from '@/shared/page/useForm'
import { useSave } from '@/shared/page/useSave'

/** A new category, or the one that the address brings. */
export function useCategory() {
  const old = usePageQuery().json<CategoryRecord>('cate')
  const isNew = !Number(old?.cate_id)
  const { values: category, take } = useForm({ cate_title: '', cate_alias_title: '', cate_img: '' })
  const { canSave, scroll } = useEditedRecord({
    load: async () => mapped(await getCategoryList(), all => renewed(old!, 'cate_id', all)),
    fill: ({ cate_title, cate_alias_title, cate_img }) =>
      take({ cate_title: cate_title || '', cate_alias_title: cate_alias_title || '', cate_img: cate_img || '' }),
    handed: old,
    isNew,
  })

  const { save, faults, maySave } = useSave({
    about: isNew ? undefined : ['category', old!.cate_id],
    may: ['categoryAdd', 'categroyEdit'],
  })
  const confirm = () =>
    save({
      checks: [!category.cate_title && { text: t('pages.goods.categoryNameTip'), at: 'title' }],
      indicator: 'mask',
      send() {
        const fields = { ...category, cate_img: category.cate_img || undefined }
        return isNew ? addCategory(fields) : changeCategory({ ...fields, cate_id: old!.cate_id })
      },
      done: { text: t('tips.operateSuccess'), duration: 1500 },
      refused: { text: t('tips.operateError'), duration: 1500 },
      backAfter: 700,
    })
  return { category, canSave, scroll, faults, confirm, maySave }
}
