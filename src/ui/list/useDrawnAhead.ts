import { computed, onBeforeUnmount, ref, watch } from 'vue'

const shortList = 100
const trial = 30
const step = 2

/**
 * How many rows of a list are drawn although nobody has scrolled to them, a few whenever the phone has nothing else to do. A
 * short list is drawn whole and then scrolls without any work. Of a long one some rows are drawn once: the browser has
 * compiled by then what draws a row.
 */
export function useDrawnAhead(length: () => number) {
  const drawn = ref(0)
  let isTried = false
  let waiting = 0

  function next(): number {
    isTried ||= drawn.value >= trial
    const wanted = length() <= shortList ? length() : isTried ? 0 : trial
    return drawn.value + Math.min(Math.max(wanted - drawn.value, -step), step)
  }
  function draw(idle: IdleDeadline) {
    // Between the frames of a movement there is no time for it.
    if (idle.timeRemaining() < 20) wait()
    else drawn.value = next()
  }
  const wait = () => void (waiting = requestIdleCallback(draw))

  // Safari has no idle moments to offer.
  if ('requestIdleCallback' in window) {
    watch(
      [length, drawn],
      () => {
        cancelIdleCallback(waiting)
        if (next() !== drawn.value) wait()
      },
      { immediate: true },
    )
    onBeforeUnmount(() => cancelIdleCallback(waiting))
  }
  return computed(() => Math.min(drawn.value, length()))
}
