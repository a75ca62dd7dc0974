import { computed } from 'vue'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { useOnTop } from '@/navigation/pageStack'
import { toast } from '@/ui/notice'
import { useReading } from './useReading'

/**
 * What the server counts for the question that `ask` gives. When the same is asked again, the figures stay until the reply
 * comes, and also where none does; those of another question never show. Bind `grid` to a `FigureGrid`, which shows "–" above the
 * server's words where he has none (state 0).
 */
export function useFigures<T, Asked>({ ask, load }: { ask: () => Asked; load: (asked: Asked) => Promise<Answer<T>> }) {
  let asked: Asked
  let isSame = false
  const isOnTop = useOnTop()
  const reading = useReading(
    async (byItself): Promise<Answer<T>> => {
      const answer = await load(asked)
      if (!answer.ok && answer.state === 0 && !answer.lost) return { ...answer, isGone: true }
      const staysOld = !byItself && !answer.ok && answer.lost !== 'aborted' && reading.isRead.value
      if (staysOld && isOnTop()) toast(t('tips.loadFail'))
      return answer
    },
    { keeps: () => isSame, again: byItself => read(byItself) },
  )

  function read(byItself?: boolean): Promise<boolean> {
    const before = JSON.stringify(asked)
    asked = ask()
    isSame = JSON.stringify(asked) === before
    return reading.read(byItself)
  }
  return {
    ...reading,
    read,
    grid: computed(() => ({ face: reading.face.value, says: reading.says.value, onRetry: () => void read() })),
  }
}
