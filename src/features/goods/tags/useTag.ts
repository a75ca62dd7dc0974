import { changeGoodsTag, getGoodsTags, type TagRecord } from '@/api/goods'
import { mapped } from '@/api/operation'
import { renewed } from '@/domain/records'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useEditedRecord } from '@/shared/page/useEditedRecord'
import { useForm } from '@/shared/page/useForm'
import { useSave } from '@/shared/page/useSave'
import { readTagColour, writeTagColour } from './tagColour'

const opaqueBlack = '0,0,0,1'
const newTag = 0

/** A new tag, or the one that the address brings. */
export function useTag() {
  const old = usePageQuery().json<TagRecord>('tag')
  const { values: tag, take } = useForm({ title: '', ...readTagColour(opaqueBlack) })
  const { canSave, scroll } = useEditedRecord({
    load: async () =>
      mapped(await getGoodsTags({ page: 0, search: undefined, pagesize: 0 }), all => renewed(old!, 'label_id', all)),
    fill: ({ label_title, label_colour }) =>
      take({ title: label_title || '', ...readTagColour(label_colour || opaqueBlack) }),
    handed: old,
    isNew: !old,
  })

  const { save, faults, maySave } = useSave({ may: 'productEdit', about: old && ['tag', old.label_id] })
  const confirm = () =>
    save({
      checks: [!tag.title && { text: t('own.goodsTagDetail.tagNameTip'), at: 'title' }],
      indicator: 'mask',
      send: () =>
        changeGoodsTag({
          label_id: old?.label_id ?? newTag,
          label_title: tag.title,
          label_colour: writeTagColour(tag),
        }),
      done: t('tips.operateSuccess'),
      refused: t('tips.saveError'),
      backAfter: 700,
    })
  return { tag, canSave, maySave, scroll, faults, confirm }
}
