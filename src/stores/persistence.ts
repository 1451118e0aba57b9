import { isPlainObject } from 'es-toolkit'
import type { StoreGeneric } from 'pinia'
import { createPersistedState } from 'pinia-plugin-persistedstate'
import { storage } from '@/platform'

let isReading = false

/** Storage can hold anything: the state of an older version, or half of one. What doesn't fit falls back to its default. */
export const persistence = createPersistedState({
  auto: true,
  key: (id) => `store.${id}`,
  storage: { getItem: storage.get, setItem: (key, text) => isReading || storage.set(key, text) },
  afterHydrate({ store, options }) {
    const defaults = options.state?.() ?? {}
    store.$patch((state) => Object.assign(state, fit(state, defaults)))
  },
})

/** Takes over what another window has stored, in place of all that this one knew. It leaves the storage as it is. */
export function readAnew(store: StoreGeneric) {
  isReading = true
  store.$reset()
  store.$hydrate()
  isReading = false
}

function fit(value: unknown, byDefault: unknown): unknown {
  if (byDefault === null || byDefault === undefined) return value
  if (Array.isArray(byDefault)) return Array.isArray(value) ? value.filter(isPlainObject) : byDefault
  if (!isPlainObject(byDefault)) return typeof value === typeof byDefault ? value : byDefault
  if (!isPlainObject(value)) return byDefault
  const entries = Object.entries(byDefault).map(([name, own]) => [name, fit(value[name], own)])
  return { ...value, ...Object.fromEntries(entries) }
}
