import { watch, type Ref } from 'vue'
import type { LoadState } from '@/ui/loadState'
import { afterTap } from '@/ui/overlay/lastTap'

/**
 * Returns a tap handler for an action on a searchable list. The tap also blurs the search box, which may start a search: the action
 * then waits for the results.
 */
export function afterSearch(scroll: Readonly<Ref<{ status: LoadState }>>, act: () => unknown): () => void {
  let isWanted = false
  watch(
    () => scroll.value.status,
    status => {
      if (isWanted && status === 'ready') void act()
      isWanted = false
    },
  )
  return () =>
    afterTap(() => {
      isWanted = scroll.value.status === 'loading'
      if (!isWanted) void act()
    })
}
