/**
 * Returns an export of a file that was loaded on demand. A file is empty for a moment while it is being uploaded. The browser
 * counts it as loaded, and never requests it again. So it fails here like a missing file.
 */
export function requireExport<T>(part: T | undefined): T {
  if (part !== undefined) return part
  const payload = new Error('The file came empty.')
  dispatchEvent(Object.assign(new Event('vite:preloadError'), { payload }))
  throw payload
}
