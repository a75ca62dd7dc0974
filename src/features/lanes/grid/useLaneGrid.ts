import { computed } from 'vue'
import { checkCabinetCanUse, type ChannelRecord } from '@/api/lanes'
import { sameId } from '@/domain/records'
import { t } from '@/language'
import { nav, onPageHide } from '@/navigation/pageStack'
import { isLocker } from '@/shared/lanes/laneTile'
import { mayChangeLanes } from '@/shared/lanes/laneRights'
import { machineName } from '@/shared/machines/machineQuery'
import { useBatch } from '@/shared/page/useBatch'
import { useMarks } from '@/shared/page/useMarks'
import { useReading } from '@/shared/page/useReading'
import { toast } from '@/ui/notice'
import { actionOnAll, laneBatch, laneGroups } from './machineLanes'
import { useLanesOfMachine } from './useLanesOfMachine'

/** Lanes that were never set up share the id 0. */
const hasId = (lane: ChannelRecord) => Number(lane.channel_id) !== 0

/** The lanes of one machine, to be edited singly or in a batch. */
export function useLaneGrid() {
  const { machine, lanes, scroll } = useLanesOfMachine(() => void readUse())
  const { machine_id, machine_type, machine_dev } = machine
  const groups = computed(() => laneGroups(lanes.value, machine_type))

  // Which lockers are in use.
  const {
    value: use,
    failed: isUseUnknown,
    read: readUse,
  } = useReading(() =>
    checkCabinetCanUse({
      machine_id,
      channel_id: groups.value.selling
        .filter(lane => isLocker(lane) && hasId(lane))
        .map(lane => lane.channel_id)
        .join(','),
    }),
  )
  const lockerUseOf = (lane: ChannelRecord) =>
    isUseUnknown.value || !hasId(lane)
      ? undefined
      : use.value?.find(one => sameId(one.channel_id, lane.channel_id))?.use

  const marks = useMarks<ChannelRecord>(lane => lane.channel_name, { among: () => groups.value.selling })
  const { batch, toggleBatch } = useBatch(marks)
  onPageHide(() => toggleBatch(false))

  function open(lane: ChannelRecord) {
    if (batch.value) marks.toggle(lane)
    else
      void nav.open('managementItem_5/channelDetail/channelDetail', {
        channel_goods: { ...lane, machine_id, machine_dev },
        ...machineName(machine),
      })
  }
  function openMarked() {
    const chosen = groups.value.selling.filter(lane => marks.has(lane) && lane.new_channel_name)
    if (!chosen.length) return toast(t('pages.machine.pleaseSelectChannel'), { duration: 1500 })
    void nav.open('managementItem_5/channelDetail/channelDetail', {
      batch: laneBatch(machine, chosen),
      ...machineName(machine),
    })
  }

  const action = actionOnAll(machine_type, machine_dev)
  return {
    groups,
    scroll,
    lockerUseOf,
    action: action === 'batch' && !mayChangeLanes() ? undefined : action,
    batch,
    toggleBatch,
    marks,
    open,
    openMarked,
    openDrinks: () => nav.open('managementItem_5/machineChannel/collocateCargoWay', machine),
  }
}
