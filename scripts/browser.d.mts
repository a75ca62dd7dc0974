export function findBrowser(): string
export const quietFlags: string[]
