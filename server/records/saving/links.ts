import { difference } from 'es-toolkit'
import type { Component } from '../../../src/core/fields/types.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import { completeDraft } from './complete.ts'
import type { RecordDesk } from '../desk.ts'
import { draftRecord, type Draft } from './draft.ts'
import { findLinked, openTable, replaceRecord, type StoredRecord } from '../table.ts'

/** One side of a link that both records show. */
interface Side {
  worksheet: StoredWorksheet
  field: Component
}

interface ChangedLinks {
  own: Side
  other: Side
  added: string[]
  removed: string[]
}

export const rowIdsIn = ({ fields }: StoredRecord, { id = '' }: Component) => (fields[id] ?? []) as string[]

/** The other record shows the link, too, and forgets one that is gone. */
export function mirrorLinks(desk: RecordDesk, draft: Draft): void {
  const { rowId } = draft.record
  for (const { own, other, added, removed } of changedLinks(desk, draft)) {
    for (const linked of findLinked(desk.db, other.worksheet.id, removed)) unlink(desk, other, linked, rowId)
    for (const linked of findLinked(desk.db, other.worksheet.id, added)) {
      const kept = other.field.referenceRecordType === 'MULTIPLE' ? rowIdsIn(linked, other.field) : []
      // A record that has room for one link leaves the one that it had.
      const left = difference(rowIdsIn(linked, other.field), [...kept, rowId])
      for (const former of findLinked(desk.db, own.worksheet.id, left))
        unlink(desk, own, former, linked.rowId)
      if (!kept.includes(rowId)) write(desk, other, linked, [...kept, rowId])
    }
  }
  for (const row of rowsOf(draft)) mirrorLinks(desk, row)
}

function unlink(desk: RecordDesk, side: Side, record: StoredRecord, rowId: string) {
  const rowIds = rowIdsIn(record, side.field)
  if (rowIds.includes(rowId)) write(desk, side, record, difference(rowIds, [rowId]))
}

function write({ db }: RecordDesk, { worksheet, field }: Side, record: StoredRecord, rowIds: string[]) {
  replaceRecord(db, worksheet.id, { ...record, fields: { ...record.fields, [field.id ?? '']: rowIds } })
}

/** What the records on the other side sum up of their links is worked out anew. */
export async function refreshLinked(desk: RecordDesk, draft: Draft): Promise<void> {
  const free = desk.withoutLimits()
  for (const { other, added, removed } of changedLinks(desk, draft)) {
    const sumsUp = ({ type, referenceRecordId }: Component) =>
      type === 'SUMMARY' && referenceRecordId === other.field.id
    if (!other.worksheet.components.some(sumsUp)) continue
    for (const record of findLinked(desk.db, other.worksheet.id, [...added, ...removed])) {
      const unchanged = draftRecord(free, other.worksheet, {}, record)
      await completeDraft(free.turnTo(other.worksheet.id), unchanged)
      const current = openTable(desk.db, other.worksheet.id).byId.get(record.id)
      if (current) replaceRecord(desk.db, other.worksheet.id, unchanged.record)
    }
  }
  for (const row of rowsOf(draft)) await refreshLinked(desk, row)
}

const rowsOf = ({ subForms }: Draft) => subForms.flatMap(({ rows }) => rows)

function changedLinks({ catalogue }: RecordDesk, { worksheet, record, before }: Draft): ChangedLinks[] {
  return worksheet.components.flatMap((field) => {
    if (field.type !== 'REFERENCE_RECORD' || field.referenceRelationType !== 'TWO_WAY') return []
    const linked = catalogue.find(field.referenceWorksheetId)
    const counterpart = linked?.components.find(({ id }) => id === field.referenceSourceId)
    if (!linked || !counterpart) return []
    const now = rowIdsIn(record, field)
    const then = before ? rowIdsIn(before, field) : []
    const [added, removed] = [difference(now, then), difference(then, now)]
    if (!added.length && !removed.length) return []
    const [own, other] = [
      { worksheet, field },
      { worksheet: linked, field: counterpart },
    ]
    return { own, other, added, removed }
  })
}
