/** Where the browser keeps nothing, a file is there until the app closes. */
const unkept = new Map<string, Blob>()

const openStore = () => globalThis.caches?.open('downloads').catch(() => undefined)

const addressOf = (name: string) => `/${encodeURIComponent(name)}`

/** Files that the user has downloaded in the app. They survive a restart. */
export const downloads = {
  async find(name: string): Promise<Blob | undefined> {
    const kept = await (await openStore())?.match(addressOf(name))
    return unkept.get(name) ?? kept?.blob()
  },

  async keep(name: string, content: Blob) {
    try {
      const store = await openStore()
      await store!.put(addressOf(name), new Response(content))
    } catch {
      // The phone is full, or has no place for files.
      unkept.set(name, content)
    }
  },

  async clear() {
    unkept.clear()
    await globalThis.caches?.delete('downloads')
  },
}
