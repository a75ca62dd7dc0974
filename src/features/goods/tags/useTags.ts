/*
 * Joins the paged tag list, its search and the actions on a row for the tags page. Editing,
 * choosing goods and deleting all need the same right. Deleting reloads the list itself, while
 * changes made on other pages come in when this page shows again.
 */
import { delGoodsTag, getGoodsTags, type TagRecord } from '@/api/goods'
import { question, t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { usePagedList } from '@/shared/page/usePagedList'
import { useRowActions } from '@/shared/page/useRowActions'
import { useSave } from '@/shared/page/useSave'

/**
 * Used both for the request and for the list's end, so the two can't drift apart.
 */
const pagesize = 10

/** The right to edit goods also covers their tags. */
const right = 'productEdit'

export function useTags() {
  const list = usePagedList<TagRecord>({
    // An empty search is sent as undefined, that is, as no search.
    load: (page, search) => getGoodsTags({ page, search: search || undefined, pagesize }),
    endsOn: pagesize,
    idOf: tag => tag.label_id,
  })
  onPageShow(() => void list.reload())

  const { save, maySave } = useSave({ may: right, changed: () => list.reload() })
  const remove = ({ label_id, label_title }: TagRecord) =>
    save({
      called: label_title,
      rows: [label_id],
      question: question('common.delete'),
      danger: true,
      send: () => delGoodsTag({ label_id }),
      done: t('tips.deleteSuccess'),
      refused: t('tips.deleteError'),
    })

  // Hands over the whole row, which the editor reads back as JSON; no tag opens it for a new one.
  const edit = (tag?: TagRecord) => nav.open('managementItem_3/goodsTagDetail/goodsTagDetail', { tag })
  const { sheet, openerOf } = useRowActions<TagRecord>(
    tag => tag.label_title,
    tag => [
      { title: t('common.edit'), right, run: () => edit(tag) },
      {
        title: t('pages.market.selectGoods'),
        right,
        run: () =>
          nav.open('managementItem_3/setCategoryGoods/setCategoryGoods', {
            tag_id: tag.label_id,
            tag_title: tag.label_title,
          }),
      },
      { title: t('common.delete'), right, danger: true, run: () => remove(tag) },
    ],
    row => row.label_id,
  )
  // `add` is wrapped so that a click event isn't taken for a tag.
  return { ...list, sheet, openerOf, maySave, add: () => edit() }
}
