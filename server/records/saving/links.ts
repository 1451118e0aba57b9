import { difference, omit } from 'es-toolkit'
import { keepsLinkedValue } from '../../../src/core/fields/isType.ts'
import type { Component } from '../../../src/core/fields/types.ts'
import { Refusal } from '../../base/refusal.ts'
import { mayTouch, mayWriteField } from '../../worksheets/rights.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { Changes, RecordChange } from '../changes.ts'
import type { RecordDesk } from '../desk.ts'
import { findLinked, rowIdsIn, type StoredRecord } from '../table.ts'
import { toStoredValue } from './submitted.ts'

/** One side of a link that both records show. */
interface Side {
  worksheet: StoredWorksheet
  field: Component
}

/** The other record shows the link, too, and forgets one that is gone. */
export function mirrorLinks(desk: RecordDesk, changes: Changes, changed: readonly RecordChange[]): void {
  const { db } = desk
  for (const { worksheetId, before, now } of changed) {
    for (const [own, other] of sharedLinks(desk, worksheetId)) {
      const { rowId } = (now ?? before)!
      const [then, links] = [rowIdsIn(before, own.field.id), rowIdsIn(now, own.field.id)]
      for (const linked of findLinked(db, other.worksheet.id, difference(then, links))) {
        if (now && hasRoomForOne(other) && !hasRoomForOne(own)) demandRight(linked, own, other)
        unlink(other, linked, rowId, !now)
      }
      for (const linked of findLinked(db, other.worksheet.id, difference(links, then))) {
        link(own, other, linked, rowId)
      }
    }
  }

  function link(own: Side, other: Side, linked: StoredRecord, rowId: string) {
    const present = rowIdsIn(linked, other.field.id)
    if (present.includes(rowId)) return
    if (!hasRoomForOne(other)) return write(other, linked, [...present, rowId])
    if (present.length) demandRight(linked, own, other)
    for (const former of findLinked(db, own.worksheet.id, present)) unlink(own, former, linked.rowId)
    write(other, linked, [rowId])
  }

  function unlink(side: Side, record: StoredRecord, rowId: string, isDeleted = false) {
    const rowIds = rowIdsIn(record, side.field.id)
    if (rowIds.includes(rowId)) write(side, record, difference(rowIds, [rowId]), isDeleted)
  }

  /** What a deleted record was is still told. With another link, it is taken over anew. */
  function write({ worksheet, field }: Side, record: StoredRecord, rowIds: string[], isDeleted = false) {
    const taken = isDeleted ? [] : worksheet.components.filter((other) => keepsValueOf(other, field))
    const kept = omit(
      record.fields,
      taken.map(({ id = '' }) => id),
    )
    changes.put(worksheet.id, { ...record, fields: { ...kept, [field.id ?? '']: rowIds } })
  }

  /** Whoever may not change a record doesn't take it away from the one that it belongs to, either. */
  function demandRight(record: StoredRecord, own: Side, other: Side) {
    if (!mayChangeLink(desk, record, other)) throw new Refusal(403, 'notAllowed', { field: own.field.id })
  }
}

function mayChangeLink({ catalogue }: RecordDesk, record: StoredRecord, { worksheet, field }: Side): boolean {
  const rights = catalogue.rightsIn(worksheet)
  return mayTouch(rights.edit, catalogue.userId, record) && mayWriteField(rights, field.id ?? '', 'edit')
}

/** Whether the caller could make the links of a new record from the other side, as they do on the page of that. */
export function mayLinkBack(
  desk: RecordDesk,
  worksheetId: string,
  field: Component,
  value: unknown,
): boolean {
  const [, other] = sharedLinks(desk, worksheetId).find(([own]) => own.field.id === field.id) ?? []
  const linked = other
    ? findLinked(desk.db, other.worksheet.id, toStoredValue(value, field, desk.context))
    : []
  return linked.length > 0 && linked.every((record) => mayChangeLink(desk, record, other!))
}

/** The links that show in both worksheets. A copied worksheet leads to records that know only its original. */
export function sharedLinks(
  { catalogue }: Pick<RecordDesk, 'catalogue'>,
  worksheetId: string,
): [Side, Side][] {
  const worksheet = catalogue.find(worksheetId)
  if (!worksheet) return []
  return worksheet.components.flatMap((field): [Side, Side][] => {
    if (field.type !== 'REFERENCE_RECORD' || field.referenceRelationType !== 'TWO_WAY') return []
    const linked = catalogue.find(field.referenceWorksheetId)
    const counterpart = linked?.components.find(({ id }) => id === field.referenceSourceId)
    if (!linked || counterpart?.referenceWorksheetId !== worksheetId) return []
    return [
      [
        { worksheet, field },
        { worksheet: linked, field: counterpart },
      ],
    ]
  })
}

/** Tells which records belong to another one already, where a field takes them away from it. */
export function takenFrom(desk: RecordDesk, field: Component): (record: StoredRecord) => boolean {
  const [, other] = sharedLinks(desk, desk.worksheet.id).find(([own]) => own.field.id === field.id) ?? []
  return (record) =>
    other !== undefined && hasRoomForOne(other) && rowIdsIn(record, other.field.id).length > 0
}

/** Whether a field goes on showing what the record behind a link was when it was linked. */
export const keepsValueOf = (field: Component, link: Component) =>
  field.referenceRecordId === link.id && keepsLinkedValue(field)

export const hasRoomForOne = ({ field }: Side) => field.referenceRecordType !== 'MULTIPLE'
