/** Values that the browser refused to keep (storage full or blocked). They live until the app closes. */
const unkept = new Map<string, string>()

function device(): Storage | undefined {
  try {
    return globalThis.localStorage
  } catch {
    return undefined
  }
}

let isClosed = false

/** Device storage: texts by key, read at once. It never throws: an app without storage forgets, but starts. */
export const storage = {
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

  clear() {
    unkept.clear()
    device()?.clear()
  },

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

/** Texts that a window keeps for itself until it closes, over reloads too. The device's storage belongs to all windows. */
export const windowStorage = {
  get(key: string): string {
    try {
      return sessionStorage.getItem(key) ?? ''
    } catch {
      return ''
    }
  },

  set(key: string, value: string) {
    if (isClosed) return
    try {
      sessionStorage.setItem(key, value)
    } catch {
      // Without it, a reload goes on with what all windows share.
    }
  },

  remove(key: string) {
    try {
      sessionStorage.removeItem(key)
    } catch {
      // Then there is nothing to forget.
    }
  },

  clear() {
    try {
      sessionStorage.clear()
    } catch {
      // Then there is nothing to forget.
    }
  },
}
