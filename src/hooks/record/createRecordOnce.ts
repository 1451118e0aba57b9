import { difference, pickBy, uniq } from 'es-toolkit'
import type { WorksheetRecord } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import type { FieldValues, SubFormRow } from '@/core/fields'
import type { FormStore } from '../form/formStore'
import { useSend } from './useSend'

/**
 * Saves a form as one new record, however often the answer is lost. Sent again, it is still that one, as it was sent first: what
 * has changed since then follows as an edit.
 */
export function createRecordOnce() {
  const api = WorksheetApi.getInstance()
  const send = useSend()
  /** The records that are there, by the keys of their forms. */
  const made = new Map<string, WorksheetRecord>()

  return (form: FormStore) => {
    const { key, appId, worksheetId, viewId, sent } = form
    return send(form, async (fields) => {
      const record =
        made.get(key) ?? (await api.createRecord(appId, worksheetId, { fields, viewId }, key)).data
      made.set(key, record)
      const changes = changesSince(sent, fields)
      if (!Object.keys(changes).length) return record
      await api.updateRecord(appId, worksheetId, record.id, { fields: changes })
      return (await api.getRecordById(worksheetId, record.id)).data
    })
  }
}

/** What differs from any of the values that were sent before. Others may have changed the rest there. */
export function changesSince(sent: readonly FieldValues[], fields: FieldValues): FieldValues {
  // As JSON, since that is how a phone keeps them that drops the page.
  return pickBy(withRemovedRows(sent, fields), (value, id) =>
    sent.some((before) => JSON.stringify(value) !== JSON.stringify(before[id])),
  )
}

/** A new row that was sent and is gone now has to be deleted there. */
function withRemovedRows(sent: readonly FieldValues[], fields: FieldValues): FieldValues {
  const removed = Object.keys(Object.assign({}, ...sent)).flatMap((id) => {
    const sentIds = uniq(sent.flatMap((before) => newRowIds(before[id])))
    const gone = difference(sentIds, newRowIds(fields[id]))
    if (!gone.length) return []
    const deletions = gone.map((rowId) => ({ rowId, operateType: 'DELETE' }))
    return [[id, [...((fields[id] ?? []) as SubFormRow[]), ...deletions]] as const]
  })
  return { ...fields, ...Object.fromEntries(removed) }
}

function newRowIds(value: unknown): string[] {
  const rows = (Array.isArray(value) ? value : []) as (SubFormRow | string)[]
  return rows.flatMap((row) =>
    typeof row === 'object' && row?.operateType === 'CREATE' ? (row.rowId ?? []) : [],
  )
}
