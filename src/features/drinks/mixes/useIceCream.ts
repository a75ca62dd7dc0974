import { computed } from 'vue'
import { changeCollocate, getCollocation } from '@/api/drinks'
import { getCargoWayList, type ChannelRecord } from '@/api/lanes'
import { orNone } from '@/api/operation'
import { t } from '@/language'
import { pickGoods } from '@/shared/goods/pickGoods'
import { laneRights } from '@/shared/lanes/laneRights'
import { handedRow } from '@/shared/page/handedRow'
import { byIds } from '@/shared/page/merges'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { columnsOf, suggestedLanes, iceCreamOf } from './iceCream'
import { mixTasks, type MixRequest } from './mixRequest'

/** Edits an ice cream: the lanes that it is mixed from, and its picture. */
export function useIceCream(request: MixRequest) {
  const { machineId, machineCode, machineDev, isChange, colId, colChannel, colImg } = request
  const form = useForm<{ ticked: readonly string[]; picture: string }>(
    { ticked: colChannel, picture: colImg },
    { ticked: byIds },
  )
  const { values } = form
  const idOf = (lane: ChannelRecord) => String(lane.channel_id)
  const handed = { cate_id: colId, channel_id: colChannel.join(), cate_pic: colImg }

  async function load() {
    const [lanes, mix] = await Promise.all([
      orNone(getCargoWayList({ machine_id: machineId, machine_dev: machineDev }), [], values.ticked.length > 0),
      Number(colId)
        ? getCollocation({ code: machineCode }).then(list => handedRow(handed, 'cate_id', list))
        : undefined,
    ])
    if (!lanes.ok) return lanes
    if (mix && !mix.ok) return mix
    return { ...lanes, value: { lanes: lanes.value, mix: mix?.value } }
  }
  const { value, scroll, foot, faults, save } = useEditor({
    form,
    load,
    fill({ lanes, mix }) {
      if (mix) return { ticked: String(mix.channel_id).split(','), picture: mix.cate_pic || '' }
      // Suggests lanes only once: the reload before a save must not replace them.
      return values.ticked.length || form.isTouched('ticked') ? {} : { ticked: suggestedLanes(lanes).map(idOf) }
    },
    record: Number(colId) ? ['mix', colId] : undefined,
    called: (): string => goods.value.title,
    may: isChange === mixTasks.view ? () => false : laneRights,
  })

  const columns = computed(() => columnsOf(value.value?.lanes ?? []))
  const isTicked = (lane: ChannelRecord) => values.ticked.includes(idOf(lane))
  const ticked = computed(() => columns.value.flat().filter(isTicked))
  const goods = computed(() => iceCreamOf(ticked.value))
  function toggle(lane: ChannelRecord) {
    const id = idOf(lane)
    values.ticked = isTicked(lane) ? values.ticked.filter(one => one !== id) : [...values.ticked, id]
  }

  async function changePicture() {
    const chosen = await pickGoods()
    if (chosen) values.picture = chosen.master_cover
  }
  const confirm = () =>
    save({
      checks: () => [
        !values.picture && { text: t('own.select', [t('pages.goods.goodsImg')]), at: 'picture' },
        !goods.value.title && t('pages.machine.collocationTip1'),
      ],
      ...(isChange === mixTasks.first && { question: t('pages.machine.collocationTip') }),
      send: () =>
        changeCollocate({
          machine_id: machineId,
          collocation_id: colId,
          channel_id: ticked.value.map(idOf).join(),
          channel_name: ticked.value.map(lane => lane.new_channel_name).join(),
          collocation_title: goods.value.title,
          collocation_pic: values.picture,
        }),
      creates: !Number(colId),
      done: t('tips.operateSuccess'),
      refused: t('tips.operateError'),
      backAfter: 700,
    })

  return { values, columns, isTicked, toggle, goods, changePicture, scroll, foot, faults, confirm }
}
