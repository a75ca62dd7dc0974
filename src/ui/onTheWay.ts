import { computed, inject, onBeforeUnmount, shallowReactive, watch, type Ref } from 'vue'
import { labelled, listed, t } from '@/language'
import { entryKey, type Entry } from '@/navigation/pageStack'
import { toast } from './notice'
import { quickTap } from './overlay/lastTap'

const partsOf = new WeakMap<Entry, Set<symbol>>()
/** The parts of this page that something is on its way into. */
function useParts(): Set<symbol> {
  const page = inject(entryKey, undefined)
  const parts = (page && partsOf.get(page)) ?? shallowReactive(new Set<symbol>())
  if (page) partsOf.set(page, parts)
  return parts
}

/** For what the page waits for before it can be saved, such as a picture: as long as it is on its way. */
export function useOnTheWay(isOnTheWay: () => boolean): void {
  const parts = useParts()
  const mine = Symbol()
  watch(isOnTheWay, is => (is ? parts.add(mine) : parts.delete(mine)), { flush: 'sync', immediate: true })
  onBeforeUnmount(() => parts.delete(mine))
}

/** A picture that could not be sent into a page. */
interface LostPicture {
  label: () => string
  /** Brings its place into sight. */
  show: () => void
}
const lostOf = new WeakMap<Entry, Set<LostPicture>>()
/** Those of this page that the user has yet to hear of before he saves without them. */
export function useLostPictures(): Set<LostPicture> {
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

/** Whether each picture that was chosen has come into this page; says so when not. Who has heard which are missing goes on without. */
export function usePicturesCame(): () => boolean {
  const waits = usePageWaits()
  const lost = useLostPictures()
  let told = -Infinity
  return () => {
    if (waits.value) toast(t('own.request.stillSending'))
    if (waits.value || performance.now() - told < quickTap.within) return false
    const [first] = lost
    if (!first) return true
    first.show()
    toast(labelled('own.pictureSlot.lost', listed([...lost].map(({ label }) => label()))), { duration: 4000 })
    lost.clear()
    told = performance.now()
    return false
  }
}
