/*
 * Asks the server for the rows of one field of a record, by the public or the ordinary call, and
 * returns a shallow copy of each. Only the public query carries the `shareId`.
 */
import { WorksheetApi } from '@/api/WorksheetApi'
import type { SubFormRow } from '@/core/fields'
import type { FormSurroundings } from '../editor'

/**
 * The size of the one page that is requested; no second one follows.
 */
const mostRows = 200

/** The rows that the server holds for a record. */
export async function loadSavedRows(
  { worksheetId, recordId, isPublic, shareId }: FormSurroundings,
  fieldId: string,
): Promise<SubFormRow[]> {
  const api = WorksheetApi.getInstance()
  const find = isPublic ? api.getPublicReferenceRecords : api.getReferenceRecords
  const query = { page: 1, size: mostRows, recordId, relatedRecordFlag: true, ...(isPublic && { shareId }) }
  const { data } = await find(worksheetId, fieldId, query)
  return data.records.map((record) => ({ ...record }))
}
