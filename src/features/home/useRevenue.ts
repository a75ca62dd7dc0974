import { computed, ref } from 'vue'
import { getRevenueTotal } from '@/api/statistics'
import { periodOf, rangeFields } from '@/domain/period'
import { t } from '@/language'
import { price } from '@/shared/currency'
import { useFigures } from '@/shared/page/useFigures'

const periods = ['today', 'yesterday', 'week', 'month'] as const

export function useRevenue() {
  const tab = ref(0)
  const { value, isOffline, grid, read } = useFigures({
    ask: () => rangeFields(periodOf(periods[tab.value] ?? 'today')),
    load: asked => getRevenueTotal(asked),
  })

  return {
    tab,
    figures: computed(() => [
      { label: t('pages.statistics.turnover'), value: price(value.value?.pay_money) },
      { label: t('pages.order.orderNum'), value: String(value.value?.pay_orders ?? 0) },
      { label: t('pages.statistics.profit'), value: price(value.value?.profit) },
    ]),
    grid: computed(() => ({ ...grid.value, offline: isOffline.value })),
    read,
    choose(chosen: number) {
      tab.value = chosen
      void read()
    },
  }
}
