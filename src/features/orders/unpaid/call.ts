export const dialled = (number: string): string => `tel:${number.replace(/[^\d+]/g, '')}`

const { onbeforeunload } = window
/** Browsers treat a call as leaving the app. Shortly after the tap, they would warn of unsaved input. */
export function suppressUnloadPrompt(): void {
  window.onbeforeunload = null
  setTimeout(() => (window.onbeforeunload = onbeforeunload), 500)
}
