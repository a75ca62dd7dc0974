import { computed } from 'vue'
import { mapped, type Answer } from '@/api/operation'
import { t } from '@/language'
import type { Order } from '@/shared/orders/readOrder'
import { useDecision } from '@/shared/page/useDecision'
import { useReading } from '@/shared/page/useReading'
import type { Saver } from '@/shared/page/useSave'
import { reportDecision } from './decided'

type Decision = Parameters<ReturnType<typeof useDecision>['decide']>[0]

/** An order to decide on. Each decision reloads it first, since a colleague may have decided. */
export function useDecidedOrder({ load, ...saver }: Saver & { load: () => Promise<Answer<Order>> }) {
  const { value: order, isRead, status, read } = useReading(load)
  const called = () => order.value?.number
  const { busy, maySave, decide } = useDecision({ ...saver, called, read, sent: reportDecision })
  async function reload() {
    const answer = await load()
    if (answer.ok) order.value = answer.value
    // If one of these has changed, the user must confirm again. Other fields, such as a ride's minutes, may change.
    return mapped(answer, ({ state, paid, refund }) => ({ state, paid, refund }))
  }
  return {
    order,
    status,
    read,
    busy,
    /** False while `read` loads the order. */
    mayDecide: computed(() => isRead.value && maySave.value),
    async decide(isStillPossible: (order: Order) => boolean, { checks, ...saving }: Decision) {
      const hasChanged = () => !isStillPossible(order.value!)
      await decide({ ...saving, reload, checks: () => [hasChanged() && t('own.order.changed'), ...(checks?.() ?? [])] })
      if (hasChanged()) reportDecision() // the list's row is stale
    },
  }
}
