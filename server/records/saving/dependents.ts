import { isEqual, memoize } from 'es-toolkit'
import { findSources } from '../../../src/core/fields/dependencies.ts'
import { settingsOf } from '../../../src/core/fields/isType.ts'
import type { Component } from '../../../src/core/fields/types.ts'
import type { Database } from '../../base/database.ts'
import { listSubForms } from '../../worksheets/holders.ts'
import type { Changes, RecordChange } from '../changes.ts'
import type { RecordDesk } from '../desk.ts'
import { openTable, rowIdsIn, type StoredRecord } from '../table.ts'
import { completeDraft } from './complete.ts'
import { draftRecord, type Draft } from './draft.ts'
import { keepsValueOf } from './links.ts'

/** What a worksheet works out from the records that one of its fields leads to. */
interface Dependence {
  worksheetId: string
  /** The link or sub-form. */
  fieldId: string
  linkedWorksheetId: string
  /** What it reads in each linked record. */
  sourceIds: string[]
  /** A text, a formula or the title names the records themselves. */
  readsTitles: boolean
}

interface Dependent {
  worksheetId: string
  record: StoredRecord
}

/** What depends on them follows as well, but not round in a circle. */
const longestChain = 5

/** Works out anew what records take from changed ones: sums, texts, formulas. That of the `current` one has just been done. */
export async function refreshDependents(
  desk: RecordDesk,
  changes: Changes,
  changed: readonly RecordChange[],
  current?: string,
): Promise<void> {
  const free = desk.withoutLimits()
  let outdated = findDependents(desk.db, changed).filter(({ record }) => record.id !== current)
  for (let length = 0; outdated.length && length < longestChain; length++) {
    const refreshed: RecordChange[] = []
    for (const { worksheetId, record } of outdated) {
      const own = free.turnTo(worksheetId)
      const draft = draftRecord(own, own.worksheet, {}, record)
      await completeDraft(own, changes.counters, draft)
      refreshed.push(...changes.during(() => keep(changes, draft)))
    }
    outdated = findDependents(desk.db, refreshed)
  }
}

/** The rows of its sub-forms were worked out together with the record. */
function keep(changes: Changes, { worksheet, record, before, subForms }: Draft): void {
  for (const row of subForms.flatMap(({ rows }) => rows)) keep(changes, row)
  if (!isEqual(record, before)) changes.put(worksheet.id, record)
}

/** Records that have other links than before, or whose linked records have other values. */
function findDependents(db: Database, changed: readonly RecordChange[]): Dependent[] {
  const found = new Map<string, Dependent>()
  const mainsOf = memoize((worksheetId: string) => findMains(db, worksheetId))
  for (const { worksheetId, fieldId, linkedWorksheetId, sourceIds, readsTitles } of listDependences(db)) {
    const add = (record: StoredRecord) => {
      const whole = mainsOf(worksheetId).get(record.rowId) ?? { worksheetId, record }
      found.set(whole.record.id, whole)
    }
    const relinked = changed.filter(
      ({ worksheetId: id, before, now }) =>
        id === worksheetId && now && !isEqual(rowIdsIn(before, fieldId), rowIdsIn(now, fieldId)),
    )
    for (const { now } of relinked) add(openTable(db, worksheetId).byId.get(now!.id)!)

    const isOther = ({ before, now }: RecordChange) =>
      before &&
      (!now ||
        (readsTitles && before.title !== now.title) ||
        sourceIds.some((id) => !isEqual(before.fields[id], now.fields[id])))
    const others = changed.filter((change) => change.worksheetId === linkedWorksheetId && isOther(change))
    if (!others.length) continue
    const rowIds = new Set(others.map(({ before }) => before!.rowId))
    for (const record of openTable(db, worksheetId).newestFirst) {
      if (rowIdsIn(record, fieldId).some((rowId) => rowIds.has(rowId))) add(record)
    }
  }
  return [...found.values()]
}

/** The records around the rows of a worksheet, by row: none is worked out without the other. */
function findMains(db: Database, rowWorksheetId: string): Map<string, Dependent> {
  const leading = listSubForms(db).filter((subForm) => subForm.rowWorksheetId === rowWorksheetId)
  return new Map(
    leading.flatMap(({ worksheetId, fieldId }) =>
      openTable(db, worksheetId).newestFirst.flatMap((record) =>
        rowIdsIn(record, fieldId).map((rowId) => [rowId, { worksheetId, record }] as const),
      ),
    ),
  )
}

const listDependences = (db: Database): Dependence[] =>
  db.keep('dependences', () => {
    const worksheets = db
      .all<{ id: string; components: string }>('SELECT id, components FROM worksheets')
      .map(({ id, components }) => ({ id, components: JSON.parse(components) as Component[] }))
    // The rows of a sub-form also name fields of the record around them.
    const readElsewhere = worksheets.flatMap(({ components }) =>
      components.flatMap((field) => [...findSourcesBehind(field), ...findNamed(field)]),
    )
    return worksheets.flatMap(({ id, components }) => findDependences(id, components, readElsewhere))
  })

function findDependences(
  worksheetId: string,
  components: Component[],
  readElsewhere: readonly string[],
): Dependence[] {
  const named = new Set(components.flatMap(findNamed))
  const read = new Set([...named, ...readElsewhere])
  return components.flatMap((link) => {
    const { id: fieldId = '', type, referenceWorksheetId: linkedWorksheetId } = link
    if ((type !== 'REFERENCE_RECORD' && type !== 'SUBFORM') || !linkedWorksheetId) return []
    const readers = components.filter(({ referenceRecordId }) => referenceRecordId === fieldId)
    const readsTitles = named.has(fieldId)
    // A field that shows one of a linked record follows it by itself, unless others work with what it shows.
    const sourceIds = readers
      .filter((reader) => reader.type !== 'REFERENCE_FIELD' || read.has(reader.id ?? ''))
      .flatMap(findSourcesBehind)
      .concat(readsTitles ? [...named] : [])
    // Who counts the links elsewhere counts none to a deleted record.
    const isRead =
      sourceIds.length > 0 || read.has(fieldId) || readers.some((reader) => keepsValueOf(reader, link))
    return isRead ? { worksheetId, fieldId, linkedWorksheetId, sourceIds, readsTitles } : []
  })
}

/** The fields that a record's formulas, texts and title are made of. */
function findNamed(field: Component): string[] {
  const sources = ['FORMULA', 'TEXT_COMB'].includes(field.type) ? findSources(field) : []
  return field.titleFlag ? [...sources, field.id ?? ''] : sources
}

/** What a field takes from the records behind a link. */
function findSourcesBehind(reader: Component): string[] {
  if (!reader.referenceRecordId) return []
  const filters = settingsOf(reader, 'SUMMARY')?.selectRecordFilters ?? []
  return [reader.referenceComponentId ?? '', ...filters.map(({ componentId }) => componentId)]
}
