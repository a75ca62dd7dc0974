import { computed, shallowRef, toRefs } from 'vue'
import { changeChannelDetail, getCloudChannel, type PlanLane } from '@/api/recipes'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { pickGoods } from '@/shared/goods/pickGoods'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { amountsOf, lanesIn, volume, withPlan, type AmountField } from './planLane'

/** What several lanes can get at once, by the `type` in the address. */
const batches = { 1: 'goods', 2: 'volume' } as const

/** The fields that are saved, in their order. Several lanes keep their waters. */
const savedFields = (isBatch: boolean) => [
  ...['channel_name', 'goods_cover', 'goods_title', 'size'],
  ...(isBatch ? [] : ['water_size', 'water1_size', 'water2_size', 'water3_size']),
  'goods_id',
]

/** Changes one lane of a recipe plan, or gives several lanes one goods or one volume. */
export function usePlanLaneEditor() {
  const query = usePageQuery()
  const batch = batches[query.number('type') as keyof typeof batches]
  const handed = lanesIn(query, batch ? 'channels' : 'channel')
  const lanes = shallowRef(handed)
  const [only] = batch ? [] : handed
  /** What every lane gets; the rest stays its own. */
  const form = useForm<{ changes: Partial<PlanLane> }>({ changes: batch === 'volume' ? { size: 20 } : {} })
  const { changes } = toRefs(form.values)
  const change = (more: Partial<PlanLane>) => void (changes.value = { ...changes.value, ...more })

  const { scroll, foot, save } = useEditor({
    form,
    async load() {
      const { recipe_id, col_dev, col_type } = handed[0]!
      const list = await getCloudChannel.lanes({ co_id: recipe_id })
      if (!list.ok) return list
      const now = { ...list, value: withPlan(list.value, { recipe_id, col_dev, col_type }) }
      const rows = handed.map(lane => handedRow(lane, 'channel_name', now))
      return rows.find(row => !row.ok) ?? { ...list, value: rows.flatMap(row => (row.ok ? row.value : [])) }
    },
    fill(now) {
      lanes.value = now
      return {}
    },
    handed,
    isNew: !handed.length,
    renews: false,
    may: isOwner,
    about: only && ['plan lane', only.recipe_id, only.channel_name],
  })

  async function changeGoods() {
    const goods = await pickGoods()
    if (goods) change({ goods_id: goods.master_id, goods_title: goods.master_title, goods_cover: goods.master_cover })
  }
  /** Less than nothing is no amount: the field goes back to what it was. */
  function settle(field: AmountField, ml: string) {
    if (Number(ml) >= 0) change({ [field]: ml })
  }

  const confirm = () =>
    save({
      checks: () => [
        !handed.length && t('pages.machine.pleaseSelectChannel'),
        batch === 'goods' && !changes.value.goods_id && t('pages.goods.goodsTip'),
      ],
      send: () =>
        changeChannelDetail({
          co_id: handed[0]!.recipe_id,
          channel: JSON.stringify(
            lanes.value.map(lane => ({ ...lane, ...changes.value })),
            savedFields(Boolean(batch)),
          ),
        }),
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })

  return {
    batch,
    numbers: handed.map(lane => lane.channel_name).join(', '),
    /** What the lanes will have in common. */
    lane: computed(() => ({ ...(batch ? undefined : lanes.value[0]), ...changes.value })),
    amounts: batch === 'goods' ? [] : batch ? [volume] : handed.flatMap(amountsOf),
    changeGoods,
    settle,
    scroll,
    foot,
    confirm,
  }
}
