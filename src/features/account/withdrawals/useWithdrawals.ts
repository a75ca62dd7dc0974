import { computed, ref, watch } from 'vue'
import { getWithdrawalMoney, getWithdrawalRecord } from '@/api/account'
import { dayOf } from '@/domain/dates'
import type { Range } from '@/domain/period'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { onNewDay } from '@/shared/page/onNewDay'
import { useFigures } from '@/shared/page/useFigures'
import { usePagedList } from '@/shared/page/usePagedList'
import { payoutKinds } from '@/shared/payout/payoutRules'

const pageSize = 10

/** What an operator has withdrawn for a kind of machine: for the one that he comes from, or children's cars. */
export function useWithdrawals() {
  const asked = usePageQuery().number('style')
  const kind = ref(asked === 1 ? 0 : 1)
  const style = computed(() => payoutKinds[kind.value]!.style)
  const today = ref(dayOf())
  const days = ref<Range>({ first: today.value, last: today.value })
  onNewDay(() => {
    const moved = (day: string) => (day === today.value ? dayOf() : day)
    days.value = { first: moved(days.value.first), last: moved(days.value.last) }
    today.value = dayOf()
  })

  const balance = useFigures({ ask: () => style.value, load: style => getWithdrawalMoney({ style }) })
  const list = usePagedList({
    ask: () => ({ style: style.value, start_time: days.value.first, end_time: days.value.last }),
    load: (page, asked) => getWithdrawalRecord({ ...asked, page, pagesize: pageSize }),
    endsOn: pageSize,
  })
  function read() {
    void balance.read()
    void list.reload()
  }
  onPageShow(read)
  watch(style, read)
  watch(days, () => void list.reload())

  return {
    kind,
    days,
    today,
    balance,
    rows: list.rows,
    scroll: computed(() => ({
      ...list.scroll.value,
      onRefresh() {
        void balance.read()
        list.pull()
      },
    })),
  }
}
