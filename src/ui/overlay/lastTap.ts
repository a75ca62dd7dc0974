import { useBack, useOnTop, type nav } from '@/navigation/pageStack'

// Where the user has touched last, and when he did or let go. What opens under his finger must not hear the second of two quick taps.
interface Tap {
  x: number
  y: number
  at: number
  /** It met something that lay over the page. */
  isOver: boolean
}
let last: Tap = { x: 0, y: 0, at: -Infinity, isOver: false }
/** The mouse's button is down: a browser takes the focus away then already, but only once a finger has left the screen. */
let isDown = false
/** When a finger last came down: a busy phone tells of it later. */
let began = -Infinity
function note({ type, clientX, clientY, target, timeStamp }: PointerEvent) {
  isDown = type === 'pointerdown'
  if (isDown) began = timeStamp
  const isOver = !(target instanceof Element && target.closest('.page'))
  last = { x: clientX, y: clientY, at: performance.now(), isOver }
}
for (const event of ['pointerdown', 'pointerup', 'pointercancel'] as const)
  addEventListener(event, note, { capture: true, passive: true })

/** Runs once the tap that may be under way has reached what was touched; what waits for the same tap runs in its order. */
export function afterTap(then: () => void): void {
  const run = () => setTimeout(then)
  if (isDown) addEventListener('pointerup', run, { capture: true, once: true })
  else run()
}

/** What counts as the second of two quick taps: so soon after the first, in ms, and so near, in px. */
export const quickTap = { within: 400, near: 24, /** The same where something comes by itself. */ afterLeaving: 1000 }

/** The last tap before something came by itself, and until when another one at its place is meant for what was there. */
let left = { ...last, until: -Infinity }
/** What shows next comes by itself, a while after the last tap. */
export const comesByItself = (): void => void (left = { ...last, until: performance.now() + quickTap.afterLeaving })
/** The same for what lies below a popup or a question that was confirmed. A button of the page can be tapped again at once. */
export const uncoversByItself = (): void => void (last.isOver && comesByItself())

/** The way back for a page that leaves by itself; does nothing once it is no longer on top. */
export function useLeave(): typeof nav.back {
  const [onTop, back] = [useOnTop(), useBack()]
  return (...where) => {
    if (onTop()) comesByItself()
    back(...where)
  }
}

/** Made when something opens or is uncovered; keeps from it a later tap that is only the echo of the one that did it. */
export function echoOfOpening(): (tap: MouseEvent) => void {
  const now = performance.now()
  const first = { ...last, until: now - last.at < quickTap.within ? now + quickTap.within : -Infinity }
  return tap => {
    const at = Math.max(began, performance.now() - 1000) // some browsers are wrong about the time, or tell of no finger
    const isEcho = [first, left].some(
      ({ x, y, until }) => at < until && Math.hypot(tap.clientX - x, tap.clientY - y) < quickTap.near,
    )
    if (!isEcho || !tap.detail) return // a key makes a tap without a place
    tap.stopPropagation()
    tap.preventDefault()
  }
}
