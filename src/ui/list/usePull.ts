import { ref } from 'vue'
import { followFingers, type Finger } from '../fingers'

/** The indicator's height from which a pull refreshes, in px. The finger moves twice as far. */
const enough = 60

/** Whether the page's top is visible. If the user has zoomed in, a pull may just scroll there. */
const showsTop = () => !visualViewport || visualViewport.offsetTop < 1

/** The pull-to-refresh gesture. `pulled` is the height of the indicator. Bind `events` to the scrolling element. */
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
      const [right, down] = [finger!.x - from.x, finger!.y - from.y]
      if (!pulled.value && down <= Math.abs(right)) {
        if (down || right) from = undefined // scrolls the list, or swipes something in it
        return
      }
      if (event.cancelable) event.preventDefault()
      pulled.value = Math.max(0, Math.min(down / 2, 90))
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
