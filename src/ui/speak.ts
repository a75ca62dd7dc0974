import { shallowReactive, toValue, type MaybeRefOrGetter } from 'vue'
import { drawn } from './drawn'

/** What was just said; `NoticeHost` holds the one place that is listened to. */
export const sayings = shallowReactive<{ id: number; text: string }[]>([])
let said = 0

/** What the field with the focus says of itself is heard already. */
const isHeard = (text: string) => {
  const id = document.activeElement?.getAttribute('aria-describedby')
  return Boolean(id) && document.getElementById(id!)?.textContent === text
}

/**
 * Tells who listens to the screen what others see changing on it. It is said after a moment: of a text that is given by a function,
 * what it is by then, if there still is one.
 */
export async function speak(words: MaybeRefOrGetter<string | undefined>): Promise<void> {
  await drawn()
  const text = toValue(words)
  if (!text || isHeard(text)) return
  const saying = { id: said++, text }
  sayings.push(saying)
  setTimeout(() => sayings.splice(sayings.indexOf(saying), 1), 3000)
}
