import { ref } from 'vue'
import { followFingers, type Finger } from '../fingers'

/** How far a list has to be pulled, in px, to refresh. */
const enough = 60

/** On a zoomed page, a pull first brings back its top. */
const showsTop = () => !visualViewport || visualViewport.offsetTop < 1

/** The pull-to-refresh gesture. `pulled` is the distance so far. Bind `events` to what scrolls. */
export function usePull(canStart: () => boolean, onPulled: () => void) {
  const pulled = ref(0)
  let from: Finger | undefined

  const events = followFingers({
    down(fingers) {
      pulled.value = 0
      from = fingers.length === 1 && canStart() && showsTop() ? fingers[0] : undefined
    },
    move([finger], event) {
      if (!from) return
      const [right, way] = [finger!.x - from.x, finger!.y - from.y]
      if (!pulled.value && way <= Math.abs(right)) {
        if (way || right) from = undefined // scrolls the list, or swipes something in it
        return
      }
      if (event.cancelable) event.preventDefault()
      pulled.value = Math.max(0, Math.min(way / 2, 90))
    },
    up(_, taken) {
      const isEnough = pulled.value >= enough && !taken
      pulled.value = 0
      from = undefined
      if (isEnough) onPulled()
    },
  })
  return { pulled, events }
}
