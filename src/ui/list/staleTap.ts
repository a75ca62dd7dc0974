import { watch, type Ref, type WatchSource } from 'vue'
import { beganAt, drop, isHandlingTap, tapLimits } from '../overlay/lastTap'

/** The rows on the screen before a change. */
interface Layout {
  rows: { key: string | undefined; box: DOMRect }[]
  origin: { x: number; y: number }
  /** When the next layout appeared on the screen. `Infinity` until then. */
  replacedAt: number
}

/**
 * Returns a click handler that drops a tap on a row if another row was there less than 0.3 s ago, unless the user has moved the
 * rows. Rows are the elements in `list` with a `data-key`.
 */
export function staleTapFilter(
  list: Readonly<Ref<HTMLElement | null>>,
  changes: WatchSource[],
  /** How far the user has scrolled in `list`. */
  scrolled = () => 0,
): (tap: MouseEvent) => void {
  let former: Layout[] = []
  /**
   * Whether the current rows have been on the screen. If not, no tap is meant for them, and measuring would delay their first
   * frame.
   */
  let areSeen = false
  requestAnimationFrame(() => (areSeen = true))
  /** The origin of the rows' positions. Moves when the page slides in or the user scrolls. */
  function originNow() {
    const { x, y } = list.value!.getBoundingClientRect()
    return { x, y: y - scrolled() }
  }

  watch(changes, () => {
    if (!areSeen || isHandlingTap()) return
    const rows = [...(list.value?.querySelectorAll<HTMLElement>('[data-key]') ?? [])]
    if (!rows.length) return
    const layout = {
      rows: rows.map(row => ({ key: row.dataset.key, box: row.getBoundingClientRect() })),
      origin: originNow(),
      replacedAt: Infinity,
    }
    former = [...former.slice(-3), layout]
    areSeen = false
    requestAnimationFrame(() => {
      areSeen = true
      setTimeout(() => (layout.replacedAt = performance.now()))
    })
  })

  return tap => {
    if (!list.value) return // the page is closing
    const { clientX, clientY } = tap
    // Not `tap.target`: some browsers give a touch beside a button to that button, even in the next row.
    const key = document.elementFromPoint(clientX, clientY)?.closest<HTMLElement>('[data-key]')?.dataset.key
    const now = originNow()
    const isStale = ({ rows, origin, replacedAt }: Layout) => {
      const [x, y] = [clientX - now.x + origin.x, clientY - now.y + origin.y]
      const stood = rows.find(({ box }) => box.left <= x && x < box.right && box.top <= y && y < box.bottom)
      return stood && stood.key !== key && beganAt(tap) < replacedAt + tapLimits.unseen
    }
    if (key !== undefined && former.some(isStale)) drop(tap)
  }
}
