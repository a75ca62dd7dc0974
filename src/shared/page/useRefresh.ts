import { onBeforeUnmount, ref } from 'vue'
import { t } from '@/language'
import { toast } from '@/ui/notice'

/** So many milliseconds after a pull it is read anew: the indicator can be seen. */
export const afterPull = 300

/**
 * Pulling down reads again, after a moment. `isOld` tells afterwards whether what shows was read before, since nothing newer
 * came. Bind both to `ScrollList`.
 */
export function useRefresh(read: () => Promise<unknown>, isOld: () => boolean = () => false) {
  const refresh = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  function onRefresh() {
    refresh.value = true
    clearTimeout(timer)
    timer = setTimeout(async () => {
      await read()
      refresh.value = false
      if (isOld()) toast(t('tips.loadFail'))
    }, afterPull)
  }
  onBeforeUnmount(() => clearTimeout(timer))
  return { refresh, onRefresh }
}
