export interface Entry<T> {
  /** Undefined if nothing readable is stored. */
  read(): T | undefined
  write(value: T): void
  remove(): void
}

/** An entry of the phone's local storage, stored as JSON. */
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
      // A full storage keeps the previous value, a forbidden one has none.
    }
  },
  remove() {
    try {
      localStorage.removeItem(key)
    } catch {
      // A forbidden storage has no entries.
    }
  },
})

const remembered: Record<string, string> = {}
/** Values of a browser tab. They survive reloads, unless the phone's storage is full or forbidden. */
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
      // `remembered` keeps the value until the reload.
    }
  },
}
