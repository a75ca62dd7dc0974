// What covers the pages: dialogs, sheets, drawers. A step back closes the one on top.
import { computed, nextTick, onBeforeUnmount, shallowReactive, watch, type Ref } from 'vue'
import { goOnAt, presentPlace } from './focus'

/** Where the browser has one, the phone's way back closes this too, also above the first page of the history. */
declare const CloseWatcher: undefined | (new () => EventTarget & { destroy: () => void })

interface Overlay {
  close: () => void
  /** Outlives the page below it. */
  stays: boolean
  /** Had the focus before, and gets it back. */
  opener: readonly Element[]
  watcher: InstanceType<NonNullable<typeof CloseWatcher>> | undefined
}
export const overlays = shallowReactive<Overlay[]>([])
/** Whether something stands over the pages, so that neither a finger nor the keyboard gets to them. */
export const pagesCovered = computed(() => overlays.length > 0)
/** Closes all but those that outlive the page below them. */
export const closeOverlays = () => overlays.filter(overlay => !overlay.stays).forEach(overlay => drop(overlay).close())
/** Takes it away; its `close` has yet to be told. */
export const drop = (overlay: Overlay) => {
  const at = overlays.indexOf(overlay)
  if (at < 0) return overlay
  overlays.splice(at, 1)
  overlay.watcher?.destroy()
  void nextTick(() => {
    const next = overlays[at] // a dialog that a sheet led to: what opened the sheet has to wait for it
    if (next) next.opener = overlay.opener
    // A field would bring up the keyboard again.
    else if (!overlay.opener[0]?.matches('input:not([type=checkbox], [type=radio]), textarea')) goOnAt(overlay.opener)
  })
  return overlay
}

/**
 * For what covers the pages: a step back closes this instead of the page, and so does leaving the page, unless it
 * `stays`. Returns its end.
 */
export function addOverlay(close: () => void, stays = false): () => void {
  const watcher = typeof CloseWatcher === 'undefined' ? undefined : new CloseWatcher()
  const overlay = { close, stays, opener: presentPlace(), watcher }
  watcher?.addEventListener('close', () => drop(overlay).close())
  overlays.push(overlay)
  return () => void drop(overlay)
}

/** Lets a step back close this sheet or drawer instead of the page. */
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
