/** A value in the browser's local storage, or in another, under a key of its own. */
export interface Stored<T> {
  /** Undefined when nothing readable is stored. */
  load(): T | undefined
  /** A write that the browser refuses leaves the stored value as it was. */
  save(value: T): void
  purge(): void
}

function storedAs<T>(
  key: string,
  read: (text: string) => T,
  write: (value: T) => string,
  area = () => localStorage,
): Stored<T> {
  return {
    load() {
      try {
        const text = area().getItem(key)
        return text === null ? undefined : read(text)
      } catch {
        return undefined
      }
    },
    save(value) {
      try {
        area().setItem(key, write(value))
      } catch {
        // Full or switched off: the page goes on with the value in memory.
      }
    },
    purge() {
      try {
        area().removeItem(key)
      } catch {
        // Switched off: nothing is stored.
      }
    },
  }
}

/** Kept as JSON text. */
export const stored = <T>(key: string, area?: () => Storage): Stored<T> =>
  storedAs<T>(key, (text) => JSON.parse(text) as T, JSON.stringify, area)

/** Kept as it is. */
export const storedText = (key: string): Stored<string> => storedAs(key, String, String)
