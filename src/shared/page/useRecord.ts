import { computed, onBeforeUnmount, ref } from 'vue'
import type { Answer } from '@/api/operation'
import { t } from '@/language'
import { toast } from '@/ui/notice'
import { useReading } from './useReading'

/**
 * A record that a page shows or edits. Bind `scroll` to `ScrollList`, which shows the record once it was read, and place the
 * page's button only while `isRead`: what was never read is not saved over what the server holds. `fill` takes the record
 * over, into a `useForm` where it can be edited, so that a later reading leaves what the user has typed.
 */
export function useRecord<T>(load: () => Promise<Answer<T>>, fill: (value: T) => void = () => undefined) {
  const { value, isRead, reading, failed, face, read: ask, stop } = useReading(load, { keeps: true })
  const refresh = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  /** Resolves with whether the record has come. */
  async function read(): Promise<boolean> {
    const came = await ask()
    if (came) fill(value.value as T)
    return came
  }
  /** Pulled down: reads after a moment, so the indicator can be seen. */
  function pull() {
    stop()
    refresh.value = true
    clearTimeout(timer)
    timer = setTimeout(async () => {
      await read()
      refresh.value = false
      if (failed.value && isRead.value) toast(t('tips.loadFail')) // what shows is what was read before
    }, 300)
  }
  onBeforeUnmount(() => clearTimeout(timer))

  const scroll = computed(() => ({
    face: face.value,
    refresh: refresh.value,
    onRefresh: pull,
    onRetry: () => void read(),
  }))
  return { value, isRead, reading, read, scroll }
}
