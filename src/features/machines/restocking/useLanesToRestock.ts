import { computed, onBeforeUnmount, ref, shallowRef } from 'vue'
import { getCargoWayList, type ChannelRecord } from '@/api/lanes'
import { replenishChannel } from '@/api/restocking'
import { t } from '@/language'
import { nav, onPageShow, usePageQuery } from '@/navigation/pageStack'
import { cancelRequest } from '@/session/store'
import { bind_goods } from '@/shared/handOvers'
import { useRecord } from '@/shared/page/useRecord'
import { tell } from '@/ui/dialog'
import { toast } from '@/ui/notice'
import { hasGoods, restocksByState } from './restockRules'
import { useRestock } from './useRestock'

/** The lanes of one machine: a tap opens a lane or, in batch mode, marks it to be filled with the others. */
export function useLanesToRestock() {
  const query = usePageQuery()
  const machine_id = query.number('machine_id')
  const machine_dev = query.number('machine_dev')
  const family = query.number('machine_type') ?? 0

  const lanes = shallowRef<readonly ChannelRecord[]>([])
  /** The marked lanes, by their number in the machine. */
  const marked = ref<ReadonlySet<string>>(new Set())
  const names = computed(() => lanes.value.map(lane => lane.channel_name).filter(Boolean))
  const unmark = () => void (marked.value = new Set())

  cancelRequest()
  const { isRead, read, reread, scroll } = useRecord(
    () => getCargoWayList({ machine_id, machine_dev }),
    list => {
      lanes.value = list
      unmark()
    },
  )
  onPageShow(() => {
    bind_goods.remove() // what another page's choice left behind is for no lane here
    void (isRead.value ? reread() : read())
  })
  const isEmpty = computed(() => isRead.value && !lanes.value.length)

  const batch = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined
  /** After a moment: the second of two quick taps must not hit the button that comes in this one's place. */
  function turnBatch(on: boolean) {
    clearTimeout(timer)
    timer = setTimeout(() => {
      batch.value = on
      unmark()
    }, 150)
  }
  onBeforeUnmount(() => clearTimeout(timer))

  function mark(name: string) {
    const next = new Set(marked.value)
    if (!next.delete(name) && name) next.add(name)
    marked.value = next
  }

  function open(lane: ChannelRecord) {
    if (batch.value) return mark(lane.channel_name)
    if (!hasGoods(lane)) return void tell(t('pages.machine.channelUnBindGoods'))
    void nav.open('managementItem_2/replenish/replenishOperate', {
      channel_goods: [{ ...lane, machine_id, machine_dev }],
    })
  }

  const restock = useRestock()
  async function fill() {
    const chosen = lanes.value.filter(lane => marked.value.has(lane.channel_name))
    if (restocksByState(family) && chosen.some(lane => Number(lane.channel_state) === 1))
      return toast(t('pages.replenish.replenishTip'), { duration: 2000 })
    if (!chosen.length) return void tell(t('pages.machine.pleaseSelectChannel'))
    if (!chosen.every(hasGoods)) return void tell(t('pages.machine.channelUnBindGoods'))
    const isDone = await restock({
      button: 'pages.replenish.oneClickReplenishment',
      send: () =>
        replenishChannel({
          machine_id,
          capacity: chosen.map(lane => lane.channel_capacity).join(','),
          channel_id: chosen.map(lane => lane.channel_id).join(','),
        }),
    })
    if (isDone) void reread()
  }

  return {
    lanes,
    isEmpty,
    scroll,
    batch,
    turnBatch,
    marked,
    isAllMarked: computed(() => names.value.length > 0 && marked.value.size === names.value.length),
    markAll: (all: boolean) => void (marked.value = new Set(all ? names.value : [])),
    open,
    fill,
  }
}
