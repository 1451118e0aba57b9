import { difference, isEqual, union } from 'es-toolkit'
import { computedTypes } from '../../../src/core/defaults/index.ts'
import type { Component, FieldValue } from '../../../src/core/fields/types.ts'
import { newId } from '../../base/ids.ts'
import type { RecordChange } from '../changes.ts'
import type { RecordDesk } from '../desk.ts'
import type { StoredRecord } from '../table.ts'

/** By field, what it held and what it holds since. */
export type LoggedChanges = Record<string, LoggedChange>

interface LoggedChange {
  before?: FieldValue
  after?: FieldValue
  /** In place of both, what happened in a sub-form. */
  rows?: LoggedRow[]
}

export interface LoggedRow {
  title: string
  /** What was changed in a row; otherwise it came or went. */
  changes: LoggedChanges | 'ADDED' | 'REMOVED'
}

/** Keeps what somebody has changed in records, also in those that a link led to. What is calculated follows from that. */
export function logChanges({ db, platform, catalogue }: RecordDesk, changed: readonly RecordChange[]): void {
  if (!catalogue.author) return
  const byRowId = new Map(changed.map((change) => [(change.now ?? change.before)!.rowId, change]))
  const toldWithMain = new Set<string>()

  const entries = changed.flatMap((change) => {
    const changes = change.before && change.now ? describe(change) : {}
    return Object.keys(changes).length
      ? { worksheetId: change.worksheetId, record: change.now!, changes }
      : []
  })
  for (const { worksheetId, record, changes } of entries) {
    if (toldWithMain.has(record.rowId)) continue
    db.insert('recordLogs', {
      id: newId(),
      worksheetId,
      recordId: record.id,
      event: 'RECORD_UPDATE',
      data: JSON.stringify(changes),
      operationBy: catalogue.author,
      operationAt: platform.now().toISOString(),
    })
  }

  function describe({ worksheetId, before, now }: RecordChange): LoggedChanges {
    const fields = catalogue.find(worksheetId)?.components ?? []
    return Object.fromEntries(
      fields.flatMap((field) => {
        const change = computedTypes.includes(field.type) ? undefined : compare(field, before!, now!)
        return change ? [[field.id ?? '', change]] : []
      }),
    )
  }

  function compare(
    { id = '', type, referenceRecordType }: Component,
    { fields: { [id]: before = null } }: StoredRecord,
    { fields: { [id]: after = null } }: StoredRecord,
  ): LoggedChange | undefined {
    const [then, since] = [before, after].map((value) => (value ?? []) as string[]) as [string[], string[]]
    if (type === 'SUBFORM') {
      const rows = union(then, since).flatMap((rowId) => describeRow(byRowId.get(rowId)) ?? [])
      return rows.length ? { rows } : undefined
    }
    if (isEqual(before, after)) return undefined
    // A customer has thousands of orders: only those that came and went are told.
    return type === 'REFERENCE_RECORD' && referenceRecordType === 'MULTIPLE'
      ? { before: difference(then, since), after: difference(since, then) }
      : { before, after }
  }

  function describeRow(change?: RecordChange): LoggedRow | undefined {
    if (!change) return undefined
    const { before, now } = change
    const { title, rowId } = (now ?? before)!
    toldWithMain.add(rowId)
    if (!before || !now) return { title, changes: now ? 'ADDED' : 'REMOVED' }
    const changes = describe(change)
    return Object.keys(changes).length ? { title, changes } : undefined
  }
}
