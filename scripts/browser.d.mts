/**
 * Types the launch flags and the browser lookup, which throws when none is found.
 */
export function findBrowser(wanted?: { forTests?: boolean }): string
export const quietFlags: string[]
