// Dialogs, sheets and drawers. A step back closes the top one.
import { computed, nextTick, onBeforeUnmount, shallowReactive, watch, type Ref } from 'vue'
import { restoreFocus, focusedPlace } from './focus'

/** Not in every browser. With it, the phone's back gesture closes an overlay even on the first page of the history. */
declare const CloseWatcher: undefined | (new () => EventTarget & { destroy: () => void })

interface Overlay {
  close: () => void
  /** Stays open when the page changes. */
  stays: boolean
  /** The element that had the focus, with its ancestors. It gets the focus back. */
  focusBefore: readonly Element[]
  watcher: InstanceType<NonNullable<typeof CloseWatcher>> | undefined
}
export const overlays = shallowReactive<Overlay[]>([])
/** Whether an overlay covers the pages, which then get neither taps nor keys. */
export const pagesCovered = computed(() => overlays.length > 0)
export const closeOverlays = () =>
  overlays.filter(overlay => !overlay.stays).forEach(overlay => removeOverlay(overlay).close())
/** Removes an overlay without calling its `close`. */
export const removeOverlay = (overlay: Overlay) => {
  const at = overlays.indexOf(overlay)
  if (at < 0) return overlay
  overlays.splice(at, 1)
  overlay.watcher?.destroy()
  void nextTick(() => {
    const next = overlays[at] // opened from the removed overlay, to which the focus can no longer return
    if (next) next.focusBefore = overlay.focusBefore
    // Focusing a text field would open the on-screen keyboard again.
    else if (!overlay.focusBefore[0]?.matches('input:not([type=checkbox], [type=radio]), textarea'))
      restoreFocus(overlay.focusBefore)
  })
  return overlay
}

/** Registers an overlay, which a step back then closes instead of the page. Returns a function that unregisters it. */
export function addOverlay(close: () => void, stays = false): () => void {
  const watcher = typeof CloseWatcher === 'undefined' ? undefined : new CloseWatcher()
  const overlay = { close, stays, focusBefore: focusedPlace(), watcher }
  watcher?.addEventListener('close', () => removeOverlay(overlay).close())
  overlays.push(overlay)
  return () => void removeOverlay(overlay)
}

/** While `show` is true, a step back calls `close` instead of closing the page. */
export function backCloses(show: Ref<boolean>, close: () => void = () => void (show.value = false)): void {
  let end: (() => void) | undefined
  watch(
    show,
    open => {
      end?.()
      end = open ? addOverlay(close) : undefined
    },
    { flush: 'sync', immediate: true },
  )
  onBeforeUnmount(() => end?.())
}
