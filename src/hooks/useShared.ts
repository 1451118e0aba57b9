import { onScopeDispose, shallowRef, type ShallowRef } from 'vue'

interface Entry<T> {
  users: number
  value?: Promise<T>
  latest: ShallowRef<T | undefined>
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
    value.then(
      (latest) => entry.value === value && (entry.latest.value = latest),
      // A failure is not kept: the next one who needs it asks again.
      () => entry.value === value && (entry.value = undefined),
    )
    return value
  }

  return function useShared() {
    const held = new Map<string, Entry<T>>()
    onScopeDispose(() => {
      for (const [key, entry] of held) if (--entry.users === 0) entries.delete(key)
    })

    function hold(key: string): Entry<T> {
      const entry = held.get(key) ?? entries.get(key) ?? { users: 0, latest: shallowRef() }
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
      /** What is known by now, as a reactive value. */
      latest: (key: string): T | undefined => hold(key).latest.value,
      /** What is known is out of date. */
      renew: (key: string): Promise<T> => ask(hold(key), key),
      /** All that any open page has asked for is out of date. */
      renewAll: () => Promise.all([...entries].map(([key, entry]) => entry.value && ask(entry, key))),
    }
  }
}
