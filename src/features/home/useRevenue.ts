import { computed, ref } from 'vue'
import { getRevenueTotal } from '@/api/statistics'
import { money2 } from '@/domain/money'
import { periodOf, rangeForm } from '@/domain/period'
import { useReading } from '@/shared/page/useReading'

const periods = ['today', 'yesterday', 'week', 'month'] as const

/** Turnover, order count and profit of the chosen period. */
export function useRevenue() {
  const tab = ref(0)
  const { value, face, read } = useReading(() => getRevenueTotal(rangeForm(periodOf(periods[tab.value] ?? 'today'))))

  return {
    tab,
    figures: computed((): [string, string, string] | undefined => {
      if (face.value !== 'ready' || !value.value) return undefined
      const { pay_money, pay_orders, profit } = value.value
      return [money2(pay_money), String(pay_orders ?? 0), money2(profit)]
    }),
    face,
    read,
    choose(chosen: number) {
      tab.value = chosen
      void read()
    },
  }
}
