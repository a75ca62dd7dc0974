import { computed, ref } from 'vue'
import { getRefundList, type RefundRequestRecord } from '@/api/orders'
import { matchesSearch } from '@/domain/search'
import { t, type TextKey } from '@/language'
import { onPageShow } from '@/navigation/pageStack'
import { machineDev } from '@/shared/machines/kinds'
import { machineRows } from '@/shared/machines/machineRows'
import { operatorMachines } from '@/shared/machines/machineSource'
import { usePagedList } from '@/shared/page/usePagedList'
import { trackDecisions } from '../decided'

/** The results of an order or a ride. The server's filter counts them from 1. */
const results: readonly TextKey[] = [
  'pages.order.notShipped',
  'pages.order.shipmentSuccess',
  'pages.order.shipmentError',
  'pages.order.authorization',
  'pages.order.rent',
  'pages.order.rentCompleted',
  'pages.order.canceled',
]

/** Unpaid orders first, then the latest payments. */
export function newestFirst(orders: readonly RefundRequestRecord[]): RefundRequestRecord[] {
  const rank = ({ orders_pay_time }: RefundRequestRecord) => orders_pay_time || '~'
  return [...orders].sort((one, other) => (rank(one) < rank(other) ? 1 : rank(one) > rank(other) ? -1 : 0))
}

export function useRefundList() {
  /** How many orders wait for a decision, by page of the list: a reply counts only its own page. */
  const untreated = ref(new Map<number, number>())
  /** Identifies the reload that `untreated` belongs to: each reload has its own `asked`. */
  let countedFor: unknown

  const source = operatorMachines()
  void source.refresh()

  const list = usePagedList({
    filter: () => {
      const [machine, place, group, family] = machineRows(['machine', 'place', 'group', 'family'], {
        source,
        codesOnly: true,
      })
      const result = {
        key: 'result',
        title: t('pages.order.orderStatus'),
        options: results.map((text, at) => ({ value: at + 1, text: t(text) })),
      }
      const paid = { title: t('components.select.date'), kind: 'dateMinute' as const, from: 'from', to: 'to' }
      return [machine!, place!, group!, result, family!, paid]
    },
    /** Tab 1 lists orders that wait for a decision. */
    ask(text, tab, { machine, place, group, family, model = 0, result, from, to }) {
      const { dev, screen } = machineDev(family, model)
      return {
        state: tab || undefined,
        wd: source.codeOf(machine) ?? text,
        machine_place_id: place,
        machine_group_id: group,
        is_screen: screen,
        machine_has_type: family,
        machine_has_dev: dev,
        star_time: from,
        end_time: to,
        result,
      }
    },
    async load(page, asked) {
      const answer = await getRefundList({ ...asked, page })
      if (answer.ok) {
        if (countedFor !== asked) untreated.value = new Map()
        countedFor = asked
        untreated.value.set(page, answer.value.refund_count)
      }
      // These replies have no `state`, so an HTTP error counts as a failed load, not as a refusal.
      return answer.ok || answer.lost ? answer : { ...answer, lost: 'failed' }
    },
    endsOn: 20,
    idOf: order => order.orders_id && `${order.orders_type}/${order.orders_id}`, // each machine family has its own order ids
    /** A selected machine's code replaces the search text in `wd`, so the app searches that machine's orders itself. */
    matches: (order, text, { machine }) =>
      machine === undefined || [order.orders_out, order.machine_title].some(words => matchesSearch(words, text)),
  })

  const wereDecided = trackDecisions()
  onPageShow(() => {
    const changed = wereDecided()
    if (changed || !list.isRead.value) void list.reload({ changed })
  })

  return {
    ...list,
    rows: computed(() => newestFirst(list.rows.value)),
    untreated: computed(() => [...untreated.value.values()].reduce((sum, count) => sum + count, 0)),
  }
}
