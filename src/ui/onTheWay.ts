import { computed, inject, onBeforeUnmount, ref, shallowReactive, watch, type Ref } from 'vue'
import { entryKey, type Entry } from '@/navigation/pageStack'

const partsOf = new WeakMap<Entry, Set<symbol>>()
/** The parts of this page that something is on its way into. */
function useParts(): Set<symbol> {
  const page = inject(entryKey, undefined)
  const parts = (page && partsOf.get(page)) ?? shallowReactive(new Set<symbol>())
  if (page) partsOf.set(page, parts)
  return parts
}

/** For what the page waits for before it can be saved, such as a picture: true as long as it is on its way. */
export function useOnTheWay(): Ref<boolean> {
  const parts = useParts()
  const mine = Symbol()
  const isOnTheWay = ref(false)
  watch(isOnTheWay, is => (is ? parts.add(mine) : parts.delete(mine)), { flush: 'sync' })
  onBeforeUnmount(() => parts.delete(mine))
  return isOnTheWay
}

const lostOf = new WeakMap<Entry, Set<() => void>>()
/** For each picture that could not be sent into this page, what shows that to the user: he sees one before he saves without them. */
export function useLostPictures(): Set<() => void> {
  const page = inject(entryKey, undefined)
  const lost = (page && lostOf.get(page)) ?? new Set()
  if (page) lostOf.set(page, lost)
  return lost
}

/** Whether anything is on its way into this page: what would be saved now lacks it. */
export function usePageWaits(): Readonly<Ref<boolean>> {
  const parts = useParts()
  return computed(() => parts.size > 0)
}
