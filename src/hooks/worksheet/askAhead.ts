import { isEqual } from 'es-toolkit'
import { quietly } from '@/api/client/requestFailure'
import type { RecordAccess } from '../access/recordAccess'

/**
 * Asks for the first records of a view while its worksheet is still on the way. Whoever asks for them next gets that
 * answer. If there is none they ask again, and only then is the user told why.
 */
export function askAhead(access: RecordAccess, worksheetId: string, viewId: string): RecordAccess {
  const question = { page: 1, size: 20, viewId, keywords: '', filters: '' }
  let coming = quietly(access.findRecords(worksheetId, question, { ownWords: true }))
  return {
    ...access,
    async findRecords(id, query, options) {
      const first = id === worksheetId && isEqual(query, question) ? await coming : undefined
      coming = Promise.resolve(undefined)
      return first ?? access.findRecords(id, query, options)
    },
  }
}
