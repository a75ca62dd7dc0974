/**
 * Returns an export of a script that was loaded on demand. Throws if the export is missing: a script that loads while a
 * new version is being uploaded may be empty. The browser counts it as loaded, and never requests it again.
 */
export function requireExport<T>(part: T | undefined): T {
  if (part !== undefined) return part
  const payload = new Error('The file came empty.')
  // Vite sends this event if a script fails to load.
  dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
  throw payload
}
