import { computed } from 'vue'
import { t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { useBatch } from '@/shared/page/useBatch'
import { useMarks } from '@/shared/page/useMarks'
import { toast } from '@/ui/notice'
import type { HandedLane, LaneAsker } from '../lane/planLane'
import type { Plan } from './usePlan'

const editor = 'managementItem_20/channelDetail/channelDetail'
/** How many of the first lanes can only be edited one by one. */
const singleLanes = 5

/** A tap opens a lane in its editor or, in batch mode, selects it. */
export function usePlanLanes({ sections }: Plan['lanes']) {
  const markable = computed(() => [...sections.value.real.slice(singleLanes), ...sections.value.virtual])
  const marks = useMarks<HandedLane>(lane => lane.channel_name, { among: () => markable.value })
  const { batch, toggleBatch } = useBatch(marks)

  function openMarked(type: 1 | 2) {
    const channels = markable.value.filter(marks.has)
    if (!channels.length) return toast(t('pages.machine.pleaseSelectChannel'), { duration: 2000 })
    void nav.open(editor, { type, channels }, { saved: () => marks.toggleAll(channels, false) } satisfies LaneAsker)
  }
  return {
    markable,
    marks,
    batch,
    toggleBatch,
    open: (channel: HandedLane) => (batch.value ? marks.toggle(channel) : void nav.open(editor, { channel })),
    changeGoods: () => openMarked(1),
    changeVolumes: () => openMarked(2),
  }
}
