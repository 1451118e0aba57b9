declare global {
  interface Window {
    /** The scripts that were asked for, by address. */
    scripts?: Map<string, Promise<void>>
  }
}

/** The server is there, the script isn't: a newer app has taken this one's place. */
export class OutdatedApp extends Error {}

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

async function fetchWhole(address: string): Promise<void> {
  const answer = await fetch(address)
  if (answer.status === 404) throw new OutdatedApp(address)
  if (!answer.ok) throw new Error(`${address}: ${answer.status}`)
  await answer.arrayBuffer()
}

/** The build has each late import go through this, with the files that the imported part consists of. */
export async function loadPart<Part>(load: () => Promise<Part>, files: string[] = []): Promise<Part> {
  await Promise.all(files.map((file) => fetchScript(import.meta.env.BASE_URL + file)))
  return load()
}
