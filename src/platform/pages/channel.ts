type Listener = (payload: never) => void

/** One end of the line between a page and the page that opened it. */
export interface ChannelEnd {
  emit(event: string, payload?: unknown): void
  /** What was sent before anybody listened is delivered to the first listener. */
  on<T>(event: string, listener: (payload: T) => void): () => void
}

/** Two ends: what one emits, the other hears. */
export function createChannel(): { opener: ChannelEnd; opened: ChannelEnd } {
  const toOpened = createLine()
  const toOpener = createLine()
  return {
    opener: { emit: toOpened.send, on: toOpener.listen },
    opened: { emit: toOpener.send, on: toOpened.listen },
  }
}

function createLine() {
  const listeners = new Map<string, Set<Listener>>()
  const waiting = new Map<string, unknown[]>()

  function send(event: string, payload?: unknown) {
    const hearing = listeners.get(event)
    if (hearing?.size) for (const listener of [...hearing]) listener(payload as never)
    else waiting.set(event, [...(waiting.get(event) ?? []), payload])
  }

  function listen<T>(event: string, listener: (payload: T) => void) {
    const hearing = listeners.get(event) ?? new Set()
    listeners.set(event, hearing.add(listener as Listener))
    const early = waiting.get(event) ?? []
    waiting.delete(event)
    for (const payload of early) listener(payload as T)
    return () => void hearing.delete(listener as Listener)
  }

  return { send, listen }
}
