/*
 * Drives the page that creates or edits a tag. The list hands over the tag's row in the page's
 * address; without one, the tag is new and starts in opaque black. The colour is split into hex
 * and opacity for the form and joined again on saving.
 */
import { changeGoodsTag, getGoodsTags, type TagRecord } from '@/api/goods'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { readTagColour, writeTagColour } from './tagColour'

const opaqueBlack = '0,0,0,1'
const newTag = 0

export function useTag() {
  const old = usePageQuery().json<TagRecord>('tag')
  const form = useForm({ title: '', ...readTagColour(opaqueBlack) })
  const tag = form.values
  const { scroll, foot, faults, save } = useEditor({
    form,
    // The row from the address may be outdated, so all tags are loaded and the one with the same
    // `label_id` is looked up.
    load: async () => handedRow(old!, 'label_id', await getGoodsTags({ page: 0, search: undefined, pagesize: 0 })),
    fill: ({ label_title, label_colour }) => ({
      title: label_title || '',
      ...readTagColour(label_colour || opaqueBlack),
    }),
    handed: old,
    isNew: !old,
    called: () => tag.title,
    may: 'productEdit',
    record: old && ['tag', old.label_id],
  })
  const confirm = () =>
    save({
      checks: () => [!tag.title && { text: t('own.goodsTagDetail.tagNameTip'), at: 'title' }],
      indicator: 'mask',
      // `writeTagColour` takes just `hex` and `opacity` from the form, so the title can be passed
      // along with them.
      send: () =>
        changeGoodsTag({
          label_id: old?.label_id ?? newTag,
          label_title: tag.title,
          label_colour: writeTagColour(tag),
        }),
      creates: !old,
      done: t('tips.operateSuccess'),
      refused: t('tips.saveError'),
      backAfter: 700,
    })
  return { tag, scroll, foot, faults, confirm }
}
