import { ref } from 'vue'
import { formatDate } from '@/domain/dates'

interface DayWanted {
  /** So many days after today. */
  countWeek?: number
  /** The first day of this month. */
  firstIndex?: 0
  /** The last day of this month. */
  lastIndex?: 1
}

/** A day counted from today, as "yyyy-MM-dd". */
export function getDate({ countWeek = 0, firstIndex, lastIndex }: DayWanted = {}): string {
  const now = new Date()
  const [year, month] = [now.getFullYear(), now.getMonth()]
  const day =
    lastIndex === 1
      ? new Date(year, month + 1, 0)
      : new Date(year, month, firstIndex === 0 ? 1 : now.getDate() + countWeek)
  return formatDate(day, 'yyyy-MM-dd')
}

/** The date ranges of a page: both start as today. */
export function statisticsMethods() {
  const today = getDate()
  const currentIndex = ref(0)
  const firstDate = ref(today)
  const lastDate = ref(today)

  return {
    currentIndex,
    firstDate,
    lastDate,
    /** A second range: when members registered. */
    register_first_date: ref(today),
    register_last_date: ref(today),
    getDate,
    /** Takes today, the seven days from today, or this month. */
    handleDataCount(period: number) {
      currentIndex.value = period
      if (period > 2) return
      firstDate.value = getDate(period === 2 ? { firstIndex: 0 } : {})
      lastDate.value = getDate(period === 2 ? { lastIndex: 1 } : { countWeek: period * 6 })
    },
    bindFirstDateChange: (date: string) => void (firstDate.value = date),
    bindLastDateChange: (date: string) => void (lastDate.value = date),
  }
}
