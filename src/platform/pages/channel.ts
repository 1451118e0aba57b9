type Listener = (payload: never) => void

/** One end of the line between a page and the page that opened it. */
export interface ChannelEnd<Sent extends object = object, Heard extends object = object> {
  emit<Event extends keyof Sent & string>(event: Event, payload: Sent[Event]): void
  /** What was sent before anybody listened is delivered to the first listener. */
  on<Event extends keyof Heard & string>(event: Event, listener: (payload: Heard[Event]) => void): () => void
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

  function send(event: string, payload: unknown) {
    const hearing = listeners.get(event)
    if (hearing?.size) for (const listener of [...hearing]) listener(payload as never)
    else waiting.set(event, [...(waiting.get(event) ?? []), payload])
  }

  function listen(event: string, listener: Listener) {
    const hearing = listeners.get(event) ?? new Set()
    listeners.set(event, hearing.add(listener))
    const early = waiting.get(event) ?? []
    waiting.delete(event)
    for (const payload of early) listener(payload as never)
    return () => void hearing.delete(listener)
  }

  return { send, listen }
}
