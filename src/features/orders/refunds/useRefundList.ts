import { computed, ref } from 'vue'
import { getRefundList, type RefundRequestRecord } from '@/api/orders'
import { periodOf } from '@/domain/period'
import { sameId } from '@/domain/records'
import { t, type TextKey } from '@/language'
import { onPageShow } from '@/navigation/pageStack'
import { machineDev } from '@/shared/machines/kinds'
import type { MachineChoice } from '@/shared/machines/machineMatches'
import { machineRows } from '@/shared/machines/machineRows'
import { allMachines, owners } from '@/shared/machines/machineSource'
import { usePagedList } from '@/shared/page/usePagedList'
import { useFilter } from '@/ui/filter/useFilter'
import { wereDecided } from './decided'

/** What became of the goods, or of a ride; the position counted from 1 is what the server is asked for. */
const results: readonly TextKey[] = [
  'pages.order.notShipped',
  'pages.order.shipmentSuccess',
  'pages.order.shipmentError',
  'pages.order.authorization',
  'pages.order.rent',
  'pages.order.rentCompleted',
  'pages.order.canceled',
]

/** Each order once, the one that was paid last first; those without a time of payment stand before them. */
export function newestFirst(orders: readonly RefundRequestRecord[]): RefundRequestRecord[] {
  const byId = new Map<string, RefundRequestRecord>()
  for (const order of orders) if (!byId.has(String(order.orders_id))) byId.set(String(order.orders_id), order)
  const rank = ({ orders_pay_time }: RefundRequestRecord) => orders_pay_time || '~'
  return [...byId.values()].sort((one, other) => (rank(one) < rank(other) ? 1 : rank(one) > rank(other) ? -1 : 0))
}

/** The orders that concern refunds. */
export function useRefundList() {
  const untreated = ref(0)

  void allMachines.refresh()
  const { machines } = allMachines
  const filter = useFilter(
    computed(() => {
      const [machine, place, group, family] = machineRows(['machine', 'place', 'group', 'family'], {
        machines: machines.value,
        owners: owners.value,
        codesOnly: true,
      })
      return [
        machine!,
        place!,
        group!,
        {
          key: 'result',
          title: t('pages.order.orderStatus'),
          options: results.map((text, at) => ({ value: at + 1, text: t(text) })),
        },
        family!,
        { title: t('components.select.date'), kind: 'dateMinute' as const, from: 'from', to: 'to' },
      ]
    }),
    () => {
      const { machine, ...others } = filter.filter.value
      const code = machines.value.find(one => sameId(one.machine_id, machine))?.machine_code
      if (code) {
        // A machine is searched for by its code, so the search box says it.
        filter.filter.value = others
        list.search.value['onUpdate:modelValue'](code)
      }
      void list.reload()
    },
  )

  const list = usePagedList({
    /** Tab 1: those that wait for a decision. */
    ask(wd, tab) {
      const { place, group, family, model, result, from, to } = filter.filter.value as MachineChoice &
        typeof filter.filter.value
      const { dev, screen } = machineDev(family, model ?? 0)
      return {
        state: tab || undefined,
        wd,
        ...(filter.isActive.value && {
          machine_place_id: place,
          machine_group_id: group,
          is_screen: screen,
          machine_has_type: family,
          machine_has_dev: dev,
          star_time: from,
          end_time: to,
          result,
        }),
      }
    },
    async load(page, asked) {
      const answer = await getRefundList({ ...asked, page })
      if (answer.ok) untreated.value = answer.value.refund_count + (page > 1 ? untreated.value : 0)
      // Without an envelope there is no refusal, only a server that failed.
      return answer.ok || answer.lost ? answer : { ...answer, lost: 'failed' }
    },
    endsOn: 20,
    isFiltered: () => filter.isActive.value,
    clearFilter: filter.clear,
  })

  onPageShow(() => {
    if (wereDecided() || !list.isRead.value) void list.reload()
  })

  /** The drawer opens on today while no filter is in force. */
  const drawer = computed(() => {
    const { first, last } = periodOf('today')
    return { ...filter.drawer.value, ...(!filter.isActive.value && { filter: { from: first, to: last } }) }
  })
  return { ...list, rows: computed(() => newestFirst(list.rows.value)), untreated, filter, drawer }
}
