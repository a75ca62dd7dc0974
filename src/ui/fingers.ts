import { shallowRef } from 'vue'

/** Two fingers have made the page larger. Until they have made it smaller again, that is what they do wherever they are. */
export const isPageLarger = shallowRef(false)
const measure = () => (isPageLarger.value = (visualViewport?.scale ?? 1) > 1)
visualViewport?.addEventListener('resize', measure)
measure()

/** Where a finger is on the screen, or the mouse while its button is down. */
export interface Finger {
  x: number
  y: number
}

/** What a gesture hears of the fingers that touch an element. */
export interface Gesture {
  /** One more is down: these are. */
  down: (fingers: Finger[], event: Event) => void
  move?: (fingers: Finger[], event: Event) => void
  /** One has left; these stay. Nothing is meant by it when the phone has `taken` it, such as for a call. */
  up: (fingers: Finger[], taken: boolean) => void
}

const placeOf = ({ clientX, clientY }: Touch | PointerEvent): Finger => ({ x: clientX, y: clientY })

/** Fingers as one: the middle between them, and how wide they are spread. */
export interface Grasp extends Finger {
  span: number
}
export function graspOf(fingers: readonly Finger[]): Grasp {
  const mean = (numbers: number[]) => numbers.reduce((sum, one) => sum + one, 0) / numbers.length
  const [x, y] = [mean(fingers.map(one => one.x)), mean(fingers.map(one => one.y))]
  return { x, y, span: mean(fingers.map(one => Math.hypot(one.x - x, one.y - y))) || 1 }
}

/**
 * Follows each finger that touches what these events are bound to, wherever the part goes that it has touched: once that is no
 * longer in the page, the browser tells it alone how the touch goes on and ends.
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
      for (const id of fingers.keys()) if (!present.includes(id)) fingers.delete(id) // nobody has told of its end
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

/** A pressed mouse as a finger, for what is dragged on a computer, too. Bind it beside `followFingers`. */
export function followMouse({ down, move, up }: Gesture) {
  const events = ['pointermove', 'pointerup', 'pointercancel'] as const
  /** Wherever the mouse goes: it may leave the element before it is heard there. */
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
