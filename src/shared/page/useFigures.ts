import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { toast } from '@/ui/notice'
import { useReading } from './useReading'

/**
 * What the server counts for the question that `ask` gives. When the same is asked again, the figures stay until the reply
 * comes, and also where none does; those of another question never show.
 */
export function useFigures<T, Asked>({ ask, load }: { ask: () => Asked; load: (asked: Asked) => Promise<Answer<T>> }) {
  let asked: Asked
  let isSame = false
  const reading = useReading(() => load(asked), { keeps: () => isSame })

  async function read(): Promise<boolean> {
    const before = JSON.stringify(asked)
    asked = ask()
    isSame = JSON.stringify(asked) === before
    const came = await reading.read()
    if (reading.failed.value && reading.isRead.value) toast(t('tips.loadFail'))
    return came
  }
  return { ...reading, read }
}
