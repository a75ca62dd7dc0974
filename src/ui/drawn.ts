/** Until the page shows and has had a moment for a first touch: for work that nobody waits for. */
export const drawn = (): Promise<void> => new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve, 100)))
