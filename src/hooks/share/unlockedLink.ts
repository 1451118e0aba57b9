import type { LinkAnswer } from '@/api/types/shares'
import { storage } from '@/platform'

/** The link whose code was accepted last on this phone. The code itself is kept nowhere. */
const linkKey = 'passwordRequired'
/** What the platform said then, and may not say again without the code. */
const placeKey = 'unlockedPlace'

type UnlockedPlace = Pick<LinkAnswer, 'worksheetId' | 'viewId' | 'recordId'>

export function keepUnlocked(shareId: string, { worksheetId, viewId, recordId }: UnlockedPlace) {
  storage.set(linkKey, shareId)
  storage.set(placeKey, JSON.stringify({ worksheetId, viewId, recordId }))
}

/** Where the link leads, if its code was accepted here. */
export function findUnlocked(shareId: string): UnlockedPlace | undefined {
  return storage.get(linkKey) === shareId ? JSON.parse(storage.get(placeKey) || '{}') : undefined
}

export function forgetUnlocked() {
  storage.remove(linkKey)
  storage.remove(placeKey)
}
