import { onBeforeUnmount, ref } from 'vue'

/** How many pixels of the page the phone's keyboard covers. */
export function useKeyboard() {
  const covered = ref(0)
  const view = window.visualViewport
  function measure() {
    covered.value = view ? Math.max(0, Math.round(window.innerHeight - view.height * view.scale - view.offsetTop)) : 0
  }
  for (const event of ['resize', 'scroll']) view?.addEventListener(event, measure)
  onBeforeUnmount(() => {
    for (const event of ['resize', 'scroll']) view?.removeEventListener(event, measure)
  })
  return covered
}
