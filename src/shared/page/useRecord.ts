import { computed, onBeforeUnmount, ref } from 'vue'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { loading, toast } from '@/ui/notice'

/**
 * A record that a page edits. What was never read must not be saved over what the server holds. Bind `scroll` to
 * `ScrollList` where the record can be pulled down.
 */
export function useRecord<T>(load: () => Promise<Answer<T>>, fill: (value: T) => void) {
  const isRead = ref(false)
  const failed = ref(false)
  const refresh = ref(false)
  let latest = 0
  let timer: ReturnType<typeof setTimeout> | undefined

  async function ask(): Promise<boolean> {
    const mine = ++latest
    failed.value = false
    const answer = await load()
    if (mine !== latest) return false
    refresh.value = false
    failed.value = !answer.ok && !isRead.value
    if (!answer.ok) return false
    fill(answer.value)
    return (isRead.value = true)
  }
  /** Reads the record, with the loading indicator; a refused or lost reply leaves the page as it was. */
  async function read(): Promise<boolean> {
    const endLoading = loading()
    return ask().finally(endLoading)
  }
  /** Pulled down: reads after a moment, so the indicator can be seen. */
  function pull() {
    refresh.value = true
    clearTimeout(timer)
    timer = setTimeout(ask, 300)
  }
  /** Whether there is something to save; if not, says so and reads again. */
  function mayBeSaved(): boolean {
    if (isRead.value) return true
    void read()
    toast(t('tips.loadFail'), { duration: 2000 })
    return false
  }
  onBeforeUnmount(() => {
    latest++
    clearTimeout(timer)
  })
  const scroll = computed(() => ({ refresh: refresh.value, failed: failed.value, onOnrefresh: pull }))
  return {
    isRead,
    read,
    /** Reads again without the indicator, which would take the place of a toast. */
    reread: ask,
    mayBeSaved,
    scroll,
  }
}
