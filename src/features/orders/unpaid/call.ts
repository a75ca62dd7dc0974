export const dialled = (number: string): string => `tel:${number.replace(/[^\d+]/g, '')}`

const { onbeforeunload } = window
/** Browsers treat a call as leaving the page, a moment after the tap, and would warn about unsaved input on any page. */
export function suppressUnloadPrompt(): void {
  window.onbeforeunload = null
  setTimeout(() => (window.onbeforeunload = onbeforeunload), 500)
}
