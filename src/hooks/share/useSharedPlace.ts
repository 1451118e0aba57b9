import { PublicWorksheetApi } from '@/api/PublicWorksheetApi'
import type { SharedPlace } from '@/api/types/shares'
import { useLoader } from '../useLoader'
import { keepTicket, ticketFor } from './linkTickets'

/** Finds out what a link leads to. The code that it may ask for goes out once, and is kept nowhere. */
export function useSharedPlace(shareId: string) {
  const {
    data: place,
    loading,
    failure,
    load,
  } = useLoader(async (code?: string): Promise<SharedPlace> => {
    const header = code ? { 'share-code': code } : ticketFor(shareId)
    const { data } = await PublicWorksheetApi.getInstance().getPublicRecordShares(shareId, { header })
    if (!data.passwordRequired && data.ticket) keepTicket({ shareId, ticket: data.ticket })
    return data
  })
  return { place, loading, failure, open: load }
}
