/*
 * Keeps a balance and a paged list of payouts in step with the chosen kind of machine. Showing the
 * page or choosing another kind reads both again, while a change of days reloads the list alone,
 * since the balance doesn't depend on them.
 */
import { computed, ref, watch } from 'vue'
import { getWithdrawalMoney, getWithdrawalRecord } from '@/api/account'
import { onPageShow, usePageQuery } from '@/navigation/pageStack'
import { useFigures } from '@/shared/page/useFigures'
import { usePagedList } from '@/shared/page/usePagedList'
import { payoutKinds } from '@/shared/payout/payoutRules'
import { useDays } from '@/shared/period/useDays'

const pageSize = 10

/** The payouts for a kind of machine: at first the one in the address, or else children's cars. */
export function useWithdrawals() {
  const asked = usePageQuery().number('style')
  // A position in `payoutKinds`, not a style: `style=1` in the address gives 0, and 2, another
  // number or none gives 1.
  const kind = ref(asked === 1 ? 0 : 1)
  const style = computed(() => payoutKinds[kind.value]!.style)
  const { days, chosen, today } = useDays()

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
    chosen,
    today,
    balance,
    rows: list.rows,
    scroll: computed(() => ({
      ...list.scroll.value,
      // Comes after the spread so that it replaces the list's own handler, which it then calls
      // itself.
      onRefresh() {
        void balance.read()
        list.scroll.value.onRefresh()
      },
    })),
  }
}
