import { findRoute, openPage, windowStorage, type PageAddress } from '@/platform'

const key = 'awaitedPage'

/** What one member shared with another opens as soon as that one is signed in and inside an organization. */
export function awaitPage(address: string) {
  if (findRoute(address)?.path.startsWith('pages/share/')) windowStorage.set(key, address)
}

export function openAwaitedPage() {
  const address = windowStorage.get(key)
  if (!address) return
  windowStorage.set(key, '')
  openPage(address as PageAddress)
}
