import { computed, shallowRef, watch } from 'vue'
import { getConsumeRecord, type ConsumeRecord, type ConsumeTotals } from '@/api/members'
import type { Range } from '@/domain/period'
import { nav, usePicking, usePageQuery } from '@/navigation/pageStack'
import { usePagedList } from '@/shared/page/usePagedList'
import { useDays } from '@/shared/period/useDays'

export function usePurchases() {
  const user_id = usePageQuery().text('user_id')
  const { given } = usePicking<{ range: Range }, never>()
  const { days, chosen } = useDays(given?.range)
  /** The totals of the chosen days, for both tabs together. */
  const totals = shallowRef<ConsumeTotals>()

  const list = usePagedList({
    ask: (_, tab) => ({ type: tab + 1, start: `${days.value.first} 00:00:00`, end: `${days.value.last} 23:59:59` }),
    async load(page, asked) {
      const answer = await getConsumeRecord({ user_id, page, ...asked })
      if (answer.ok && page === 1) totals.value = answer.value.totals
      return answer
    },
    endsOn: 'empty',
    idOf: order => `${order.orders_type}/${order.orders_id}`, // each machine family has its own order ids
  })
  void list.reload()
  watch(days, () => {
    totals.value = undefined
    void list.reload()
  })

  return {
    ...list,
    chosen,
    totals,
    isRecharges: computed(() => list.tab.value === 0),
    open: ({ orders_id: order_id, orders_type: machine_type }: ConsumeRecord) =>
      nav.open('managementItem_7/userDetail/orderDetail', { user_id, order_id, machine_type }),
  }
}
