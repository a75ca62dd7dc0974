import { shallowRef } from 'vue'

/** Whether the user has zoomed the page. Maps and pictures then ignore two fingers, so that he can zoom out again. */
export const isPageZoomed = shallowRef(false)
const measure = () => (isPageZoomed.value = (visualViewport?.scale ?? 1) > 1)
visualViewport?.addEventListener('resize', measure)
measure()

/** The position of a finger, or of the mouse while its button is down. */
export interface Finger {
  x: number
  y: number
}

/** Callbacks for the fingers on an element. */
export interface Gesture {
  /** A finger has touched the element. Receives all fingers on it. */
  down: (fingers: Finger[], event: Event) => void
  move?: (fingers: Finger[], event: Event) => void
  /** A finger has lifted. Receives the remaining fingers. `taken`: the phone has cancelled the gesture, as for a call. */
  up: (fingers: Finger[], taken: boolean) => void
}

const placeOf = ({ clientX, clientY }: Touch | PointerEvent): Finger => ({ x: clientX, y: clientY })

/** The centre of several fingers, and how far they are spread. */
export interface Grasp extends Finger {
  span: number
}
export function graspOf(fingers: readonly Finger[]): Grasp {
  const mean = (numbers: number[]) => numbers.reduce((sum, one) => sum + one, 0) / numbers.length
  const [x, y] = [mean(fingers.map(one => one.x)), mean(fingers.map(one => one.y))]
  return { x, y, span: mean(fingers.map(one => Math.hypot(one.x - x, one.y - y))) || 1 }
}

/**
 * Touch handlers for an element. If a touched child is removed, browsers send the finger's events only to that child. The handlers
 * still receive them.
 */
export function followFingers({ down, move, up }: Gesture) {
  const fingers = new Map<number, Finger>()
  const all = () => [...fingers.values()]
  const known = ({ changedTouches }: TouchEvent) => [...changedTouches].filter(touch => fingers.has(touch.identifier))

  function touchmove(event: TouchEvent) {
    const moved = known(event)
    for (const touch of moved) fingers.set(touch.identifier, placeOf(touch))
    if (moved.length) move?.(all(), event)
  }
  function lift(event: TouchEvent) {
    const lifted = known(event)
    for (const touch of lifted) fingers.delete(touch.identifier)
    if (lifted.length) up(all(), event.type === 'touchcancel')
  }
  const onceGone = (then: (event: TouchEvent) => void) => (event: Event) =>
    (event.currentTarget as Element).isConnected || then(event as TouchEvent)
  const [moveOfGone, liftOfGone] = [onceGone(touchmove), onceGone(lift)]

  return {
    touchstart(event: TouchEvent) {
      const present = [...event.touches].map(touch => touch.identifier)
      for (const id of fingers.keys()) if (!present.includes(id)) fingers.delete(id) // its end was never reported
      for (const touch of event.changedTouches) fingers.set(touch.identifier, placeOf(touch))
      event.target!.addEventListener('touchmove', moveOfGone, { passive: true })
      event.target!.addEventListener('touchend', liftOfGone)
      event.target!.addEventListener('touchcancel', liftOfGone)
      down(all(), event)
    },
    touchmove,
    touchend: lift,
    touchcancel: lift,
  }
}

/** Reports a pressed mouse as a finger. Bind it beside `followFingers`. */
export function followMouse({ down, move, up }: Gesture) {
  const events = ['pointermove', 'pointerup', 'pointercancel'] as const
  /** Listens on the window, since the mouse may leave the element. */
  function follow(event: PointerEvent) {
    if (event.type === 'pointermove' && event.buttons & 1) return move?.([placeOf(event)], event)
    for (const type of events) removeEventListener(type, follow)
    up([], event.type === 'pointercancel')
  }
  return {
    pointerdown(event: PointerEvent) {
      if (event.pointerType !== 'mouse' || event.button) return
      for (const type of events) addEventListener(type, follow)
      down([placeOf(event)], event)
    },
  }
}
