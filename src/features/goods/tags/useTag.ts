import { reactive } from 'vue'
import { changeGoodsTag, type TagRecord } from '@/api/goods'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { useSave } from '@/shared/page/useSave'
import { readTagColour, writeTagColour } from './tagColour'

const opaqueBlack = '0,0,0,1'
const newTag = 0

/** A new tag, or the one that the address brings. */
export function useTag() {
  const old = usePageQuery().json<TagRecord>('tag')
  const tag = reactive({ title: old?.label_title ?? '', ...readTagColour(old?.label_colour || opaqueBlack) })

  const { save, faults } = useSave()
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
  return { tag, faults, confirm }
}
