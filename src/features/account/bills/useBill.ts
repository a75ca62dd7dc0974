import { computed, ref, watch } from 'vue'
import { getData, getDataTw } from '@/api/account'
import { orNone } from '@/api/operation'
import { usePageQuery } from '@/navigation/pageStack'
import { onNewDay } from '@/shared/page/onNewDay'
import { useFigures } from '@/shared/page/useFigures'
import { useRefresh } from '@/shared/page/useRefresh'
import { billDays } from './billDays'

/** The online revenue of a day. Region "tw" has its own server, whose bills include today, but no commission. */
export function useBill() {
  const isRegional = usePageQuery().text('pay_type') === 'tw'
  const days = ref(billDays({ withToday: isRegional }))
  onNewDay(() => (days.value = billDays({ withToday: isRegional })))
  const chosen = ref('')
  const day = computed({ get: () => chosen.value || days.value.last, set: day => (chosen.value = day) })

  const { value, status, read } = useFigures({
    ask: () => day.value,
    load: date =>
      orNone(isRegional ? getDataTw({ date }) : getData.bill({ date: date.replaceAll('-', '') }), { rows: [] }),
  })
  watch(day, () => void read(), { immediate: true })

  return { isRegional, days, day, bill: computed(() => value.value), status, read, ...useRefresh(read) }
}
