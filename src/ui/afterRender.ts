/** Resolves shortly after the page has rendered. Background work that waits for this doesn't delay a first touch. */
export const afterRender = (): Promise<void> =>
  new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve, 100)))
