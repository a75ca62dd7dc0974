import { computed, onBeforeUnmount, ref, watch } from 'vue'

// Numbers of rows.
const shortList = 100
const trial = 30
const step = 2

/**
 * How many rows to render before the user scrolls to them. Grows while the phone is idle, to all rows of a short list. Of a long
 * one, the first rows are rendered and removed again, only to make the browser compile the code.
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
    // An animation may be running, which rendering would disturb.
    if (idle.timeRemaining() < 20) wait()
    else drawn.value = next()
  }
  const wait = () => void (waiting = requestIdleCallback(draw))

  // Safari has no idle callbacks.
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
