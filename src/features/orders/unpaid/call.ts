export const dialled = (number: string): string => `tel:${number.replace(/[^\d+]/g, '')}`

const { onbeforeunload } = window
/** A browser takes a call for leaving the page, a moment after the tap, and would ask about what was typed elsewhere. */
export function leavesNothing(): void {
  window.onbeforeunload = null
  setTimeout(() => (window.onbeforeunload = onbeforeunload), 500)
}
