/**
 * What a file of the app's brings. An upload leaves a file empty for a moment; a browser takes that for loaded, and never asks
 * for it again. Here it fails like one that is missing, and whoever hears of those hears of it.
 */
export function unlessEmpty<T>(part: T | undefined): T {
  if (part !== undefined) return part
  const payload = new Error('The file came empty.')
  dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
  throw payload
}
