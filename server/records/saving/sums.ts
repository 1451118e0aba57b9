import { isEqual } from 'es-toolkit'
import { settingsOf } from '../../../src/core/fields/isType.ts'
import type { Component } from '../../../src/core/fields/types.ts'
import type { Database } from '../../base/database.ts'
import type { Changes, RecordChange } from '../changes.ts'
import type { RecordDesk } from '../desk.ts'
import { openTable, type StoredRecord } from '../table.ts'
import { completeDraft } from './complete.ts'
import { draftRecord } from './draft.ts'

/** What a worksheet sums up of the records that one of its fields leads to. */
interface Sum {
  worksheetId: string
  /** The link or sub-form. */
  fieldId: string
  linkedWorksheetId: string
  /** What it reads in each linked record. */
  sourceIds: string[]
}

interface Outdated {
  worksheetId: string
  record: StoredRecord
}

/** Sums of sums follow as well, but not round in a circle. */
const longestChain = 5

/** Works out anew what records sum up of changed ones. That of the `current` record has just been done. */
export async function refreshSums(
  desk: RecordDesk,
  changes: Changes,
  changed: readonly RecordChange[],
  current?: string,
): Promise<void> {
  const free = desk.withoutLimits()
  let outdated = findOutdated(desk.db, changed).filter(({ record }) => record.id !== current)
  for (let length = 0; outdated.length && length < longestChain; length++) {
    const refreshed: RecordChange[] = []
    for (const { worksheetId, record } of outdated) {
      const own = free.turnTo(worksheetId)
      const draft = draftRecord(own, own.worksheet, {}, record)
      await completeDraft(own, changes.counters, draft)
      if (isEqual(draft.record, record)) continue
      refreshed.push(...changes.during(() => changes.put(worksheetId, draft.record)))
    }
    outdated = findOutdated(desk.db, refreshed)
  }
}

/** Records that have other links than before, or whose linked records have other values. */
function findOutdated(db: Database, changed: readonly RecordChange[]): Outdated[] {
  const found = new Map<string, Outdated>()
  for (const { worksheetId, fieldId, linkedWorksheetId, sourceIds } of listSums(db)) {
    const add = (record: StoredRecord) => found.set(record.id, { worksheetId, record })
    const linksOf = (record?: StoredRecord) => (record?.fields[fieldId] ?? []) as string[]
    const relinked = changed.filter(
      ({ worksheetId: id, before, now }) =>
        id === worksheetId && now && !isEqual(linksOf(before), linksOf(now)),
    )
    for (const { now } of relinked) add(openTable(db, worksheetId).byId.get(now!.id)!)

    const isOther = ({ before, now }: RecordChange) =>
      before && (!now || sourceIds.some((id) => !isEqual(before.fields[id], now.fields[id])))
    const others = changed.filter((change) => change.worksheetId === linkedWorksheetId && isOther(change))
    if (!others.length) continue
    const rowIds = new Set(others.map(({ before }) => before!.rowId))
    for (const record of openTable(db, worksheetId).newestFirst) {
      if (linksOf(record).some((rowId) => rowIds.has(rowId))) add(record)
    }
  }
  return [...found.values()]
}

/** The rows of a sub-form aren't worked out without the record around them. */
const listSums = (db: Database): Sum[] =>
  db.keep('sums', () =>
    db
      .all<{ id: string; components: string }>(
        `SELECT id, components FROM worksheets WHERE sectionId IS NOT NULL AND components LIKE '%"SUMMARY"%'`,
      )
      .flatMap(({ id, components }) => findSums(id, JSON.parse(components))),
  )

function findSums(worksheetId: string, components: Component[]): Sum[] {
  return components.flatMap((sum) => {
    const field = sum.type === 'SUMMARY' && components.find(({ id }) => id === sum.referenceRecordId)
    if (!field || !field.referenceWorksheetId) return []
    const filters = settingsOf(sum, 'SUMMARY')?.selectRecordFilters ?? []
    const sourceIds = [sum.referenceComponentId ?? '', ...filters.map(({ componentId }) => componentId)]
    return { worksheetId, fieldId: field.id ?? '', linkedWorksheetId: field.referenceWorksheetId, sourceIds }
  })
}
