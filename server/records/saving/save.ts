import { isEqual } from 'es-toolkit'
import { hasValue } from '../../../src/core/fields/emptiness.ts'
import { isType } from '../../../src/core/fields/isType.ts'
import { toStoredPhone } from '../../../src/core/fields/models/telephone.ts'
import type { Component, FieldValue } from '../../../src/core/fields/types.ts'
import { samePhoneAs } from '../../../src/core/phones.ts'
import { sameText } from '../../../src/core/words.ts'
import type { Database } from '../../base/database.ts'
import { Refusal } from '../../base/refusal.ts'
import { mayReadValue } from '../../worksheets/rights.ts'
import { changeRecords, type Changes, type RecordChange } from '../changes.ts'
import type { RecordDesk } from '../desk.ts'
import { findLinked, openTable, type StoredRecord } from '../table.ts'
import { completeDraft } from './complete.ts'
import type { Draft } from './draft.ts'
import { mirrorLinks } from './links.ts'
import { logChanges } from './log.ts'
import { refreshDependents } from './dependents.ts'
import { followUnseen } from './unseen.ts'

/** Saves a draft with everything that follows from it: all of it or nothing. `also` is written together with it. */
export function submitDraft(desk: RecordDesk, draft: Draft, also = () => {}): Promise<void> {
  return change(desk, async (changes) => {
    const changed = await submit(desk, changes, draft)
    await refreshDependents(desk, changes, changed, draft.record.id)
    changes.also(also)
  })
}

/** Saves several drafts, one after the other. Many may belong to one record, which sums them up once. */
export function submitEach<Item>(
  desk: RecordDesk,
  items: readonly Item[],
  toDraft: (item: Item) => Draft,
): Promise<void> {
  return change(desk, async (changes) => {
    const changed: RecordChange[] = []
    for (const item of items) changed.push(...(await submit(desk, changes, toDraft(item))))
    await refreshDependents(desk, changes, changed)
  })
}

/** With the rows of their sub-forms. Records that linked them forget them, and sum up what is left. */
export function deleteRecords(desk: RecordDesk, records: readonly StoredRecord[]): Promise<void> {
  const { db, worksheet } = desk
  return change(desk, async (changes) => {
    const removed = changes.during(() => {
      for (const { id = '', type, referenceWorksheetId = '' } of worksheet.components) {
        if (type !== 'SUBFORM') continue
        const rows = records.flatMap(({ fields }) => findLinked(db, referenceWorksheetId, fields[id]))
        changes.remove(referenceWorksheetId, rows)
      }
      changes.remove(worksheet.id, records)
    })
    const mirrored = changes.during(() => mirrorLinks(desk, changes, removed))
    await refreshDependents(desk, changes, [...removed, ...mirrored])
  })
}

function change(desk: RecordDesk, work: (changes: Changes) => Promise<void>): Promise<void> {
  return changeRecords(desk.db, async (changes) => {
    await work(changes)
    changes.also(() => logChanges(desk, changes.all))
  })
}

/** Gives what has changed in the record, its rows and what they link to. */
async function submit(desk: RecordDesk, changes: Changes, draft: Draft): Promise<RecordChange[]> {
  await followUnseen(desk, draft)
  await completeDraft(desk, changes.counters, draft)
  const own = changes.during(() => save(desk, changes, draft))
  demandUniqueValues(desk, draft)
  const mirrored = changes.during(() => mirrorLinks(desk, changes, own))
  if (own.length) changes.also(() => desk.platform.onSaved(desk, draft))
  return [...own, ...mirrored]
}

/** Tells whether anything is other than before. */
function save(desk: RecordDesk, changes: Changes, draft: Draft): boolean {
  const { platform, catalogue } = desk
  const { worksheet, record, before, subForms, hasNewOptions } = draft
  if (hasNewOptions) {
    const components = JSON.stringify(worksheet.components)
    changes.also(() => desk.db.update('worksheets', worksheet.id, { components }))
  }

  let isOther = !before || !isEqual(before.fields, record.fields) || before.title !== record.title
  for (const { worksheet: rowWorksheet, rows, removed } of subForms) {
    changes.remove(rowWorksheet.id, removed)
    for (const row of rows) if (save(desk, changes, row)) isOther = true
  }
  if (!isOther) return false
  const modified = { lastModifiedBy: catalogue.author, lastModifiedAt: platform.now().toISOString() }
  changes.put(worksheet.id, before ? { ...record, ...modified } : record)
  return true
}

/** Once everything is in its place: one row may have taken over what another one has given up. */
function demandUniqueValues(desk: RecordDesk, { worksheet, record, before, subForms }: Draft): void {
  for (const component of worksheet.components) {
    const { id = '', name = '', unique } = component
    const value = record.fields[id]
    if (!unique || isEqual(value, before?.fields[id])) continue
    if (!isFree(desk.db, worksheet.id, component, value, record.id)) {
      // What the platform has filled in may be kept back from the caller.
      const isTold = mayReadValue(desk.catalogue.rightsIn(worksheet), component)
      const fieldName = isTold && ['string', 'number'].includes(typeof value) ? `${name} “${value}”` : name
      throw new Refusal(400, 'valueTaken', { field: id, fieldName })
    }
  }
  for (const row of subForms.flatMap(({ rows }) => rows)) demandUniqueValues(desk, row)
}

/** Whether no other record of the worksheet holds the value yet. */
export function isFree(
  db: Database,
  worksheetId: string,
  component: Component,
  value: FieldValue,
  ownId?: string,
): boolean {
  if (!hasValue(value)) return true
  const { id = '' } = component
  const isWanted = sameValueAs(component, value)
  return openTable(db, worksheetId).newestFirst.every(
    (record) => record.id === ownId || !isWanted(record.fields[id]),
  )
}

/** Moments are compared to the minute, phone numbers as they are dialled. */
function sameValueAs(component: Component, value: FieldValue): (own: FieldValue) => boolean {
  if (isType(component, 'TELEPHONE')) {
    const toDialled = (number: FieldValue) => toStoredPhone(String(number ?? ''), component.extra ?? {})
    // Tens of thousands aren't compared with the numbering plans: what isn't alike without them is another number.
    const [wanted, isLike] = [toDialled(value), samePhoneAs(String(value))]
    return (own) => isLike(String(own ?? '')) && toDialled(own) === wanted
  }
  const toCompared = (own: FieldValue) =>
    component.type === 'DATE'
      ? String(own).slice(0, 'YYYY-MM-DD HH:mm'.length)
      : typeof own === 'string'
        ? sameText(own)
        : own
  const wanted = toCompared(value)
  return (own) => isEqual(toCompared(own), wanted)
}
