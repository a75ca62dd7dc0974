import { computed } from 'vue'
import { getCargoWayList, type ChannelRecord } from '@/api/lanes'
import { remoteOutGoods } from '@/api/machines'
import { orNone } from '@/api/operation'
import { t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { isAlwaysUsed } from '@/shared/lanes/givenOut'
import { namedMachine } from '@/shared/machines/namedMachine'
import { useMarks } from '@/shared/page/useMarks'
import { useRecord } from '@/shared/page/useRecord'
import { useSave } from '@/shared/page/useSave'
import { canBeChosen, dispenseCommand, isWorking, mostLanes } from './dispensing'

/** Dispenses goods from the lanes that the user selects. */
export function useDispensing() {
  const query = usePageQuery()
  const code = query.text('machine_code') ?? ''
  const family = query.number('machine_type') ?? 0

  const marks = useMarks<ChannelRecord>(lane => lane.channel_name, { limit: mostLanes(family) })
  async function load() {
    const machine_id = query.number('machine_id')
    const [machine, list] = await Promise.all([
      namedMachine(machine_id, code),
      orNone(getCargoWayList({ machine_id, machine_dev: query.number('machine_dev') }), []),
    ])
    return machine.ok ? list : machine
  }
  const { value, read, scroll } = useRecord(load, marks.clear)
  void read()
  const lanes = computed(() => value.value ?? [])
  const isChosen = (lane: ChannelRecord) => isAlwaysUsed(family, lane) || marks.has(lane)
  const chosen = computed(() => lanes.value.filter(isChosen))

  const { save, maySave } = useSave({ may: 'remoteControl' })
  async function confirm() {
    const goods = dispenseCommand(family, chosen.value)
    const { done } = await save({
      checks: () => [
        !chosen.value.every(isWorking) && t('pages.machine.shipmentGoodsTip'),
        !goods && t('pages.machine.pleaseSelectShipmentGoods'),
      ],
      indicator: 'mask',
      send: () => remoteOutGoods({ code, ...goods! }),
      done: { dialog: t('pages.machine.remoteTip') },
      refused: msg => msg || t('pages.machine.remoteTip1'),
      unknown: t('own.remoteShipment.unknown'),
      moves: true,
    })
    if (done) marks.clear()
  }

  return {
    lanes,
    scroll,
    chosen,
    isChosen,
    canToggle: (lane: ChannelRecord) => canBeChosen(family, lane) && (marks.has(lane) || !marks.isFull.value),
    toggle: marks.toggle,
    confirm,
    maySave,
  }
}
