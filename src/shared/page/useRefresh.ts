import { onBeforeUnmount, ref } from 'vue'
import { t } from '@/language'
import { toast } from '@/ui/notice'

/** How many ms the reload waits, so that the indicator can be seen. */
const afterPull = 300

/** Pull to refresh. Bind both results to `ScrollList`. `isOld`: whether a failed reload has left stale data. */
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
