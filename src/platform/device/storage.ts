let isClosed = false

/** Texts by key, read at once. It never throws: an app without storage forgets, but starts. */
function createStorage(open: () => Storage) {
  /** Values that the browser refused to keep (storage full or blocked). They live until the app closes. */
  const unkept = new Map<string, string>()

  function device(): Storage | undefined {
    try {
      return open()
    } catch {
      return undefined
    }
  }

  return {
    /** The stored text, or an empty text when there is none. */
    get(key: string): string {
      return unkept.get(key) ?? device()?.getItem(key) ?? ''
    },

    set(key: string, value: string) {
      if (isClosed) return
      try {
        device()!.setItem(key, value)
        unkept.delete(key)
      } catch {
        unkept.set(key, value)
        // The next start finds nothing rather than an outdated value.
        device()?.removeItem(key)
      }
    },

    remove(key: string) {
      unkept.delete(key)
      device()?.removeItem(key)
    },

    keys(): string[] {
      return [...unkept.keys(), ...Object.keys(device() ?? {})]
    },

    clear() {
      unkept.clear()
      device()?.clear()
    },
  }
}

/** All windows share it, and every later start. */
export const storage = {
  ...createStorage(() => globalThis.localStorage),

  /** For an app that is about to start anew: answers that arrive until then leave nothing behind. */
  close() {
    isClosed = true
  },

  /** Tells when another window of the app has stored a different text. */
  watch(key: string, listener: () => void) {
    window.addEventListener('storage', (event) => event.key === key && listener())
    // A page that the browser keeps while the user is elsewhere hears of nothing until it is back.
    let lastKnown = ''
    window.addEventListener('pagehide', () => (lastKnown = storage.get(key)))
    window.addEventListener('pageshow', ({ persisted }) => {
      if (persisted && storage.get(key) !== lastKnown) listener()
    })
  },
}

/** A window keeps it for itself until it closes, over reloads too. */
export const windowStorage = createStorage(() => globalThis.sessionStorage)
