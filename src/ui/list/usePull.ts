import { ref } from 'vue'

/** How far a list has to be pulled down, in px, before it refreshes. */
const enough = 60

/** The gesture that pulls a list down. `pulled` is how far it has come; bind `events` to what scrolls. */
export function usePull(canStart: () => boolean, onPulled: () => void) {
  const pulled = ref(0)
  let from: Touch | undefined

  function end() {
    if (pulled.value >= enough) onPulled()
    cancel()
  }
  function cancel() {
    pulled.value = 0
    from = undefined
  }
  const events = {
    touchstart({ touches }: TouchEvent) {
      from = touches.length === 1 && canStart() ? touches[0] : undefined
    },
    touchmove(event: TouchEvent) {
      if (!from) return
      const { clientX, clientY } = event.touches[0]!
      const way = clientY - from.clientY
      if (!pulled.value && way <= Math.abs(clientX - from.clientX)) {
        if (way || clientX !== from.clientX) from = undefined // scrolls the list, or swipes what is in it
        return
      }
      if (event.cancelable) event.preventDefault()
      pulled.value = Math.max(0, Math.min(way / 2, 90))
    },
    touchend: end,
    touchcancel: cancel,
  }
  return { pulled, events }
}
