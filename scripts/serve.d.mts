export function serveApp(
  settings?: Record<string, string>,
  ...flags: string[]
): Promise<{ address: string; addresses: string[]; folder: string; stop: (signal?: NodeJS.Signals) => void }>
