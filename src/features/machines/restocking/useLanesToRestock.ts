import { computed, shallowRef } from 'vue'
import { getCargoWayList, type ChannelRecord } from '@/api/lanes'
import { orNone } from '@/api/operation'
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
import { toast } from '@/ui/notice'
import { hasGoods, restocksByState } from './restockRules'
import { mayRestock, restocking } from './restocking'

/** The lanes of one machine: a tap opens a lane or, in batch mode, marks it to be filled with the others. */
export function useLanesToRestock() {
  const machine = useMachineQuery()
  const { machine_id, machine_dev, machine_type: family } = machine

  const lanes = shallowRef<readonly ChannelRecord[]>([])
  /** Only lanes with a number can be marked. */
  const named = computed(() => lanes.value.filter(lane => lane.channel_name))
  const marks = useMarks<ChannelRecord>(lane => lane.channel_name)

  const { read, scroll } = useRecord(
    () => orNone(getCargoWayList({ machine_id, machine_dev }), []),
    list => (lanes.value = list),
  )
  onPageShow(() => void read())

  const { batch, turnBatch } = useBatch(marks)

  function open(lane: ChannelRecord) {
    if (batch.value) return lane.channel_name ? marks.turn(lane) : undefined
    if (!hasGoods(lane)) return void tell(t('pages.machine.channelUnBindGoods'))
    void nav.open('managementItem_2/replenish/replenishOperate', {
      channel_goods: [{ ...lane, machine_id, machine_dev }],
      ...machineName(machine),
    })
  }

  const { save, maySave } = useSave({ may: mayRestock })
  async function fill() {
    const marked = lanes.value.filter(marks.has)
    if (!marked.length) return void tell(t('pages.machine.pleaseSelectChannel'))
    const chosen = marked.filter(hasGoods)
    const leftOut = inRuns(marked.filter(lane => !hasGoods(lane)).map(lane => lane.new_channel_name))
    if (!chosen.length) return void tell(t('own.several.lanesWithoutGoods', [leftOut]))
    if (restocksByState(family) && chosen.some(lane => Number(lane.channel_state) === 1))
      return toast(t('pages.replenish.replenishTip'), { duration: 2000 })
    const { done, unknown } = await save({
      ...restocking(),
      question: leftOut
        ? t('own.several.restockFilled', [chosen.length, leftOut])
        : t('own.several.restockLanes', [chosen.length]),
      send: () =>
        replenishChannel({
          machine_id,
          capacity: chosen.map(lane => lane.channel_capacity).join(','),
          channel_id: chosen.map(lane => lane.channel_id).join(','),
        }),
    })
    if (done) marks.clear()
    if (done || unknown) void read()
  }

  return {
    lanes,
    scroll,
    batch,
    turnBatch,
    marks,
    isAllMarked: computed(() => marks.hasAll(named.value)),
    markAll: (all: boolean) => marks.turnAll(named.value, all),
    open,
    fill,
    maySave,
  }
}
