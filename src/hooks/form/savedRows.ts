import { shallowReactive } from 'vue'
import { RequestFailure } from '@/api/client/requestFailure'
import { rowsOf, type SubFormRow } from '@/core/fields'
import type { RecordAccess } from '../access/recordAccess'

const pageSize = 200

/** Brings a form the rows that its record has in sub-forms: once, and all of them. They are values like any other then. */
export function createSavedRows(
  access: Pick<RecordAccess, 'findLinkedRecords'>,
  { worksheetId, recordId }: { worksheetId: string; recordId: string },
  take: (fieldId: string, rows: SubFormRow[]) => void,
) {
  const failures = shallowReactive(new Map<string, RequestFailure>())

  async function load(fieldId: string) {
    failures.delete(fieldId)
    try {
      take(fieldId, await findAll(fieldId))
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      failures.set(fieldId, error)
    }
  }

  async function findAll(fieldId: string): Promise<SubFormRow[]> {
    const rows: SubFormRow[] = []
    for (let page = 1; ; page++) {
      const query = { page, size: pageSize, recordId, relatedRecordFlag: true }
      const { records, total } = await access.findLinkedRecords(worksheetId, fieldId, query)
      rows.push(...records.map((record) => ({ ...record })))
      if (rows.length >= total || records.length < pageSize) return rows
    }
  }

  return { load, failureOf: (fieldId: string) => failures.get(fieldId) }
}

/** The rows that take the place of saved ones. These stay in the list, so that the server deletes them with the next save. */
export function replaceRows(saved: unknown, next: SubFormRow[]): SubFormRow[] {
  const kept = new Set(next.map(({ rowId }) => rowId))
  const replaced = rowsOf(saved).filter(({ rowId }) => !kept.has(rowId))
  const deleted = replaced.map((row): SubFormRow => ({ ...row, operateType: 'DELETE', recordId: row.rowId }))
  return [...next, ...deleted]
}

/** A save answers with the rows, but not with what the user may do with each. That stays as it was. */
export function renewRows(before: unknown, stored: unknown): unknown {
  if (!Array.isArray(stored)) return stored
  const known = new Map(
    rowsOf(before).map(({ rowId, editFlag, deleteFlag }) => [rowId, { editFlag, deleteFlag }]),
  )
  return stored.map((row: SubFormRow) => ({ ...row, ...known.get(row.rowId) }))
}
