/** Corrects the text of a field, and keeps the cursor in place. Returns whether the text has changed. */
export function retype(field: HTMLInputElement | HTMLTextAreaElement, change: (text: string) => string): boolean {
  const { value, selectionStart } = field
  const changed = change(value)
  if (changed === value) return false
  field.value = changed
  const cursor = change(value.slice(0, selectionStart!)).length
  field.setSelectionRange(cursor, cursor)
  return true
}
