/** Resolves shortly after the page has rendered, so that a first touch isn't delayed. For background work. */
export const afterRender = (): Promise<void> =>
  new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve, 100)))
