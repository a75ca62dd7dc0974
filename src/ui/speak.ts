import { shallowReactive, toValue, type MaybeRefOrGetter } from 'vue'
import { afterRender } from './afterRender'

/** The latest announcements, which `NoticeHost` renders for screen readers. */
export const sayings = shallowReactive<{ id: number; text: string }[]>([])
let said = 0

/** Whether screen readers read this text anyway when the field gets the focus. */
function isSaidBy(field: Element | null, text: string): boolean {
  const id = field?.getAttribute('aria-describedby')
  return Boolean(id) && document.getElementById(id!)?.textContent === text
}

/**
 * Announces a text to screen readers once the page has rendered. A ref or getter is read only then. Doesn't repeat the last text
 * within 1 s.
 */
export async function speak(words: MaybeRefOrGetter<string | undefined>): Promise<void> {
  const before = document.activeElement
  await afterRender()
  const text = toValue(words)
  const now = document.activeElement
  if (!text || text === sayings.at(-1)?.text || (now !== before && isSaidBy(now, text))) return
  const saying = { id: said++, text }
  sayings.push(saying)
  setTimeout(() => sayings.splice(sayings.indexOf(saying), 1), 1000)
}
