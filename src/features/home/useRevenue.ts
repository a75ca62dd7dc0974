import { ref } from 'vue'
import { getRevenueTotal } from '@/api/statistics'
import { money2 } from '@/domain/money'
import { periodOf, rangeForm } from '@/domain/period'
import { agent } from '@/session/agent'
import { loading } from '@/ui/notice'

const periods = ['today', 'yesterday', 'week', 'month'] as const

/** Turnover, order count and profit of the chosen period. */
export function useRevenue() {
  const tab = ref(0)
  const figures = ref<[string, string, string]>(['0', '0', '0'])
  let latest = 0

  async function refresh() {
    const mine = ++latest
    const answer = await getRevenueTotal({
      agent_id: agent.agent_info.agent_id,
      ...rangeForm(periodOf(periods[tab.value] ?? 'today')),
    })
    if (!answer.ok || mine !== latest) return // the figures of an earlier choice
    const { pay_money, pay_orders, profit } = answer.value
    figures.value = [money2(pay_money), String(pay_orders ?? 0), money2(profit)]
  }

  async function choose(chosen: number) {
    tab.value = chosen
    const endLoading = loading()
    await refresh()
    setTimeout(endLoading, 500)
  }
  return { tab, figures, refresh, choose }
}
