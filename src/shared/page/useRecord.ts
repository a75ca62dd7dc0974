import { onBeforeUnmount, ref } from 'vue'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { loading, toast } from '@/ui/notice'

/** A record that a page edits. What was never read must not be saved over what the server holds. */
export function useRecord<T>(load: () => Promise<Answer<T>>, fill: (value: T) => void) {
  const isRead = ref(false)
  let latest = 0

  /** Reads the record, with the loading indicator; a refused or lost reply leaves the page as it was. */
  async function read(): Promise<boolean> {
    const mine = ++latest
    const endLoading = loading()
    const answer = await load()
    endLoading()
    if (mine !== latest || !answer.ok) return false
    fill(answer.value)
    return (isRead.value = true)
  }
  /** Whether there is something to save; if not, says so and reads again. */
  function mayBeSaved(): boolean {
    if (isRead.value) return true
    void read()
    toast(t('tips.loadFail'), { duration: 2000 })
    return false
  }
  onBeforeUnmount(() => latest++)
  return { isRead, read, mayBeSaved }
}
