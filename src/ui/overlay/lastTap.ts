import { nav, useOnTop } from '@/navigation/pageStack'

// Where the user has touched last, and when he did or let go. What opens under his finger must not hear the second of two quick taps.
interface Tap {
  x: number
  y: number
  at: number
}
let last: Tap = { x: 0, y: 0, at: -Infinity }
const note = ({ clientX, clientY }: PointerEvent) => (last = { x: clientX, y: clientY, at: performance.now() })
for (const event of ['pointerdown', 'pointerup'] as const)
  addEventListener(event, note, { capture: true, passive: true })

/** What counts as the second of two quick taps: so soon after the first, in ms, and so near, in px. */
export const quickTap = { within: 400, near: 24, /** The same after a page has left by itself. */ afterLeaving: 1000 }

/** The last tap on a page that has left by itself, and until when another one at its place is meant for that page. */
let left = { ...last, until: -Infinity }
/** The way back for a page that leaves by itself; does nothing once it is no longer on top. */
export function useLeave(): typeof nav.back {
  const onTop = useOnTop()
  return (...where) => {
    if (!onTop()) return
    left = { ...last, until: performance.now() + quickTap.afterLeaving }
    nav.back(...where)
  }
}

/** Made when something opens or is uncovered; keeps from it a later tap that is only the echo of the one that did it. */
export function echoOfOpening(): (tap: MouseEvent) => void {
  const now = performance.now()
  const first = { ...last, until: now - last.at < quickTap.within ? now + quickTap.within : -Infinity }
  return tap => {
    const isEcho = [first, left].some(
      ({ x, y, until }) => performance.now() < until && Math.hypot(tap.clientX - x, tap.clientY - y) < quickTap.near,
    )
    if (!isEcho || !tap.detail) return // a key makes a tap without a place
    tap.stopPropagation()
    tap.preventDefault()
  }
}
