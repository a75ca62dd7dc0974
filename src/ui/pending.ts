import { computed, inject, onBeforeUnmount, shallowReactive, watch, type Ref } from 'vue'
import { labelled, listed, t } from '@/language'
import { entryKey, type Entry } from '@/navigation/pageStack'
import { toast } from './notice'
import { tapLimits } from './overlay/lastTap'

const partsOf = new WeakMap<Entry, Set<symbol>>()
/** The parts of this page with something in flight. */
function useParts(): Set<symbol> {
  const page = inject(entryKey, undefined)
  const parts = (page && partsOf.get(page)) ?? shallowReactive(new Set<symbol>())
  if (page) partsOf.set(page, parts)
  return parts
}

/** Prevents saving the page while something is in flight, such as an upload. */
export function usePending(isInFlight: () => boolean): void {
  const parts = useParts()
  const mine = Symbol()
  watch(isInFlight, is => (is ? parts.add(mine) : parts.delete(mine)), { flush: 'sync', immediate: true })
  onBeforeUnmount(() => parts.delete(mine))
}

/** A picture whose upload has failed. */
interface LostPicture {
  label: () => string
  /** Scrolls to its slot. */
  show: () => void
}
const lostOf = new WeakMap<Entry, Set<LostPicture>>()
/** The lost pictures of this page that the user hasn't been told of. */
export function useLostPictures(): Set<LostPicture> {
  const page = inject(entryKey, undefined)
  const lost = (page && lostOf.get(page)) ?? new Set()
  if (page) lostOf.set(page, lost)
  return lost
}

/** Whether something is in flight that a save would miss. */
export function useIsPending(): Readonly<Ref<boolean>> {
  const parts = useParts()
  return computed(() => parts.size > 0)
}

/**
 * Returns a check whether all chosen pictures have been uploaded. It tells the user which have failed; the next save goes on
 * without them.
 */
export function useUploadCheck(): () => boolean {
  const waits = useIsPending()
  const lost = useLostPictures()
  let toldAt = -Infinity
  return () => {
    if (waits.value) toast(t('own.request.stillSending'))
    if (waits.value || performance.now() - toldAt < tapLimits.within) return false // a double tap isn't the next save
    const [first] = lost
    if (!first) return true
    first.show()
    toast(labelled('own.pictureSlot.lost', listed([...lost].map(({ label }) => label()))), { duration: 4000 })
    lost.clear()
    toldAt = performance.now()
    return false
  }
}
