import { settingsOf } from '../../src/core/fields/isType.ts'
import type { Component } from '../../src/core/fields/types.ts'
import { Refusal } from '../base/refusal.ts'
import type { RecordDesk } from '../records/desk.ts'
import { readConditions, selectRecords } from '../records/finding/list.ts'
import { findRecord } from '../records/reading.ts'
import type { StoredRecord } from '../records/table.ts'

/** The records that a reference field of a form may link to. `linked` is what the field leads to. */
export const listChoices = (
  linked: RecordDesk,
  field: Component,
  { keyword, filters }: Record<string, string | undefined> = {},
): StoredRecord[] =>
  selectRecords(linked, {
    viewId: settingsOf(field, 'REFERENCE_RECORD')?.viewId ?? undefined,
    keywords: keyword,
    conditions: readConditions(linked, filters, field),
  })

/** A record that somebody scanned for one of these fields: only what they could choose from a list, too. */
export function findChoice(form: RecordDesk, worksheetId: string, recordId: string) {
  for (const { field, linked } of referencesIn(form)) {
    if (linked.worksheet.id !== worksheetId) continue
    const record = findRecord(linked, recordId)
    if (listChoices(linked, field).includes(record)) return { linked, record }
  }
  throw new Refusal(404, 'notFound')
}

/** Those of the form itself, and of its rows. */
function referencesIn(form: RecordDesk): { field: Component; linked: RecordDesk }[] {
  const fields = form.catalogue.fieldsOf(form.worksheet).filter(({ readable }) => readable)
  return fields.flatMap((field) => {
    if (field.type === 'SUBFORM') return referencesIn(form.follow(field))
    return field.type === 'REFERENCE_RECORD' ? { field, linked: form.follow(field) } : []
  })
}
