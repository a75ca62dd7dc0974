// Who hears a tap, after something has opened or was uncovered:
//
//   It came                        A tap where the last one was                 Elsewhere
//   since he had tapped for it     0.4 s after that tap and after it came;      at once
//                                  "Back" on the next page: after that tap
//   by itself                      the same; words of the app's: after 1 s      after 0.3 s
//
// A row that has come by itself to where another one stood: after 0.3 s (`RowWindow.vue`).
import { useBack, useOnTop, type nav } from '@/navigation/pageStack'

/** What counts as the second of two quick taps: so soon after the first, in ms, and so near, in px. */
export const quickTap = {
  within: 400,
  near: 24,
  /** So long nobody has aimed at what has just come. */
  unseen: 300,
  /** So long nobody has read what the app says by itself. */
  unread: 1000,
}

/** Where the user taps. Whoever touches another place in between means each tap. */
let spot = { x: 0, y: 0 }
/** The mouse's button is down: a browser takes the focus away then already, but only once a finger has left the screen. */
let isDown = false
/** When a finger last came down: a busy phone tells of it later. */
let began = -Infinity
/** Some browsers are wrong about the time. Who has the screen read to him taps without a finger, and so now. */
export const beganAt = ({ pointerType }: MouseEvent & { pointerType?: string }): number =>
  pointerType === '' ? performance.now() : Math.max(began, performance.now() - 1000)
/** When the last one did that was heard, and whether it meant the way back, as another one there does. */
let heard = { at: -Infinity, isBack: false }
const waiting: (() => unknown)[] = []

function note({ type, clientX: x, clientY: y, timeStamp }: PointerEvent) {
  isDown = type === 'pointerdown'
  if (!isDown) return waiting.splice(0).forEach(then => setTimeout(then))
  if (Math.hypot(x - spot.x, y - spot.y) >= quickTap.near) spot = { x, y }
  began = timeStamp
}
for (const event of ['pointerdown', 'pointerup', 'pointercancel'] as const)
  addEventListener(event, note, { capture: true, passive: true })

/** Runs once the tap that may be under way has reached what was touched; what waits for the same tap runs in its order. */
export function afterTap(then: () => unknown): void {
  if (isDown) waiting.push(then)
  else setTimeout(then)
}

/** Whoever else would hear this tap doesn't. */
export function drop(tap: MouseEvent): void {
  tap.stopPropagation()
  tap.preventDefault()
}

let isTapped = false
/** Whether what happens now is the user's own doing: he is being heard. */
export const isOwn = (): boolean => isTapped
addEventListener(
  'click',
  () => {
    isTapped = true
    setTimeout(() => (isTapped = false))
  },
  { capture: true },
)

/** When something has come that the last tap wasn't for. */
let cameAt = -Infinity
/** What opens or is uncovered now does so by itself. */
export const comesByItself = (): void => void (cameAt = performance.now())
/** Until when the words that the app says by itself are unread, for taps where the last one was. */
let unread = { spot, until: -Infinity }
export function saysByItself(): void {
  comesByItself()
  unread = { spot, until: cameAt + quickTap.unread }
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
  const [before, first, came] = [spot, heard, opened]
  // What opens long after that is the user's own doing, such as the phone's way back, which is no tap.
  const seen = cameAt > Math.max(first.at, came - 1000) ? came + quickTap.unseen : -Infinity
  return tap => {
    const at = beganAt(tap)
    const isBack = (tap.target as Element).closest('.way-back') !== null
    const since = isBack && first.isBack ? first.at : Math.max(first.at, came)
    const isEcho =
      at < seen || (spot === before && at < since + quickTap.within) || (spot === unread.spot && at < unread.until)
    if (isEcho && tap.detail) drop(tap)
    else heard = { at, isBack } // a key makes a tap without a place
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
