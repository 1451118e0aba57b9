import { isEqual } from 'es-toolkit'
import { RequestFailure } from '@/api/client/requestFailure'
import type { WorksheetRecord } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import type { FieldValues, SubFormRow } from '@/core/fields'
import type { FormStore } from './formStore'

/**
 * A record that was sent without an answer may exist already. Sent again from the same form it is still that one, as it
 * was sent first; what has changed since then follows as an edit.
 */
export function createRecordOnce() {
  const api = WorksheetApi.getInstance()
  /** What forms sent without getting an answer, by their keys. */
  const unanswered = new Map<string, FieldValues>()

  return async ({
    appId,
    worksheetId,
    viewId,
    key,
    getSubmitValues,
  }: FormStore): Promise<WorksheetRecord> => {
    const fields = getSubmitValues()
    const before = unanswered.get(key)
    try {
      const { data } = await api.createRecord(appId, worksheetId, { fields, viewId }, key)
      if (!before || isEqual(before, fields)) return data
      const changes = { fields: withRemovedRows(fields, before) }
      return (await api.updateRecord(appId, worksheetId, data.id, changes)).data
    } catch (error) {
      if (!before && !isRefusal(error)) unanswered.set(key, fields)
      throw error
    }
  }
}

/** The server has looked at the record and didn't take it. */
const isRefusal = (error: unknown) =>
  error instanceof RequestFailure && error.status >= 400 && error.status < 500

/** A new row that was sent and is gone now has to be deleted there. */
function withRemovedRows(fields: FieldValues, before: FieldValues): FieldValues {
  const removed = Object.entries(before).flatMap(([id, rows]) => {
    const kept = new Set(newRowIds(fields[id]))
    const gone = newRowIds(rows).filter((rowId) => !kept.has(rowId))
    if (!gone.length) return []
    const deletions = gone.map((rowId) => ({ rowId, operateType: 'DELETE' }))
    return [[id, [...(fields[id] as SubFormRow[]), ...deletions]] as const]
  })
  return { ...fields, ...Object.fromEntries(removed) }
}

function newRowIds(value: unknown): string[] {
  const rows = (Array.isArray(value) ? value : []) as (SubFormRow | string)[]
  return rows.flatMap((row) =>
    typeof row === 'object' && row?.operateType === 'CREATE' ? (row.rowId ?? []) : [],
  )
}
