import { onBeforeUnmount, ref } from 'vue'
import { t } from '@/language'
import { toast } from '@/ui/notice'

/**
 * Pulling down reads again, after a moment, so that the indicator can be seen. `isOld` tells afterwards whether what shows
 * was read before, since nothing newer came. Bind both to `ScrollList`.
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
    }, 300)
  }
  onBeforeUnmount(() => clearTimeout(timer))
  return { refresh, onRefresh }
}
