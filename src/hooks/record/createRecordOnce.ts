import { isEqual, pickBy } from 'es-toolkit'
import type { WorksheetRecord } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import type { FieldValues, SubFormRow } from '@/core/fields'
import { createOnce, findUnanswered } from '../common/createOnce'
import type { FormerForm } from '../form/formSetup'
import type { FormStore } from '../form/formStore'
import { answerTo } from './answerTo'

interface NewRecord {
  appId: string
  worksheetId: string
  viewId: string
  fields: FieldValues
}

/** Saves a form as one new record, however often the answer is lost. */
export function createRecordOnce() {
  const api = WorksheetApi.getInstance()
  const save = createOnce<NewRecord, WorksheetRecord>({
    create: async ({ appId, worksheetId, viewId, fields }, key) =>
      (await api.createRecord(appId, worksheetId, { fields, viewId }, key)).data,

    async correct({ id }, { appId, worksheetId, fields }, before) {
      const changes = { fields: changesSince(before.fields, fields) }
      await api.updateRecord(appId, worksheetId, id, changes)
      return (await api.getRecordById(worksheetId, id)).data
    },
  })

  return (form: FormStore) => {
    const { key, appId, worksheetId, viewId } = form
    const fields = form.getSubmitValues()
    return answerTo(form, fields, save(key, { appId, worksheetId, viewId, fields }))
  }
}

/** What a form sent before the phone dropped its page. The record may be there, and has taken its unique values itself then. */
export const findSentFields = ({ key }: FormerForm): FieldValues =>
  findUnanswered<{ fields: FieldValues }>(key)?.fields ?? {}

/** What has changed in a new record since it was sent. Others may have changed the rest there. */
export function changesSince(before: FieldValues, fields: FieldValues): FieldValues {
  return pickBy(withRemovedRows(fields, before), (value, id) => !isEqual(value, before[id]))
}

/** A new row that was sent and is gone now has to be deleted there. */
function withRemovedRows(fields: FieldValues, before: FieldValues): FieldValues {
  const removed = Object.entries(before).flatMap(([id, rows]) => {
    const kept = new Set(newRowIds(fields[id]))
    const gone = newRowIds(rows).filter((rowId) => !kept.has(rowId))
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
