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
export const quickTap = { within: 400, near: 24 }

/** Made when something opens or is uncovered; keeps from it a later tap that is only the echo of the one that did it. */
export function echoOfOpening(): (tap: MouseEvent) => void {
  const opening = last
  const until = performance.now() + quickTap.within
  const isRecent = performance.now() - opening.at < quickTap.within
  return tap => {
    const isEcho =
      isRecent &&
      tap.detail > 0 && // a key makes a tap without a place
      performance.now() < until &&
      Math.hypot(tap.clientX - opening.x, tap.clientY - opening.y) < quickTap.near
    if (!isEcho) return
    tap.stopPropagation()
    tap.preventDefault()
  }
}
