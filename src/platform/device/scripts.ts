import { scriptEnd } from './scriptEnd'

declare global {
  interface Window {
    /** The scripts that were asked for, by address. */
    scripts?: Map<string, Promise<void>>
  }
}

/** In milliseconds. Left alone, some browsers wait five minutes for an answer that got lost. */
const longestSilence = 60_000

/** The line broke. The user is told, and can try again: nobody has to mend anything. */
export class LostScript extends Error {}

/** The server is there, the script isn't: a newer app has taken this one's place. */
export class OutdatedApp extends LostScript {}

/**
 * Browsers never ask again for a script that once failed to arrive, some not even after a reload. So each one is fetched as
 * mere data first, which can be tried again, and runs from the browser's store once it is there.
 */
export function fetchScript(address: string): Promise<void> {
  const scripts = (window.scripts ??= new Map())
  let arrival = scripts.get(address)
  if (!arrival) {
    arrival = fetchWhole(address)
    scripts.set(address, arrival)
    arrival.catch(() => scripts.delete(address))
  }
  return arrival
}

async function fetchWhole(address: string, cache?: RequestCache): Promise<void> {
  const patience = new AbortController()
  const giveUp = setTimeout(() => patience.abort(), longestSilence)
  const answer = await fetch(address, { cache, signal: patience.signal }).finally(() => clearTimeout(giveUp))
  if (answer.status === 404) throw new OutdatedApp(address)
  if (!answer.ok) throw new Error(`${address}: ${answer.status}`)
  const content = await answer.arrayBuffer()
  if (!address.endsWith('.js') || isWhole(content)) return
  if (cache === 'reload') throw new Error(`${address} was cut on its way`)
  // Browsers store what was cut, too.
  await fetchWhole(address, 'reload')
}

const isWhole = (script: ArrayBuffer) =>
  new TextDecoder().decode(script.slice(-scriptEnd.length)) === scriptEnd

/** The build has each late import go through this, with the files that the imported part consists of. */
export async function loadPart<Part>(load: () => Promise<Part>, files: string[] = []): Promise<Part> {
  try {
    await Promise.all(files.map((file) => fetchScript(import.meta.env.BASE_URL + file)))
  } catch (error) {
    throw error instanceof LostScript ? error : new LostScript(String(error))
  }
  return load()
}
