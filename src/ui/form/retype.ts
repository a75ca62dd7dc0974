/**
 * Changes what was typed before the page hears of it, each letter by itself: the cursor stays between the same ones. Tells whether
 * there was anything to change.
 */
export function retype(field: HTMLInputElement | HTMLTextAreaElement, change: (text: string) => string): boolean {
  const { value, selectionStart } = field
  const changed = change(value)
  if (changed === value) return false
  field.value = changed
  const cursor = change(value.slice(0, selectionStart!)).length
  field.setSelectionRange(cursor, cursor)
  return true
}
