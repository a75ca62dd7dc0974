import { addCategory, changeCategory, getCategoryList, type CategoryRecord } from '@/api/goods'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'

export function useCategory() {
  const old = usePageQuery().json<CategoryRecord>('cate')
  const isNew = !Number(old?.cate_id)
  const form = useForm({ cate_title: '', cate_alias_title: '', cate_img: '' })
  const category = form.values
  const { scroll, foot, faults, save } = useEditor({
    form,
    load: async () => handedRow(old!, 'cate_id', await getCategoryList()),
    fill: ({ cate_title, cate_alias_title, cate_img }) => ({
      cate_title: cate_title || '',
      cate_alias_title: cate_alias_title || '',
      cate_img: cate_img || '',
    }),
    handed: old,
    isNew,
    record: isNew ? undefined : ['category', old!.cate_id],
    called: () => category.cate_title,
    may: isNew ? 'categoryAdd' : 'categroyEdit',
  })
  const confirm = () =>
    save({
      checks: () => [!category.cate_title && { text: t('pages.goods.categoryNameTip'), at: 'title' }],
      indicator: 'mask',
      send() {
        const fields = { ...category, cate_img: category.cate_img || undefined }
        return isNew ? addCategory(fields) : changeCategory({ ...fields, cate_id: old!.cate_id })
      },
      creates: isNew,
      done: { text: t('tips.operateSuccess'), duration: 1500 },
      refused: { text: t('tips.operateError'), duration: 1500 },
      backAfter: 700,
    })
  return { category, scroll, foot, faults, confirm }
}
