import { computed } from 'vue'
import { getCargoWayList, type ChannelRecord } from '@/api/lanes'
import type { Id } from '@/api/records'
import { replenishChannel } from '@/api/restocking'
import { machineFamilies } from '@/domain/machineFamilies'
import { question, t } from '@/language'
import { usePageQuery } from '@/navigation/pageStack'
import { handedRow } from '@/shared/page/handedRow'
import { useEditor } from '@/shared/page/useEditor'
import { useForm } from '@/shared/page/useForm'
import { ask } from '@/ui/overlay/dialog'
import { restockBasis, hasStock, restockFault } from './restockRules'
import { mayRestock, restockOptions } from './restocking'

type HandedLane = ChannelRecord & { machine_id: Id; machine_dev: number }

const figuresOf = ({ channel_device_type, channel_name, channel_state, ...lane }: HandedLane) => ({
  family: Number(channel_device_type),
  lane: Number(channel_name),
  state: Number(channel_state),
  before: Number(lane.channel_stock) || 0,
  capacity: Number(lane.channel_capacity) || 0,
})

/** Restocks the lane in the page's address. A save always fills it up, even if the user has typed less. */
export function useRestockLane() {
  const query = usePageQuery()
  const handed = query.list<HandedLane>('channel_goods')?.[0]
  // If the server's stock has risen, the lane was filled, and the user's value is stale.
  const form = useForm(
    { stock: 0 },
    { stock: (mine, base, theirs) => (theirs > base || mine === base ? theirs : mine) },
  )
  const { values } = form
  const { value, readAfterFault, scroll, foot, maySave, save } = useEditor({
    form,
    async load() {
      const { machine_id, machine_dev } = handed!
      return handedRow(handed!, 'channel_name', await getCargoWayList({ machine_id, machine_dev }))
    },
    fill: now => ({ stock: figuresOf(now).before }),
    asksAbout: restockBasis,
    handed,
    isNew: !handed,
    may: mayRestock,
    record: handed && ['restock', handed.machine_id, handed.channel_name],
    called: () => handed && `${handed.channel_name} ${handed.channel_goods_title}`,
  })
  const lane = computed(() => value.value ?? handed)

  /** Undefined if the page doesn't show this lane's stock and capacity. */
  const capacity = computed(() => {
    const figures = lane.value && figuresOf(lane.value)
    return figures && hasStock(figures.family, figures.lane) ? figures.capacity : undefined
  })

  async function confirm() {
    const { done, unknown } = await save({
      ...restockOptions(undefined, content =>
        ask({ title: query.text('machine_title') ?? '', content, showCancel: false }),
      ),
      question: () =>
        question(values.stock < (capacity.value ?? 0) ? 'pages.replenish.fillUp' : 'pages.replenish.confirmReplenish'),
      checks() {
        const figures = figuresOf(lane.value!)
        const fault = restockFault(figures, values.stock, figures.before)
        return [fault && t(fault)]
      },
      send() {
        values.stock = capacity.value ?? 0
        const { machine_id, channel_id } = lane.value!
        const { family, capacity: most } = figuresOf(lane.value!)
        const sent = family === machineFamilies.iceCreamType ? 0 : most // ice-cream machines don't count goods
        return replenishChannel({ machine_id, capacity: sent, channel_id })
      },
      backAfter: 700,
    })
    if (unknown)
      form.discardChanges() // a lane that may be empty must not look full
    else if (!done) readAfterFault() // the machine may report by now that the lane lacks goods
  }
  return {
    lane,
    capacity,
    values,
    scroll,
    foot,
    maySave,
    confirm,
  }
}
