import { computed } from 'vue'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { useOnTop } from '@/navigation/pageStack'
import { toast } from '@/ui/notice'
import { useReading } from './useReading'

/**
 * Loads statistics. `ask` returns what `load` receives, such as a period. A reload keeps the old figures until new ones arrive,
 * unless the period has changed. Bind `grid` to a `FigureGrid`, which shows "–" if the server has none (state 0).
 */
export function useFigures<T, Asked>({ ask, load }: { ask: () => Asked; load: (asked: Asked) => Promise<Answer<T>> }) {
  let asked: Asked
  const isOnTop = useOnTop()
  const reading = useReading(
    async (byItself): Promise<Answer<T>> => {
      const answer = await load(asked)
      if (!answer.ok && answer.state === 0 && !answer.lost) return { ...answer, isGone: true }
      const staysOld = !byItself && !answer.ok && answer.lost !== 'aborted' && reading.isRead.value
      if (staysOld && isOnTop()) toast(t('tips.loadFail'))
      return answer
    },
    { keeps: true, again: byItself => read(byItself) },
  )

  /** `byItself`: in the background, so a failure shows no message. */
  function read(byItself?: boolean): Promise<boolean> {
    const next = ask()
    if (JSON.stringify(next) !== JSON.stringify(asked)) reading.isRead.value = false
    asked = next
    return reading.read(byItself)
  }
  return {
    ...reading,
    read,
    grid: computed(() => ({ status: reading.status.value, says: reading.says.value, onRetry: () => void read() })),
  }
}
