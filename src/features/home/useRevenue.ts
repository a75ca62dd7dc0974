import { computed, onBeforeUnmount, ref } from 'vue'
import { getRevenueTotal } from '@/api/statistics'
import { periodOf, rangeForm } from '@/domain/period'
import { t } from '@/language'
import { useOnTop } from '@/navigation/pageStack'
import { price } from '@/shared/currency'
import { useFigures } from '@/shared/page/useFigures'

const periods = ['today', 'yesterday', 'week', 'month'] as const

/** Turnover, order count and profit of the chosen period. */
export function useRevenue() {
  const tab = ref(0)
  const { value, face, isOffline, grid, read } = useFigures({
    ask: () => rangeForm(periodOf(periods[tab.value] ?? 'today')),
    load: asked => getRevenueTotal(asked),
  })

  // Where there was no connection they are read as soon as there is one. Not every phone says when that is.
  const isOnTop = useOnTop()
  const isUnasked = ref(false)
  async function readAgain() {
    if (!isOffline.value) return
    isUnasked.value = true
    await read()
    isUnasked.value = false
  }
  const timer = setInterval(() => face.value === 'failed' && isOnTop() && void readAgain(), 5000)
  addEventListener('online', readAgain)
  onBeforeUnmount(() => {
    clearInterval(timer)
    removeEventListener('online', readAgain)
  })

  return {
    tab,
    figures: computed(() => [
      { label: t('pages.statistics.turnover'), value: price(value.value?.pay_money) },
      { label: t('pages.order.orderNum'), value: String(value.value?.pay_orders ?? 0) },
      { label: t('pages.statistics.profit'), value: price(value.value?.profit) },
    ]),
    grid: computed(() => ({
      ...grid.value,
      ...(isUnasked.value && face.value === 'reading' && { face: 'failed' as const }), // nobody waits for it to see it begin
      offline: isOffline.value,
    })),
    read,
    choose(chosen: number) {
      tab.value = chosen
      void read()
    },
  }
}
