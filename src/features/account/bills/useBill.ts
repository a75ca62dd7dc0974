import { computed, ref, watch } from 'vue'
import { getData, getDataTw } from '@/api/account'
import { orNone } from '@/api/operation'
import { usePageQuery } from '@/navigation/pageStack'
import { onNewDay } from '@/shared/page/onNewDay'
import { useFigures } from '@/shared/page/useFigures'
import { useRefresh } from '@/shared/page/useRefresh'
import { billDays } from './billDays'

/** What came in online on a day. One region has its bills on a server of its own, which keeps no commission and knows today. */
export function useBill() {
  const isRegional = usePageQuery().text('pay_type') === 'tw'
  const days = ref(billDays({ withToday: isRegional }))
  const day = ref(days.value.last)

  const { value, face, read } = useFigures({
    ask: () => day.value,
    load: date =>
      orNone(isRegional ? getDataTw({ date }) : getData.bill({ date: date.replaceAll('-', '') }), { rows: [] }),
  })
  watch(day, () => void read(), { immediate: true })
  onNewDay(() => {
    const wasLast = day.value === days.value.last
    days.value = billDays({ withToday: isRegional })
    if (wasLast) day.value = days.value.last
  })

  return { isRegional, days, day, bill: computed(() => value.value), face, read, ...useRefresh(read) }
}
