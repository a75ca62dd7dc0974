/**
 * Returns an export of a script that was loaded on demand. Throws if it is missing: the script came empty, because a deployment
 * was just uploading it. The browser counts such a script as loaded, and never requests it again.
 */
export function requireExport<T>(part: T | undefined): T {
  if (part !== undefined) return part
  const payload = new Error('The file came empty.')
  // As Vite does if a script fails to load.
  dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
  throw payload
}
