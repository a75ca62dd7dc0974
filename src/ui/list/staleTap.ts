import { watch, type Ref, type WatchSource } from 'vue'
import { beganAt, drop, isHandlingTap, quickTap } from '../overlay/lastTap'

/**
 * Drops taps meant for another row. After `changes` have moved or replaced rows unprompted, a place belongs for 0.3 s to the row that
 * stood there, until the user scrolls. Rows are the elements in `list` with a `data-key`.
 */
export function staleTapFilter(list: Readonly<Ref<HTMLElement | null>>, changes: WatchSource[]) {
  let stood: { key: string | undefined; box: DOMRect }[] = []
  let scrollTop = 0
  let shownAt = -Infinity

  watch(changes, () => {
    const view = list.value
    const rows = [...(view?.querySelectorAll<HTMLElement>('[data-key]') ?? [])]
    if (!view || !rows.length || isHandlingTap() || shownAt === Infinity) return
    stood = rows.map(row => ({ key: row.dataset.key, box: row.getBoundingClientRect() }))
    const show = (at: number) => ([shownAt, scrollTop] = [at, view.scrollTop])
    show(Infinity) // the user sees the former rows until others are rendered, which takes a busy phone long
    requestAnimationFrame(() => setTimeout(() => show(performance.now())))
  })

  return (tap: MouseEvent): void => {
    const row = (tap.target as Element).closest<HTMLElement>('[data-key]')
    if (!row || list.value!.scrollTop !== scrollTop || !(beganAt(tap) < shownAt + quickTap.unseen)) return
    const { clientX: x, clientY: y } = tap
    const there = stood.filter(({ box }) => x >= box.left && x < box.right && y >= box.top && y < box.bottom)
    if (there.some(({ key }) => key !== row.dataset.key)) drop(tap)
  }
}
