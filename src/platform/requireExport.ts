/**
 * Returns an export of a script that was loaded on demand. Throws if it is missing, since the script came empty: it was being
 * uploaded to the server. The browser counts such a script as loaded, and never requests it again.
 */
export function requireExport<T>(part: T | undefined): T {
  if (part !== undefined) return part
  const payload = new Error('The file came empty.')
  dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
  throw payload
}
