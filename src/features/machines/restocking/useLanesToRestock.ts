import { computed } from 'vue'
import { getCargoWayList, type ChannelRecord } from '@/api/lanes'
import { mapped, orNone } from '@/api/operation'
import { replenishChannel } from '@/api/restocking'
import { inRuns } from '@/domain/numbers'
import { t } from '@/language'
import { nav, onPageShow } from '@/navigation/pageStack'
import { machineName, useMachineQuery } from '@/shared/machines/machineQuery'
import { useBatch } from '@/shared/page/useBatch'
import { useMarks } from '@/shared/page/useMarks'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { tell } from '@/ui/overlay/dialog'
import { restockBasis, hasGoods, restocksByState } from './restockRules'
import { mayRestock, restockOptions } from './restocking'

/** A tap opens a lane or, in batch mode, selects it. */
export function useLanesToRestock() {
  const machine = useMachineQuery()
  const { machine_id, machine_dev, machine_type: family } = machine

  const { value, read, readAfterFault, scroll } = useRecord(() =>
    orNone(getCargoWayList({ machine_id, machine_dev }), [], lanes.value.length > 0),
  )
  onPageShow(() => void read())
  const lanes = computed((): ChannelRecord[] => value.value ?? [])
  /** Only lanes with a number can be selected. */
  const selectable = computed(() => lanes.value.filter(lane => lane.channel_name))
  const marks = useMarks<ChannelRecord>(lane => lane.channel_name, { among: () => lanes.value })
  const { batch, toggleBatch } = useBatch(marks)

  function open(lane: ChannelRecord) {
    if (batch.value) return lane.channel_name ? marks.toggle(lane) : undefined
    if (!hasGoods(lane)) return void tell(t('pages.machine.channelUnBindGoods'))
    void nav.open('managementItem_2/replenish/replenishOperate', {
      channel_goods: [{ ...lane, machine_id, machine_dev }],
      ...machineName(machine),
    })
  }

  const { save, maySave } = useSave({ may: mayRestock })
  /** A colleague may have changed the goods or capacities. */
  async function reload() {
    const answer = await getCargoWayList({ machine_id, machine_dev })
    if (answer.ok) value.value = answer.value
    return mapped(answer, () => toFill.value.map(restockBasis))
  }
  const marked = computed(() => lanes.value.filter(marks.has))
  const toFill = computed(() => marked.value.filter(hasGoods))
  const leftOut = computed(() =>
    inRuns(marked.value.filter(lane => !hasGoods(lane)).map(lane => lane.new_channel_name)),
  )

  async function fill() {
    const sent = marked.value
    const { done, unknown } = await save({
      ...restockOptions(machine.machine_title),
      rows: sent.map(({ channel_name }) => channel_name),
      reload,
      checks: () => [
        !marked.value.length && { dialog: t('pages.machine.pleaseSelectChannel') },
        !toFill.value.length && { dialog: t('own.several.lanesWithoutGoods', [leftOut.value]) },
        restocksByState(family) &&
          toFill.value.some(lane => Number(lane.channel_state) === 1) &&
          t('pages.replenish.replenishTip'),
      ],
      question: () =>
        leftOut.value
          ? t('own.several.restockFilled', [toFill.value.length, leftOut.value])
          : t('own.several.restockLanes', [toFill.value.length]),
      send: () =>
        replenishChannel({
          machine_id,
          capacity: toFill.value.map(lane => lane.channel_capacity).join(','),
          channel_id: toFill.value.map(lane => lane.channel_id).join(','),
        }),
    })
    if (done) marks.toggleAll(sent, false)
    if (done || unknown)
      void read() // a load in flight may have begun before the restocking
    else readAfterFault() // the machine may report by now that the lanes lack goods
  }

  return {
    lanes,
    scroll,
    batch,
    toggleBatch,
    marks,
    isAllMarked: computed(() => marks.hasAll(selectable.value)),
    markAll: (all: boolean) => marks.toggleAll(selectable.value, all),
    open,
    fill,
    maySave,
  }
}
