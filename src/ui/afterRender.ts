/** Resolves shortly after the page has rendered. For background work, which would delay a first touch. */
export const afterRender = (): Promise<void> =>
  new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve, 100)))
