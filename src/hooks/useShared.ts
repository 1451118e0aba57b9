import { onScopeDispose } from 'vue'

interface Entry<T> {
  users: number
  value?: Promise<T>
}

/**
 * What several open pages need is loaded once, and kept for as long as one of them is open. The result is for the setup of a
 * component; the functions that it returns can be called at any time.
 */
export function createShared<T>(load: (key: string) => Promise<T>) {
  const entries = new Map<string, Entry<T>>()

  function ask(entry: Entry<T>, key: string): Promise<T> {
    const value = load(key)
    entry.value = value
    // A failure is not kept: the next one who needs it asks again.
    value.catch(() => entry.value === value && (entry.value = undefined))
    return value
  }

  return function useShared() {
    const held = new Map<string, Entry<T>>()
    onScopeDispose(() => {
      for (const [key, entry] of held) if (--entry.users === 0) entries.delete(key)
    })

    function hold(key: string): Entry<T> {
      const entry = held.get(key) ?? entries.get(key) ?? { users: 0 }
      if (!held.has(key)) entry.users++
      held.set(key, entry)
      entries.set(key, entry)
      return entry
    }

    return {
      find(key: string): Promise<T> {
        const entry = hold(key)
        return entry.value ?? ask(entry, key)
      },
      /** What is known is out of date. */
      renew: (key: string): Promise<T> => ask(hold(key), key),
    }
  }
}
