import type { Ref } from 'vue'
import type { Face } from '@/ui/face'
import { afterTap } from '@/ui/overlay/lastTap'

/**
 * What a button does with rows that are marked in a list with a search box. The tap that leaves the box searches first, and may
 * hide some of them: nothing is done, and nobody asked, until the others have come.
 */
export const afterSearch = (scroll: Readonly<Ref<{ face: Face }>>, act: () => unknown) => () =>
  afterTap(() => {
    if (scroll.value.face !== 'reading') void act()
  })
