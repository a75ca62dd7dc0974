import { watch, type Ref } from 'vue'
import type { Face } from '@/ui/face'
import { afterTap } from '@/ui/overlay/lastTap'

/**
 * What is done with the rows of a list that has a search box. The tap that leaves the box searches first, and may hide some of
 * them: it is done with what was found, as soon as that has come, and not at all when it doesn't come.
 */
export function afterSearch(scroll: Readonly<Ref<{ face: Face }>>, act: () => unknown): () => void {
  let isWanted = false
  watch(
    () => scroll.value.face,
    face => {
      if (isWanted && face === 'ready') void act()
      isWanted = false
    },
  )
  return () =>
    afterTap(() => {
      isWanted = scroll.value.face === 'reading'
      if (!isWanted) void act()
    })
}
