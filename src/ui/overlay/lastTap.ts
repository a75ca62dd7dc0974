import { pagesCovered } from '@/navigation/overlays'
import { useBack, useOnTop, type nav } from '@/navigation/pageStack'

/** What counts as the second of two quick taps: so soon after the first, in ms, and so near, in px. */
export const quickTap = { within: 400, near: 24, /** The same where something comes by itself. */ afterLeaving: 1000 }

/** Where the user taps. Whoever touches another place in between means each tap. */
let spot = { x: 0, y: 0 }
/** The page, or what lies over it, that he has touched there, or would have if nothing had kept fingers away for a while. */
let layer: Element | null = null
/** The mouse's button is down: a browser takes the focus away then already, but only once a finger has left the screen. */
let isDown = false
/** When a finger last came down: a busy phone tells of it later. */
let began = -Infinity
const waiting: (() => unknown)[] = []

function note({ type, clientX: x, clientY: y, target, timeStamp }: PointerEvent) {
  isDown = type === 'pointerdown'
  if (!isDown) return waiting.splice(0).forEach(then => setTimeout(then))
  if (Math.hypot(x - spot.x, y - spot.y) >= quickTap.near) {
    spot = { x, y }
    layer = document.querySelector(':is(.page, .overlay):not([inert])')
  }
  layer = (target as Element).closest?.('.page, .overlay') ?? layer
  began = timeStamp
}
for (const event of ['pointerdown', 'pointerup', 'pointercancel'] as const)
  addEventListener(event, note, { capture: true, passive: true })

/** Runs once the tap that may be under way has reached what was touched; what waits for the same tap runs in its order. */
export function afterTap(then: () => unknown): void {
  if (isDown) waiting.push(then)
  else setTimeout(then)
}

/** What was touched last when something came by itself: until then another tap there is meant for it, also once it is gone. */
let left = { spot, layer: layer as Element | null, until: -Infinity }
/** What comes in the place of what was touched last does so by itself, a while later. */
export const comesByItself = (): void => void (left = { spot, layer, until: performance.now() + quickTap.afterLeaving })
/** The same for what lies below a popup. A menu is gone at once, and so is a question, unless it was asked over a popup. */
export function uncoversByItself(): void {
  if (!layer?.matches(pagesCovered.value ? '.bottom' : '.bottom, .dialog')) comesByItself()
}

/** The way back for a page that leaves by itself; does nothing once it is no longer on top. */
export function useLeave(): typeof nav.back {
  const [onTop, back] = [useOnTop(), useBack()]
  return (...where) => {
    if (onTop()) comesByItself()
    back(...where)
  }
}

/** When something has opened or was uncovered last. */
let opened = -Infinity
/** Made when something opens or is uncovered; keeps from it a tap that was meant for what was there before. */
export function echoOfOpening(): (tap: MouseEvent) => void {
  opened = performance.now()
  const [before, until] = [spot, opened + quickTap.within]
  return tap => {
    const at = Math.max(began, performance.now() - 1000) // some browsers are wrong about the time, or tell of no finger
    const isEcho =
      (spot === before && at < until) || (spot === left.spot && at < left.until && !left.layer?.isConnected)
    if (!isEcho || !tap.detail) return // a key makes a tap without a place
    tap.stopPropagation()
    tap.preventDefault()
  }
}

const pressedBy: Record<string, string> = {
  Enter: ':not(textarea, [contenteditable])',
  ' ': 'button, [type=checkbox], [type=radio]',
}
// A key that is held down presses once, and answers nothing that has just opened.
addEventListener(
  'keydown',
  event => {
    const { key, repeat } = event
    const target = event.target as Element
    const isEarly = performance.now() - opened < quickTap.within && target.matches('.overlay *')
    if ((repeat || isEarly) && pressedBy[key] && target.matches(pressedBy[key])) event.preventDefault()
  },
  { capture: true },
)
