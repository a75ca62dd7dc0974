/** A description travels and is stored encoded like a part of an address. */
export const storedText = encodeURIComponent

/** The HTML of a stored description; what was never encoded is shown as it is. */
export function htmlOf(stored: string): string {
  try {
    return decodeURIComponent(stored)
  } catch {
    return stored
  }
}
