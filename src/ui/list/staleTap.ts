import { watch, type Ref, type WatchSource } from 'vue'
import { beganAt, drop, isHandlingTap, quickTap } from '../overlay/lastTap'

/** The rows on the screen before a change. */
interface Layout {
  rows: { key: string | undefined; box: DOMRect }[]
  scrolled: number
  /** When others showed instead, which takes a busy phone long. */
  replacedAt: number
}

/**
 * Drops taps meant for another row. After `changes` have moved or replaced rows unprompted, a place belongs for 0.3 s to the row that
 * stood there. If the user has `scrolled` since, that place has moved along. Rows are the elements in `list` with a `data-key`.
 */
export function staleTapFilter(
  list: Readonly<Ref<HTMLElement | null>>,
  changes: WatchSource[],
  scrolled: () => number,
): (tap: MouseEvent) => void {
  let former: Layout[] = []
  watch(changes, () => {
    const rows = [...(list.value?.querySelectorAll<HTMLElement>('[data-key]') ?? [])]
    if (!rows.length || isHandlingTap()) return
    const layout = {
      rows: rows.map(row => ({ key: row.dataset.key, box: row.getBoundingClientRect() })),
      scrolled: scrolled(),
      replacedAt: Infinity,
    }
    former = [...former.slice(-3), layout]
    requestAnimationFrame(() => setTimeout(() => (layout.replacedAt = performance.now())))
  })

  return tap => {
    const key = (tap.target as Element).closest<HTMLElement>('[data-key]')?.dataset.key
    const isStale = ({ rows, scrolled: before, replacedAt }: Layout) => {
      const [x, y] = [tap.clientX, tap.clientY + scrolled() - before]
      const stood = rows.find(({ box }) => box.left <= x && x < box.right && box.top <= y && y < box.bottom)
      return stood && stood.key !== key && beganAt(tap) < replacedAt + quickTap.unseen
    }
    if (key !== undefined && former.some(isStale)) drop(tap)
  }
}
