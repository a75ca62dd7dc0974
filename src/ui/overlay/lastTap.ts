// Drops ghost taps, meant for what was there before. When something appears (opens or is uncovered), taps on it are ignored
//   - where the last tap was: for 0.4 s, or for 1 s on an unprompted message;
//   - everywhere: for 0.3 s, if it has appeared unprompted.
// Exception: for a second tap on "Back", the 0.4 s begin with the first tap, since a busy phone may uncover the page late.
import { watch, type WatchSource } from 'vue'
import { useBack, useOnTop, type nav } from '@/navigation/pageStack'

/** Two taps are a double tap if they are less than `within` ms and `near` px apart. */
export const tapLimits = {
  within: 400,
  near: 24,
  /** For so many ms, nobody can have aimed at what has appeared unprompted. */
  unseen: 300,
  /** For so many ms, nobody can have read an unprompted message. */
  unread: 1000,
}

/** The place of the last tap. Taps close together share this object, a tap elsewhere replaces it. */
let spot = { x: 0, y: 0 }
/** Whether a finger or mouse button is down. */
let isDown = false
/** When the last press began, even if a busy phone has reported it late. */
let began = -Infinity
/** When a click's press began. At most 1 s ago, as some browsers report a wrong time. Screen readers click without a press. */
export const beganAt = ({ pointerType }: MouseEvent & { pointerType?: string }): number =>
  pointerType === '' ? performance.now() : Math.max(began, performance.now() - 1000)
/** When the last accepted tap began, and whether it was on a "Back" button. */
let heard = { at: -Infinity, isBack: false }
const waiting: (() => unknown)[] = []

function note({ type, clientX: x, clientY: y, timeStamp }: PointerEvent) {
  isDown = type === 'pointerdown'
  if (!isDown) return waiting.splice(0).forEach(then => setTimeout(then))
  if (Math.hypot(x - spot.x, y - spot.y) >= tapLimits.near) spot = { x, y }
  began = timeStamp
}
for (const event of ['pointerdown', 'pointerup', 'pointercancel'] as const)
  addEventListener(event, note, { capture: true, passive: true })

/** Runs after the tap in progress, if any, has been handled. Callbacks keep their order. */
export function afterTap(then: () => unknown): void {
  // A field that loses the focus calls this before the click: while the mouse button is down, or after the finger has lifted.
  if (isDown) waiting.push(then)
  else setTimeout(then)
}

/** Cancels a tap before anything else handles it. */
export function drop(tap: MouseEvent): void {
  tap.stopPropagation()
  tap.preventDefault()
}

let isTapped = false
/** Whether a tap is being handled. What happens then is the user's doing. */
export const isHandlingTap = (): boolean => isTapped
addEventListener(
  'click',
  () => {
    isTapped = true
    setTimeout(() => (isTapped = false))
  },
  { capture: true },
)

/** When something last appeared unprompted, and when a message did. */
let [unpromptedAt, messageAt] = [-Infinity, -Infinity]
/** Call when something appears without the user's doing. */
export const markUnprompted = (): void => void (unpromptedAt = performance.now())
/** `markUnprompted` for a message. Taps are ignored for longer, since it takes time to read. */
export const markUnpromptedMessage = (): void => void (unpromptedAt = messageAt = performance.now())

/** `useBack` for a page that closes unprompted. */
export function useLeave(): typeof nav.back {
  const [onTop, back] = [useOnTop(), useBack()]
  return (...where) => {
    if (onTop()) markUnprompted()
    back(...where)
  }
}

/** When something last appeared. */
let opened = -Infinity
/** Call when something appears. Returns the last tap, and until when taps are ignored at its place and everywhere. */
function open() {
  opened = performance.now()
  // A mark counts for 1 s, and only until the next tap: what appears later is the user's doing.
  const isNew = (mark: number) => mark > Math.max(heard.at, opened - 1000)
  return {
    last: heard,
    lastSpot: spot,
    there: opened + (isNew(messageAt) ? tapLimits.unread : tapLimits.within),
    everywhere: isNew(unpromptedAt) ? opened + tapLimits.unseen : -Infinity,
  }
}

/** Returns a click handler that drops ghost taps on an element. `openings` must change whenever the element appears. */
export function ghostTapFilter(openings: WatchSource[]): (tap: MouseEvent) => void {
  let { last, lastSpot, there, everywhere } = open()
  watch(openings, () => ({ last, lastSpot, there, everywhere } = open()), { flush: 'sync' })
  return tap => {
    const at = beganAt(tap)
    const isBack = (tap.target as Element).closest('.way-back') !== null
    const until = isBack && last.isBack ? last.at + tapLimits.within : there
    const isGhost = at < everywhere || (spot === lastSpot && at < until)
    // `detail` is 0 for a click by key.
    if (isGhost && tap.detail) drop(tap)
    else heard = { at, isBack }
  }
}

const pressedBy: Record<string, string> = {
  Enter: ':not(textarea, [contenteditable])',
  ' ': 'button, [type=checkbox], [type=radio]',
}
// A held key presses only once. In an overlay that has just opened, keys press nothing.
addEventListener(
  'keydown',
  event => {
    const { key, repeat } = event
    const target = event.target as Element
    const isEarly = performance.now() - opened < tapLimits.within && target.matches('.overlay *')
    if ((repeat || isEarly) && pressedBy[key] && target.matches(pressedBy[key])) event.preventDefault()
  },
  { capture: true },
)
