import { settingsOf } from '../../src/core/fields/isType.ts'
import type { Component } from '../../src/core/fields/types.ts'
import { Refusal } from '../base/refusal.ts'
import type { RecordDesk } from '../records/desk.ts'
import { readConditions, selectRecords } from '../records/finding/list.ts'
import { findRecord } from '../records/reading.ts'
import { takenFrom } from '../records/saving/links.ts'
import type { StoredRecord } from '../records/table.ts'
import { findView } from '../worksheets/views.ts'

/** The records that a reference field of a form may link to. A visitor takes none away from another record. */
export function listChoices(
  form: RecordDesk,
  field: Component,
  { keyword, filters }: Record<string, string | undefined> = {},
): StoredRecord[] {
  const linked = form.follow(field)
  const viewId = settingsOf(field, 'REFERENCE_RECORD')?.viewId ?? undefined
  // Without the view that says which, strangers would learn of all records.
  if (viewId && !findView(linked.db, linked.worksheet, viewId)) return []
  const isTaken = takenFrom(form, field)
  return selectRecords(linked, {
    viewId,
    keywords: keyword,
    conditions: readConditions(linked, filters, field),
  }).filter((record) => !isTaken(record))
}

/** A record that somebody scanned for one of these fields: only what they could choose from a list, too. */
export function findChoice(form: RecordDesk, worksheetId: string, recordId: string) {
  for (const { field, holder } of referencesIn(form)) {
    const linked = holder.follow(field)
    if (linked.worksheet.id !== worksheetId) continue
    const record = findRecord(linked, recordId)
    if (listChoices(holder, field).includes(record)) return { linked, record }
  }
  throw new Refusal(404, 'notFound')
}

/** The reference fields of a form and of its rows. */
function referencesIn(holder: RecordDesk): { field: Component; holder: RecordDesk }[] {
  const fields = holder.catalogue.fieldsOf(holder.worksheet).filter(({ readable }) => readable)
  return fields.flatMap((field) => {
    if (field.type === 'SUBFORM') return referencesIn(holder.follow(field))
    return field.type === 'REFERENCE_RECORD' ? { field, holder } : []
  })
}
