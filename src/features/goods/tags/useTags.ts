import { delGoodsTag, getGoodsTags, type TagRecord } from '@/api/goods'
import { locale, t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { store } from '@/session/store'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'

const pagesize = 10

/** The operator's tags. What can be done with them stands in the server's rights of the current menu page. */
export function useTags() {
  const list = usePagedList<TagRecord>({
    load: (page, search) => getGoodsTags({ page, search: search || undefined, pagesize }),
    endsOn: pagesize,
    idOf: tag => tag.label_id,
  })
  onPageShow(() => void list.reload())

  const { save } = useSave({ changed: () => list.reload() })
  const remove = ({ label_id, label_title }: TagRecord) =>
    save({
      question: t('tips.deleteConfirm', { name: label_title }),
      danger: true,
      send: () => delGoodsTag({ label_id }),
      done: t('tips.deleteSuccess'),
      refused: t('tips.deleteError'),
    })

  const edit = (tag?: TagRecord) => nav.open('managementItem_3/goodsTagDetail/goodsTagDetail', { tag })
  const effects: Partial<Record<string, (tag: TagRecord) => unknown>> = {
    editLabel: edit,
    labelNameAddToCommodity: ({ label_id }) =>
      nav.open('managementItem_3/setCategoryGoods/setCategoryGoods', { tag_id: label_id }),
    labelNameDeleteLabel: remove,
  }
  const { sheet, openerOf } = useRowActions<TagRecord>(
    tag => tag.label_title,
    tag =>
      store.nowManagementRule
        .filter(({ key }) => key !== 'createLabel')
        .map(({ key, title, enTitle }) => ({
          title: locale.value === 'zh' ? title : enTitle,
          danger: key === 'labelNameDeleteLabel',
          run: () => effects[key]?.(tag),
        })),
  )
  return {
    ...list,
    sheet,
    openerOf,
    mayAdd: store.nowManagementRule.some(({ key }) => key === 'createLabel'),
    add: () => edit(),
  }
}
