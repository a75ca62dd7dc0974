import { computed, ref, shallowRef } from 'vue'
import { getCargoWayList, type ChannelRecord } from '@/api/lanes'
import { orNone } from '@/api/operation'
import { t } from '@/language'
import { isLocker, laneTile } from '@/shared/lanes/laneTile'
import { useRecord } from '@/shared/page/useRecord'
import { toast } from '@/ui/notice'
import {
  isLocked,
  isMarked,
  laneFault,
  laneOrder,
  mostPieces,
  stillInLanes,
  withLaneToggled,
  type CodeMachine,
  type Piece,
} from './codeRules'
import type { CodeTile } from './codeTile'

export function useCodeLanes(machine: CodeMachine) {
  const chosen = shallowRef<Piece[]>([])
  const cups = ref(1)
  const { value, read, scroll } = useRecord(
    // State 0 may be a refusal, so the old lanes stay.
    () => orNone(getCargoWayList({ machine_id: machine.id, machine_dev: machine.dev }), lanes.value),
    now => (chosen.value = stillInLanes(machine, now, chosen.value)),
  )
  const lanes = computed((): ChannelRecord[] => value.value ?? [])
  void read()

  function toggle(lane: ChannelRecord) {
    const fault = laneFault(machine, lane, chosen.value)
    if (fault) toast(t(fault, { num: mostPieces }), { duration: 2000 })
    else chosen.value = withLaneToggled(lane, chosen.value)
  }
  const faceOf = (lane: ChannelRecord) => {
    const tile = laneTile(lane)
    return Number(lane.channel_goods_id) || isLocker(lane) ? tile : { ...tile, title: t('pages.machine.unset') }
  }

  return {
    tiles: computed((): CodeTile[] =>
      lanes.value.map(lane => ({
        id: lane.channel_name,
        content: faceOf(lane),
        marked: isLocker(lane) ? undefined : isMarked(machine, lane, chosen.value),
        locked: isLocked(machine, lane, chosen.value),
        toggle: () => toggle(lane),
      })),
    ),
    scroll,
    chosen,
    cups,
    order: () => laneOrder(machine, lanes.value, chosen.value, cups.value),
  }
}
