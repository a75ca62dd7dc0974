import { ref } from 'vue'
import { getRevenueTotal } from '@/api/statistics'
import { formatDate, getWeekStartAndEnd } from '@/domain/dates'
import { money2 } from '@/domain/money'
import { agent } from '@/session/agent'
import { loading } from '@/ui/notice'

/** First and last day of a tab: today, yesterday, this week, this month. */
export function periodOf(tab: number, today = new Date()): [string, string] {
  const day = (month: number, date: number) => formatDate(new Date(today.getFullYear(), month, date), 'yyyy-MM-dd')
  const month = today.getMonth()
  const date = today.getDate()
  if (tab === 1) return [day(month, date - 1), day(month, date - 1)]
  if (tab === 2) return getWeekStartAndEnd(day(month, date))
  if (tab === 3) return [day(month, 1), day(month + 1, 0)]
  return [day(month, date), day(month, date)]
}

/** Turnover, order count and profit of the chosen period. */
export function useRevenue() {
  const tab = ref(0)
  const figures = ref<[string, string, string]>(['0', '0', '0'])
  let latest = 0

  async function refresh() {
    const mine = ++latest
    const [first, last] = periodOf(tab.value)
    const answer = await getRevenueTotal({
      agent_id: agent.agent_info.agent_id,
      begin_time: `${first} 00:00:00`,
      end_time: `${last} 23:59:59`,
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
