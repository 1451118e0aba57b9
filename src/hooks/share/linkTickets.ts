import { storage } from '@/platform'

const key = 'passwordRequired'

/** The link whose code was accepted last on this phone, with the server's word for it. */
interface Accepted {
  shareId: string
  ticket: string
}

export function keepTicket(accepted: Accepted) {
  storage.set(key, JSON.stringify(accepted))
}

/** What a request carries that asks for something behind a link's code. */
export function ticketFor(shareId: string): Record<string, string> {
  const accepted = readTicket()
  return accepted?.shareId === shareId ? { 'share-ticket': accepted.ticket } : {}
}

function readTicket(): (Partial<Accepted> & { ticket: string }) | undefined {
  try {
    const kept = JSON.parse(storage.get(key) || 'null')
    return typeof kept?.ticket === 'string' ? kept : undefined
  } catch {
    // An older version kept the id alone. That opens nothing.
    return undefined
  }
}
