/** Descriptions are sent and stored URI-encoded. */
export const storedText = encodeURIComponent

/** The HTML of a stored description, encoded or not. */
export function htmlOf(stored: string): string {
  try {
    return decodeURIComponent(stored)
  } catch {
    return stored
  }
}
