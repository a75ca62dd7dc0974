import { computed } from 'vue'
import { changeChannelDetail, getCloudChannel, type PlanLane } from '@/api/recipes'
import { picked } from '@/domain/records'
import { t } from '@/language'
import { usePicking, usePageQuery } from '@/navigation/pageStack'
import { isOwner } from '@/session/permission'
import { pickGoods } from '@/shared/goods/pickGoods'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { byAmount, inParts } from '@/shared/page/merges'
import { useForm } from '@/shared/page/useForm'
import { amountsOf, lanesIn, volume, withPlan, type AmountField, type LaneAsker } from './planLane'

/** The settings that several lanes can share, by the `type` in the address. */
const batches = { 1: 'goods', 2: 'volume' } as const

const waterFields = ['water_size', 'water1_size', 'water2_size', 'water3_size'] as const
/** The fields to save. If several lanes are edited at once, each keeps its own amounts of water. */
const savedFields = (isBatch: boolean) => [
  ...['channel_name', 'goods_cover', 'goods_title', 'size'],
  ...(isBatch ? [] : waterFields),
  'goods_id',
]

/** Edits one lane of a plan, or gives several lanes the same goods or volume. */
export function usePlanLaneEditor() {
  const query = usePageQuery()
  const { given } = usePicking<LaneAsker, never>()
  const batch = batches[query.number('type') as keyof typeof batches]
  const handed = lanesIn(query, batch ? 'channels' : 'channel')
  const [singleLane] = batch ? [] : handed
  /** The values that all edited lanes get. */
  const form = useForm<{ goods: Partial<PlanLane>; amounts: Partial<Pick<PlanLane, AmountField>> }>(
    { goods: {}, amounts: batch === 'volume' ? { size: 20 } : {} },
    { amounts: inParts({}, byAmount) },
  )
  const { values } = form

  const { value, scroll, foot, save } = useEditor({
    form,
    async load() {
      const { recipe_id, col_dev, col_type } = handed[0]!
      const list = await getCloudChannel.lanes({ co_id: recipe_id })
      if (!list.ok) return list
      const now = { ...list, value: withPlan(list.value, { recipe_id, col_dev, col_type }) }
      const rows = handed.map(lane => handedRow(lane, 'channel_name', now))
      return rows.find(row => !row.ok) ?? { ...list, value: rows.flatMap(row => (row.ok ? row.value : [])) }
    },
    fill: ([lane]) =>
      singleLane
        ? {
            goods: picked(lane!, ['goods_id', 'goods_title', 'goods_cover']),
            amounts: picked(lane!, ['size', ...waterFields]),
          }
        : {},
    handed,
    isNew: !handed.length,
    called: () => singleLane && `${singleLane.channel_name} ${singleLane.goods_title}`,
    may: isOwner,
    record: singleLane && ['plan lane', singleLane.recipe_id, singleLane.channel_name],
  })

  async function changeGoods() {
    const goods = await pickGoods()
    if (!goods) return
    values.goods = { goods_id: goods.master_id, goods_title: goods.master_title, goods_cover: goods.master_cover }
  }
  /** Ignores negative amounts: the field then restores the old one. */
  function settle(field: AmountField, ml: string) {
    if (Number(ml) >= 0) values.amounts[field] = ml
  }

  async function confirm() {
    const { done } = await save({
      checks: () => [
        !handed.length && t('pages.machine.pleaseSelectChannel'),
        batch === 'goods' && !values.goods.goods_id && t('pages.goods.goodsTip'),
      ],
      send: () =>
        changeChannelDetail({
          co_id: handed[0]!.recipe_id,
          channel: JSON.stringify(
            (value.value ?? handed).map(lane => ({ ...lane, ...values.goods, ...values.amounts })),
            savedFields(Boolean(batch)),
          ),
        }),
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })
    if (done) given?.saved()
  }

  return {
    batch,
    numbers: handed.map(lane => lane.channel_name).join(', '),
    /** The form's values, as one lane. */
    lane: computed(() => ({ ...values.goods, ...values.amounts })),
    amounts: batch === 'goods' ? [] : batch ? [volume] : handed.flatMap(amountsOf),
    changeGoods,
    settle,
    scroll,
    foot,
    confirm,
  }
}
