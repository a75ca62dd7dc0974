import { shallowReactive, toValue, type MaybeRefOrGetter } from 'vue'
import { drawn } from './drawn'

/** What was just said; `NoticeHost` holds the one place that is listened to. */
export const sayings = shallowReactive<{ id: number; text: string }[]>([])
let said = 0

/** What a field says of itself is heard as it gets the focus. */
function isSaidBy(field: Element | null, text: string): boolean {
  const id = field?.getAttribute('aria-describedby')
  return Boolean(id) && document.getElementById(id!)?.textContent === text
}

/**
 * Tells who listens to the screen what others see changing on it. It is said after a moment: of a text that is given by a function,
 * what it is by then, if there still is one. What two places say at once is said once.
 */
export async function speak(words: MaybeRefOrGetter<string | undefined>): Promise<void> {
  const before = document.activeElement
  await drawn()
  const text = toValue(words)
  const now = document.activeElement
  if (!text || text === sayings.at(-1)?.text || (now !== before && isSaidBy(now, text))) return
  const saying = { id: said++, text }
  sayings.push(saying)
  setTimeout(() => sayings.splice(sayings.indexOf(saying), 1), 1000)
}
