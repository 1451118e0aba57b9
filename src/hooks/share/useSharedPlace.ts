import { RequestFailure } from '@/api/client/requestFailure'
import { PublicWorksheetApi } from '@/api/PublicWorksheetApi'
import type { LinkAnswer, SharedPlace } from '@/api/types/shares'
import { useLoader } from '../useLoader'
import { findUnlocked, forgetUnlocked, keepUnlocked } from './unlockedLink'

interface Found {
  name?: string
  /** Absent as long as the link asks for its code. */
  place?: SharedPlace
}

const refused = 403

/** Finds out what a link leads to. */
export function useSharedPlace(shareId: string) {
  const api = PublicWorksheetApi.getInstance()
  const {
    data: found,
    loading,
    failure,
    load,
  } = useLoader(async (code?: string): Promise<Found> => {
    const { data: link } = await api.getPublicRecordShares(shareId, { password: code })
    if (code && !link.passwordRequired) keepUnlocked(shareId, link)
    const place = link.passwordRequired ? await findOpened(link) : await describe(link)
    return { name: place?.name ?? link.name, place }
  })

  /** Where a link leads whose code this phone has said before. */
  async function findOpened(link: LinkAnswer): Promise<SharedPlace | undefined> {
    const unlocked = findUnlocked(shareId)
    const known = { ...unlocked, ...link }
    if (!unlocked || !known.worksheetId) return undefined
    try {
      return await describe(known)
    } catch (error) {
      // It has another code by now.
      if (error instanceof RequestFailure && error.status === refused) return undefined
      throw error
    }
  }

  /** Not every platform brings the worksheet along. */
  async function describe(link: LinkAnswer): Promise<SharedPlace> {
    const { worksheetId = '', views } = link
    const query = { recordShareId: shareId }
    const worksheet = views
      ? link
      : (await api.getPublicWorksheet(worksheetId, query, { ownWords: [refused] })).data
    return { ...link, ...worksheet, id: worksheetId } as SharedPlace
  }

  /** The code that was accepted opens the link no more. */
  function reopen() {
    forgetUnlocked()
    return load()
  }

  return { found, loading, failure, open: load, reopen }
}
