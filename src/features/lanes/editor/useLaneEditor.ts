import { computed } from 'vue'
import { getCargoWayList, getCargoWayListNew, getChannelDetail, type ChannelRecord } from '@/api/lanes'
import { mapped } from '@/api/operation'
import { allMachineDev } from '@/deployment/devices'
import { labelled, question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { price } from '@/shared/currency'
import { laneRights } from '@/shared/lanes/laneRights'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import {
  oneLane,
  severalLanes,
  withDetail,
  type HandedLane,
  type LaneBatchSelection,
  type ReadLane,
} from './editedLanes'
import { isSet } from './goodsOfLane'
import { faultOf, fieldOf } from './laneFault'
import { blankForm, formOfLane, formOfLanes, laneMerges } from './laneForm'
import { partsOf } from './laneParts'
import { isSauce, savesOf } from './laneSaves'

const { milkTeaType, coffeeType } = allMachineDev
/** The request for a machine's lanes, the same as on the page that lists them. */
const listOf = (family: number) =>
  family === milkTeaType || family === coffeeType ? getCargoWayList : getCargoWayListNew

/** Edits the lane in the page's address, or several that get the same goods. */
export function useLaneEditor() {
  const query = usePageQuery()
  const handed = query.json<HandedLane>('channel_goods')
  const batch = query.json<LaneBatchSelection>('batch')

  const oneOf = (lane: ReadLane) => {
    const lanes = oneLane(lane, query.number('fict') === 1)
    return { lanes, loaded: formOfLane(lanes, lane) }
  }
  const severalOf = (list: readonly ChannelRecord[]) => {
    const lanes = severalLanes(batch!, list)
    return { lanes, loaded: formOfLanes(lanes) }
  }
  /** The lanes as the previous page hands them over. */
  const first = handed ? oneOf(withDetail(handed, undefined)) : batch && severalOf([])

  const typed = useForm(blankForm, laneMerges)
  const { values, isTouched } = typed

  /** The id of the goods whose detail has been loaded. */
  let detailedGoods: string | undefined
  /**
   * A lane whose detail the server refuses is edited as listed. But if its detail was loaded before, a refusal is an error: a save
   * would delete the detail.
   */
  async function load() {
    const { machine_id, family, model } = first!.lanes
    const list = await listOf(family)({ machine_id, machine_dev: model })
    if (!handed) {
      const rows = batch!.hChannelNum.map(channel_name => handedRow({ channel_name }, 'channel_name', list))
      return rows.find(row => !row.ok) ?? mapped(list, severalOf)
    }
    const now = handedRow(handed, 'channel_name', list) // by number, since lanes that were never set up share one id
    if (!now.ok) return now
    const lane = now.value
    const isKnown = Number(lane.channel_id) || Number(lane.channel_goods_id)
    if (!isKnown) return mapped(list, () => oneOf(withDetail(lane, undefined)))
    const detail = await getChannelDetail({ channel_id: lane.channel_id, goods_id: lane.channel_goods_id })
    const goods = String(lane.channel_goods_id)
    if (detail.ok) detailedGoods = goods
    else if (detail.lost || detailedGoods === goods) return detail
    return { ...detail, ok: true as const, value: oneOf(withDetail(lane, detail.ok ? detail.value : undefined)) }
  }
  const { value, scroll, foot, faults, save } = useEditor({
    // The form of several lanes shows no stored values, so it can't tell the outcome after a lost reply.
    form: batch ? { ...typed, outcomeOf: () => undefined } : typed,
    load,
    fill: ({ loaded }: ReturnType<typeof oneOf>) => loaded,
    // The machine goes on selling: a new stock is no reason to ask again.
    asksAbout: ({ loaded }) => ({ ...loaded, stock: 0, keptStock: 0 }),
    handed: first,
    isNew: !first,
    record: handed && ['lane', handed.machine_id, handed.channel_name],
    called: (): string | undefined =>
      handed ? `${handed.new_channel_name} ${handed.channel_goods_title}` : lanes.value?.number,
    may: laneRights,
  })
  const lanes = computed(() => (value.value ?? first)?.lanes)
  const parts = computed(() => (lanes.value ? partsOf(lanes.value, values) : []))
  /** Names the prices that the goods may bring along although the page doesn't show them for several lanes. */
  function askForSeveral(count: number) {
    const { discountPrice, memberPrice } = values.goods
    const hidden = [
      isSet(discountPrice) && labelled('pages.goods.discountPrice', price(discountPrice)),
      isSet(memberPrice) && labelled('pages.goods.membershipPrice', price(memberPrice)),
    ].filter(Boolean)
    const asks = t('own.several.changeLanes', [count])
    if (!hidden.length || !parts.value.includes('price')) return asks
    return t('own.several.changeLanesOfPrice', [asks, hidden.join('\n')])
  }
  const confirm = () =>
    save({
      checks() {
        const text = faultOf(lanes.value!, values, isTouched)
        const at = text && fieldOf(text)
        return [at ? { text: t(text), at } : text && t(text)]
      },
      question: () => (batch ? askForSeveral(batch.channelIds.length) : question('common.change')),
      indicator: true,
      send: savesOf(() => ({ lanes: lanes.value!, form: values }), isTouched),
      done: t('tips.setSuccess'),
      refused: t('own.noGoodsInLane'),
      ...(batch && { unknown: t('own.request.unknownIn', [t('pages.machine.machineChannel')]) }),
      backAfter: isSauce(lanes.value!) ? 1000 : 700,
    })

  return { lanes, form: values, parts, scroll, foot, faults, confirm }
}
