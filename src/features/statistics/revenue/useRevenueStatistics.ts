import { computed, ref, watch } from 'vue'
import { getOrderList, type OrderRecord } from '@/api/orders'
import { exportRevenueReport, getRevenueStatic, getRevenueTotal } from '@/api/statistics'
import { dayOf, localDay } from '@/domain/dates'
import { t } from '@/language'
import { nav, usePageQuery } from '@/navigation/pageStack'
import { useFigures } from '@/shared/page/useFigures'
import { usePagedList } from '@/shared/page/usePagedList'
import { tableOf } from '@/shared/figures/figures'
import { useStatistics } from '../useStatistics'
import { dayColumns, orderColumns } from './revenueFigures'

const orderPage = 20

/** The revenue of a period: totals, and a list of its days or its orders. */
export function useRevenueStatistics() {
  const statistics = useStatistics({ changed: reload })
  const totals = useFigures({ ask: statistics.asked, load: asked => getRevenueTotal(asked) })
  const days = usePagedList({
    ask: statistics.asked,
    load: (page, asked) => getRevenueStatic({ ...asked, page }),
    endsOn: 'count',
  })
  const orders = usePagedList({
    ask() {
      const { begin_time, end_time, machine_id } = statistics.asked() // the server can't filter orders by group or family
      return { begin_time, end_time, machine_id, keyword: '' }
    },
    load: (page, asked) => getOrderList({ ...asked, page }),
    endsOn: orderPage,
    idOf: order => order.id,
  })
  // A page of orders has only 20 rows, so the second page loads at once.
  watch(orders.rows, rows => rows.length === orderPage && orders.scroll.value.onMore())

  const tab = ref(0)
  const shown = () => (tab.value ? orders : days)
  function reload() {
    void totals.read()
    void shown().reload()
  }

  // A reminder opens the page for its own day.
  const reminded = localDay(usePageQuery().text('msg_time') ?? '')
  if (reminded) {
    const day = dayOf(reminded)
    statistics.setPeriod({ first: `${day} 00:00`, last: `${day} 23:59` })
  }
  reload()

  const openOrder = ({ id }: OrderRecord) => nav.open('managementItem_15/order/detail', { orders_id: id })
  return {
    statistics,
    totals,
    table: computed(() =>
      tab.value ? tableOf(orderColumns, orders.rows.value, openOrder) : tableOf(dayColumns, days.rows.value),
    ),
    note: computed(() => {
      const { group, family } = statistics.filter.value
      return tab.value && (group ?? family) !== undefined ? t('own.ordersByMachine') : undefined
    }),
    scroll: computed(() => ({
      ...statistics.scrollOf(shown().scroll.value, totals),
      ...(tab.value && { narrowed: statistics.filter.value.machine !== undefined }),
    })),
    tab,
    choose(chosen: number) {
      tab.value = chosen
      reload() // the totals, too: a range that the user has picked without tapping "GO" applies from now on
    },
    download: () => statistics.download(asked => exportRevenueReport(asked), t('own.nothingToExport')),
  }
}
