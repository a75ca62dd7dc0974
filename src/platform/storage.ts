export interface Entry<T> {
  /** Undefined when nothing is stored, or nothing that can be read. */
  read(): T | undefined
  write(value: T): void
  remove(): void
}

/** One entry of the phone's local storage; its value keeps its type. */
export const stored = <T>(key: string): Entry<T> => ({
  read() {
    try {
      const text = localStorage.getItem(key)
      return text === null ? undefined : (JSON.parse(text) as T)
    } catch {
      return undefined
    }
  },
  write(value) {
    try {
      localStorage.setItem(key, JSON.stringify(value))
    } catch {
      // A full or forbidden storage leaves the previous value; nobody waits for the outcome.
    }
  },
  remove() {
    try {
      localStorage.removeItem(key)
    } catch {
      // As above.
    }
  },
})

const remembered: Record<string, string> = {}
/** What one tab remembers through a reload; where the phone allows no storage, or has no room, until then. */
export const tabMemory = {
  read(key: string): string | undefined {
    try {
      return remembered[key] ?? sessionStorage.getItem(key) ?? undefined
    } catch {
      return remembered[key]
    }
  },
  write(key: string, value: string | number) {
    remembered[key] = String(value)
    try {
      sessionStorage.setItem(key, String(value))
    } catch {
      // Then until the reload.
    }
  },
}
