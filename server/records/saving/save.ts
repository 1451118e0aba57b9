import { isEqual } from 'es-toolkit'
import { hasValue } from '../../../src/core/fields/emptiness.ts'
import type { Component, FieldValue } from '../../../src/core/fields/types.ts'
import type { Database } from '../../base/database.ts'
import { Refusal } from '../../base/refusal.ts'
import { startProcesses } from '../../processes/start.ts'
import { completeDraft } from './complete.ts'
import type { RecordDesk } from '../desk.ts'
import type { Draft } from './draft.ts'
import { logChange } from '../history.ts'
import { mirrorLinks, refreshLinked } from './links.ts'
import {
  addRecords,
  changeRecords,
  findLinked,
  openTable,
  removeRecords,
  replaceRecord,
  type StoredRecord,
} from '../table.ts'

/** All that becomes of a draft: what nobody fills in is worked out, and records that sum this one up follow. */
export async function submitDraft(desk: RecordDesk, draft: Draft): Promise<void> {
  await completeDraft(desk, draft)
  saveDraft(desk, draft)
  await refreshLinked(desk, draft)
}

/** Writes a completed draft with its rows, and sends the record on its way through the worksheet's processes. */
export function saveDraft(desk: RecordDesk, draft: Draft): void {
  changeRecords(desk.db, () => {
    save(desk, draft)
    mirrorLinks(desk, draft)
    startProcesses(desk, draft)
  })
}

function save(desk: RecordDesk, { worksheet, record, before, subForms, hasNewOptions }: Draft): void {
  const { db, platform, catalogue } = desk
  for (const subForm of subForms) {
    removeRecords(db, subForm.worksheet.id, subForm.removed)
    for (const row of subForm.rows) save(desk, row)
  }
  demandUniqueValues(desk, { worksheet, record, before })

  if (!before) {
    addRecords(db, worksheet.id, [record])
  } else if (!isEqual(before.fields, record.fields) || before.title !== record.title) {
    const lastModifiedAt = platform.now().toISOString()
    const { author } = catalogue
    replaceRecord(db, worksheet.id, { ...record, lastModifiedBy: author, lastModifiedAt })
    if (author) logChange(desk, worksheet, before, record)
  }
  if (hasNewOptions) {
    db.update('worksheets', worksheet.id, { components: JSON.stringify(worksheet.components) })
  }
}

function demandUniqueValues(
  { db }: RecordDesk,
  { worksheet, record, before }: Pick<Draft, 'worksheet' | 'record' | 'before'>,
): void {
  for (const component of worksheet.components) {
    const { id = '', unique } = component
    if (!unique || isEqual(record.fields[id], before?.fields[id])) continue
    if (!isFree(db, worksheet.id, component, record.fields[id])) {
      throw new Refusal(400, 'valueTaken', { field: id })
    }
  }
}

/** Whether no record of the worksheet holds the value yet. Moments are compared to the minute. */
export function isFree(
  db: Database,
  worksheetId: string,
  { id = '', type }: Component,
  value: FieldValue,
): boolean {
  if (!hasValue(value)) return true
  const toCompared = (own: FieldValue) =>
    type === 'DATE' ? String(own).slice(0, 'YYYY-MM-DD HH:mm'.length) : own
  const wanted = toCompared(value)
  return openTable(db, worksheetId).newestFirst.every(
    ({ fields }) => !isEqual(toCompared(fields[id]), wanted),
  )
}

/** With the rows of their sub-forms. Records that linked them forget them, and sum up what is left. */
export async function deleteRecords(desk: RecordDesk, records: StoredRecord[]): Promise<void> {
  const { db, worksheet } = desk
  const emptied = records.map((before): Draft => ({
    worksheet,
    before,
    record: { ...before, fields: {} },
    defaulted: [],
    subForms: [],
    hasNewOptions: false,
  }))
  changeRecords(db, () => {
    for (const draft of emptied) mirrorLinks(desk, draft)
    for (const { id = '', type, referenceWorksheetId = '' } of worksheet.components) {
      if (type !== 'SUBFORM') continue
      const rows = records.flatMap(({ fields }) => findLinked(db, referenceWorksheetId, fields[id]))
      removeRecords(db, referenceWorksheetId, rows)
    }
    removeRecords(db, worksheet.id, records)
  })
  for (const draft of emptied) await refreshLinked(desk, draft)
}
