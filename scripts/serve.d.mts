export function serveApp(
  settings?: Record<string, string>,
): Promise<{ address: string; folder: string; stop: () => void }>
