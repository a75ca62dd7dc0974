import { computed, onBeforeUnmount, ref, watch } from 'vue'

// Numbers of rows.
const shortList = 100
const trial = 30
const step = 2

/**
 * How many rows to render ahead of scrolling, a few at a time while the phone is idle. A short list is rendered completely, and
 * then scrolls without any work. In a long list, the first rows are rendered and removed again: the browser has then compiled the
 * code before the user scrolls.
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
