import { PublicWorksheetApi } from '@/api/PublicWorksheetApi'
import type { SharedPlace } from '@/api/types/shares'
import { storage } from '@/platform'
import { useLoader } from '../useLoader'

/** The link whose code was accepted last on this phone. The code itself is kept nowhere. */
const key = 'passwordRequired'

interface Found {
  name?: string
  /** Absent as long as the link asks for its code. */
  place?: SharedPlace
}

/** Finds out what a link leads to. */
export function useSharedPlace(shareId: string) {
  const api = PublicWorksheetApi.getInstance()
  const {
    data: found,
    loading,
    failure,
    load,
  } = useLoader(async (code?: string): Promise<Found> => {
    const { data } = await api.getPublicRecordShares(shareId, { password: code })
    const { passwordRequired, worksheetId, name } = data
    if (code && !passwordRequired) storage.set(key, shareId)
    // Not every platform knows the phone again. Those that don't tell all the same where the link leads.
    const isOpen = !passwordRequired || storage.get(key) === shareId
    if (!isOpen || !worksheetId) return { name }

    const worksheet = data.views
      ? data
      : (await api.getPublicWorksheet(worksheetId, { recordShareId: shareId })).data
    const place = { ...data, ...worksheet, id: worksheetId } as SharedPlace
    return { name: place.name, place }
  })

  /** The code that was accepted opens the link no more. */
  function reopen() {
    storage.remove(key)
    return load()
  }

  return { found, loading, failure, open: load, reopen }
}
