import { computed, ref, watch } from 'vue'
import {
  comProfitOrders,
  comShareProfitData,
  getRevenueData,
  placeStaOrders,
  profitOrCommission,
  type ShareOrderRow,
} from '@/api/statistics'
import { orElse } from '@/api/operation'
import { numberedPeriodFields, namedPeriodFields } from '@/domain/period'
import { t } from '@/language'
import { nav } from '@/navigation/pageStack'
import { agent } from '@/session/agent'
import { useFigures } from '@/shared/page/useFigures'
import { usePagedList } from '@/shared/page/usePagedList'
import { useReading } from '@/shared/page/useReading'
import { useRefresh } from '@/shared/page/useRefresh'
import { usePeriod } from '@/shared/period/usePeriod'
import { tableOf } from '@/shared/figures/figures'
import { shareChoices } from './shareChoices'
import { figuresOf, orderColumns, shareColumns } from './shareFigures'

/**
 * Places, then communities. `config`: the `type` of their shares. `report`: the `reportType` for the download page. `all`: the id
 * of the choice "All".
 */
const kinds = [
  { config: 2, report: 4, all: 0 },
  { config: 1, report: 2, all: '' },
] as const

/** The shares of one kind. A refusal means that there are none. `onRetried` runs once a background retry has loaded them. */
function useShares(type: number, onRetried: () => unknown) {
  const configs = useReading(() => orElse(profitOrCommission({ type }), []), {
    async again(inBackground) {
      if (await configs.read(inBackground)) onRetried()
    },
  })
  return configs
}

/** Profit shares: the totals, and a list of the shares or of the selected share's orders. */
export function useShareStatistics() {
  const kind = ref<0 | 1>(0)
  const isPlace = computed(() => kind.value === 0)
  const configs = [useShares(kinds[0].config, read), useShares(kinds[1].config, read)] as const
  const choices = computed(() =>
    shareChoices(
      configs[kind.value].value.value ?? [],
      { id: kinds[kind.value].all, title: t('common.all') },
      agent.agent_info,
    ),
  )
  const chosen = ref(0)

  const period = usePeriod(['today', 'week', 'month', 'all'], reload)
  const asked = () => ({
    period: period.periodForRequest(),
    share_id: choices.value[chosen.value]?.id ?? kinds[kind.value].all,
  })
  const { account_id = 0 } = agent.agent_info

  const totals = useFigures({
    ask: () => ({ ofPlaces: isPlace.value, ...asked() }),
    load: ({ ofPlaces, period, share_id }) =>
      ofPlaces
        ? getRevenueData({ ...namedPeriodFields(period), share_id, account_id })
        : comShareProfitData({ ...numberedPeriodFields(period), share_id, account_id }),
  })
  const placeOrders = usePagedList({
    ask: asked,
    load: (page, { period, share_id }) => placeStaOrders({ ...namedPeriodFields(period), share_id, account_id, page }),
    endsOn: 5,
  })
  const communityOrders = usePagedList({
    ask: asked,
    load: (page, { period, share_id }) =>
      comProfitOrders({ ...numberedPeriodFields(period), share_id, account_id, page }),
    endsOn: 20,
  })
  const orders = () => (isPlace.value ? placeOrders : communityOrders)
  // A page of `placeOrders` has only 5 rows, so the second page loads at once.
  watch(placeOrders.rows, (rows, before) => {
    const isFirst = !before.length || rows.length <= before.length
    if (isFirst) placeOrders.scroll.value.onMore()
  })
  const newestFirst = computed(() =>
    [...placeOrders.rows.value].sort((one, other) => other.orders_time.localeCompare(one.orders_time)),
  )

  const tab = ref(0)
  const top = ref(0)
  /** The shares load first: without them, the page would request the sum of all shares, which not every account may see. */
  async function read() {
    const config = configs[kind.value]
    if (!config.isRead.value && !(await config.read())) return
    await Promise.all([totals.read(), tab.value && orders().reload()])
  }
  function reload() {
    top.value++
    void read()
  }
  void read()
  void configs[1].read()

  const { refresh, onRefresh } = useRefresh(read)
  /** Unlike `read`, doesn't wait for the orders below the visible ones. */
  function pullOrders() {
    void totals.read()
    orders().scroll.value.onRefresh()
  }
  const configLoadState = computed(() => configs[kind.value].status.value)
  const status = computed(() => (configLoadState.value === 'ready' ? totals.status.value : configLoadState.value))
  function openOrder(order: ShareOrderRow) {
    const { type, orders_id, orders_out, revenue_money, total_profit_money, profit_money, rate } = order
    if (!Number(type))
      return nav.open('managementItem_1/shareOrdersDetail/comOrdersDetail', {
        type: 1,
        orders_id,
        profit: total_profit_money,
        share: profit_money,
      })
    return nav.open('managementItem_1/revenueDetail/revenueDetail', {
      orders_id,
      orders_out,
      type,
      revenue_money,
      profit_money: total_profit_money,
      rate,
      get: profit_money,
    })
  }

  return {
    kind,
    chooseKind(next: number) {
      kind.value = next ? 1 : 0
      chosen.value = 0
      reload()
    },
    periodBar: period.bar,
    choices,
    chosen,
    choose(next: number) {
      chosen.value = next
      reload()
    },
    totals: totals.value,
    grid: computed(() => ({ ...totals.grid.value, status: status.value, onRetry: () => void read() })),
    figures: computed(() => figuresOf({ isPlace: isPlace.value, isAllTime: period.period.value.name === 'all' })),
    tab,
    chooseTab(next: number) {
      tab.value = next
      if (next) void read()
    },
    table: computed(() =>
      tab.value
        ? tableOf(orderColumns, isPlace.value ? newestFirst.value : communityOrders.rows.value, openOrder)
        : tableOf(
            shareColumns({ isPlace: isPlace.value }),
            (status.value === 'ready' && totals.value.value?.nlist) || [],
          ),
    ),
    scroll: computed(() => ({
      ...(tab.value && configLoadState.value === 'ready'
        ? { ...orders().scroll.value, onRefresh: pullOrders }
        : {
            status: status.value === 'gone' ? 'ready' : status.value,
            finished: true,
            onRetry: read,
            refresh: refresh.value,
            onRefresh,
          }),
      top: top.value,
    })),
    download() {
      const one = {
        title: t('own.shareProfitSta.profitShare'),
        drawerPicker: choices.value.map(({ title }) => title),
        ids: choices.value.map(({ id }) => id),
      }
      void nav.open('managementItem_1/downloadReport/downloadReport', {
        filter: { one: [one], reportType: kinds[kind.value].report },
      })
    },
  }
}
