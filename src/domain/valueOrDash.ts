// Alone in its file, since the sign-in page loads it.

/** Formats a value from the server. A missing one, or "0000-00-00", becomes a dash. */
export const valueOrDash = (value: unknown): string =>
  value === null || value === undefined || Number.isNaN(value) || /^(0000-00-00.*)?$/.test(String(value))
    ? '–'
    : String(value)
