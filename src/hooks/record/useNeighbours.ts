import { quietly } from '@/api/client/requestFailure'
import type { RecordAccess } from '../access/recordAccess'

/** As many records of a view as one can step through. */
const longestWalk = 1000

/** The records before and after one, in the order of its view. The view is asked for with the first step. */
export function useNeighbours(access: RecordAccess, worksheetId: string, viewId: string) {
  let ids: string[] | undefined

  /** Null at the end of the view; undefined when the server gave no answer. */
  async function findNeighbour(recordId: string, step: 1 | -1): Promise<string | null | undefined> {
    if (!ids?.includes(recordId)) {
      const found = await quietly(access.findRecords(worksheetId, { page: 1, size: longestWalk, viewId }))
      if (!found) return undefined
      ids = found.records.map(({ id }) => id)
    }
    const position = ids.indexOf(recordId)
    return (position >= 0 && ids[position + step]) || null
  }

  return { findNeighbour }
}
