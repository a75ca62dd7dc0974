import { computed, onBeforeUnmount, ref, watch } from 'vue'

/** Longer lists are drawn only near the screen. */
const shortList = 100
const step = 2

/**
 * How many rows of a list are drawn although nobody has scrolled to them. A short one is drawn whole, a little whenever the
 * phone has nothing else to do: then it scrolls without any work.
 */
export function useDrawnAhead(length: () => number) {
  const drawn = ref(0)
  let waiting = 0

  function draw(idle: IdleDeadline) {
    // Between the frames of a movement there is no time for it.
    if (idle.timeRemaining() < 20) wait()
    else drawn.value += step
  }
  const wait = () => void (waiting = requestIdleCallback(draw))

  const isShort = computed(() => length() <= shortList)
  // Safari has no idle moments to offer.
  if ('requestIdleCallback' in window) {
    const isWanted = () => isShort.value && drawn.value < length()
    watch([isWanted, drawn], ([wanted]) => wanted && wait(), { immediate: true })
    onBeforeUnmount(() => cancelIdleCallback(waiting))
  }
  return computed(() => (isShort.value ? Math.min(drawn.value, length()) : 0))
}
