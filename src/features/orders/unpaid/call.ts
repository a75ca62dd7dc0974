export const dialled = (number: string): string => `tel:${number.replace(/[^\d+]/g, '')}`

const { onbeforeunload } = window
/** Shortly after the tap, browsers treat a call as leaving the app, and would warn of unsaved input. */
export function suppressUnloadPrompt(): void {
  window.onbeforeunload = null
  setTimeout(() => (window.onbeforeunload = onbeforeunload), 500)
}
