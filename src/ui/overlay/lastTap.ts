// Drops ghost taps: those meant for what was there before something opened or was uncovered. How long taps are ignored:
//
//   It appeared           Where the last tap was                                  Elsewhere
//   because of that tap   0.4 s from the tap or the opening, whichever is later;  not at all
//                         a second "Back": 0.4 s from the tap
//   unprompted            the same; a message of the app: 1 s                     0.3 s
//
// A row that has taken another one's place unprompted: 0.3 s (`staleTap.ts`).
import { useBack, useOnTop, type nav } from '@/navigation/pageStack'

/** What counts as a double tap: within so many ms and px. */
export const quickTap = {
  within: 400,
  near: 24,
  /** How long, in ms, nobody can have aimed at what has just appeared. */
  unseen: 300,
  /** How long, in ms, nobody can have read an unprompted message. */
  unread: 1000,
}

/** Where the user taps. After a tap elsewhere, the next one is no double tap. */
let spot = { x: 0, y: 0 }
/** The mouse button is down. Browsers then move the focus at once, but for a finger only once it has lifted. */
let isDown = false
/** When the last touch began. A busy phone reports it late. */
let began = -Infinity
/** When the touch behind a click began. Some browsers report a wrong time. A screen reader clicks without a touch: now. */
export const beganAt = ({ pointerType }: MouseEvent & { pointerType?: string }): number =>
  pointerType === '' ? performance.now() : Math.max(began, performance.now() - 1000)
/** When the last accepted tap began, and whether it was on a "Back" button. */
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

/** Runs after the tap in progress, if any, has been handled. Callbacks keep their order. */
export function afterTap(then: () => unknown): void {
  if (isDown) waiting.push(then)
  else setTimeout(then)
}

/** Cancels a tap before anything else handles it. */
export function drop(tap: MouseEvent): void {
  tap.stopPropagation()
  tap.preventDefault()
}

let isTapped = false
/** Whether a tap is being handled, so that what happens now is the user's doing. */
export const isHandlingTap = (): boolean => isTapped
addEventListener(
  'click',
  () => {
    isTapped = true
    setTimeout(() => (isTapped = false))
  },
  { capture: true },
)

/** When something last appeared unprompted. */
let cameAt = -Infinity
/** Call when something opens or is uncovered without the user's doing. */
export const markUnprompted = (): void => void (cameAt = performance.now())
/** Until when an unprompted message counts as unread, for taps where the last one was. */
let unread = { spot, until: -Infinity }
export function markUnpromptedMessage(): void {
  markUnprompted()
  unread = { spot, until: cameAt + quickTap.unread }
}

/** `useBack` for a page that closes itself, which uncovers another one unprompted. */
export function useLeave(): typeof nav.back {
  const [onTop, back] = [useOnTop(), useBack()]
  return (...where) => {
    if (onTop()) markUnprompted()
    back(...where)
  }
}

/** When something last opened or was uncovered. */
let opened = -Infinity
/** Call when something opens or is uncovered. The result drops taps that were meant for what was there before. */
export function ghostTapFilter(): (tap: MouseEvent) => void {
  opened = performance.now()
  const [before, first, came] = [spot, heard, opened]
  // An older mark doesn't count: what opens that late is the user's doing, such as the phone's back gesture, which is no tap.
  const seen = cameAt > Math.max(first.at, came - 1000) ? came + quickTap.unseen : -Infinity
  return tap => {
    const at = beganAt(tap)
    const isBack = (tap.target as Element).closest('.way-back') !== null
    const since = isBack && first.isBack ? first.at : Math.max(first.at, came)
    const isEcho =
      at < seen || (spot === before && at < since + quickTap.within) || (spot === unread.spot && at < unread.until)
    if (isEcho && tap.detail) drop(tap)
    else heard = { at, isBack } // a key clicks without a position
  }
}

const pressedBy: Record<string, string> = {
  Enter: ':not(textarea, [contenteditable])',
  ' ': 'button, [type=checkbox], [type=radio]',
}
// A key that is held down presses once, and does nothing in an overlay that has just opened.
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
