/** Resolves shortly after the page has rendered. Background work that starts earlier would delay the page and a first touch. */
export const afterRender = (): Promise<void> =>
  new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve, 100)))
