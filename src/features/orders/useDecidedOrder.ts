import { computed } from 'vue'
import { mapped, type Answer } from '@/api/operation'
import { t } from '@/language'
import type { Order } from '@/shared/orders/readOrder'
import { useDecision } from '@/shared/page/useDecision'
import { useReading } from '@/shared/page/useReading'
import type { Saver } from '@/shared/page/useSave'
import { ordersDecided } from './decided'

type Decision = Parameters<ReturnType<typeof useDecision>['decide']>[0]

/**
 * An order that is decided on. Each decision reads it anew first: what a colleague has refused meanwhile would otherwise be
 * paid back after all.
 */
export function useDecidedOrder({ load, ...whose }: Saver & { load: () => Promise<Answer<Order>> }) {
  const { value: order, isRead, face, read } = useReading(load)
  const called = () => order.value?.number
  const { busy, maySave, decide } = useDecision({ ...whose, called, read, sent: ordersDecided })
  async function renew() {
    const answer = await load()
    if (answer.ok) order.value = answer.value
    // Nothing else decides: the minutes of a ride go on, and nobody has to be asked about them.
    return mapped(answer, ({ state, paid, refund }) => ({ state, paid, refund }))
  }
  return {
    order,
    face,
    read,
    busy,
    /** Nothing is decided on before the order was read, nor until it was read again after a decision. */
    mayDecide: computed(() => isRead.value && maySave.value),
    /** `stands` says whether the order, as it is by now, can still be decided on like this. */
    async decide(stands: (order: Order) => boolean, { checks, ...saving }: Decision) {
      const hasChanged = () => !stands(order.value!)
      await decide({ ...saving, renew, checks: () => [hasChanged() && t('own.order.changed'), ...(checks?.() ?? [])] })
      if (hasChanged()) ordersDecided() // the list has an old row
    },
  }
}
