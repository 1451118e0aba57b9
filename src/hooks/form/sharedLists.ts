import { differenceBy, isEqual, keyBy, omit, pick, uniqBy } from 'es-toolkit'
import { computedTypes } from '@/core/defaults'
import {
  readOtherText,
  writeOtherText,
  type ComponentModel,
  type ComponentType,
  type FieldValue,
  type FieldValues,
  type SubFormRow,
} from '@/core/fields'
import { isLeftIn, readValue, rowsOf } from '@/core/fields/records'
import { isSame } from '@/core/fields/sameness'
import { parseNumber } from '@/core/numbers'

/** An option, a file, a person or a linked record. Default values may give just its id. */
type Entry = string | { id: string; rowId?: string }

const lists: ComponentType[] = ['IMAGE', 'FILE', 'MEMBER', 'DEPARTMENT', 'ROLE']

/** Whether several people may add to a field at once. */
export function isSharedList({ type, extra, referenceRecordType }: ComponentModel): boolean {
  if (type === 'MULTIPLE_SELECT') return true
  if (type === 'REFERENCE_RECORD') return referenceRecordType === 'MULTIPLE'
  return lists.includes(type) && 'multiple' in extra && extra.multiple === true
}

/** A field's value as somebody has changed it, with what others have done to it since it was as in `before`. */
export function mergeValues(
  field: ComponentModel,
  before: FieldValue,
  changed: FieldValue,
  stored: FieldValue,
): FieldValue {
  if (isSame(before, changed)) return stored
  if (isSharedList(field)) return mergeLists(before, changed, stored)
  // A row only says how many rows it has itself.
  return field.type === 'SUBFORM' && typeof stored !== 'number'
    ? mergeRows(field, rowsIn(before), rowsIn(changed), rowsIn(stored))
    : changed
}

function mergeLists(before: FieldValue, changed: FieldValue, stored: FieldValue): Entry[] {
  const [old, own, latest] = [entriesOf(before), entriesOf(changed), entriesOf(stored)]
  const latestByKey = new Map(latest.map((entry) => [keyOf(entry), entry]))
  const kept = differenceBy(own, differenceBy(old, latest, keyOf), keyOf)
  const merged = [
    ...kept.map((entry) => latestByKey.get(keyOf(entry)) ?? entry),
    ...differenceBy(latest, [...old, ...own], keyOf),
  ]
  // The "other" option has room for the words of one.
  return uniqBy(merged, (entry) => (readOtherText(entry) === undefined ? keyOf(entry) : writeOtherText('')))
}

const entriesOf = (value: FieldValue) => (Array.isArray(value) ? (value as Entry[]) : [])
const keyOf = (entry: Entry) => (typeof entry === 'string' ? entry : (entry.rowId ?? entry.id))

/** Merges the rows of a sub-form. A changed row that others have deleted stays: the user is asked about it before a save. */
export function mergeRows(
  field: ComponentModel,
  before: readonly SubFormRow[],
  changed: readonly SubFormRow[],
  stored: readonly SubFormRow[],
): SubFormRow[] {
  const columns = (field.referenceWorksheetComponents ?? []) as ComponentModel[]
  const saved = findSavedRows(field, before, stored)
  const old = keyBy(before, ({ rowId }) => saved.get(rowId)?.rowId ?? rowId)
  const latest = keyBy(stored, rowIdOf)
  const kept = new Set(changed.map(rowIdOf))
  // What the server was told to delete is no change any more, whatever it has kept in that place.
  const deleted = new Set(before.filter(({ operateType }) => operateType === 'DELETE').map(rowIdOf))
  const isNews = (row: SubFormRow) =>
    !before.includes(row) && !(row.operateType === 'DELETE' && deleted.has(row.rowId))
  const changes = [
    ...changed
      .filter((row) => row.operateType && isNews(row))
      .map((row) => renameRow(row, saved.get(row.rowId))),
    // A new row that was deleted is simply gone from the form.
    ...[...saved].flatMap(([rowId, row]) => (kept.has(rowId) || kept.has(row.rowId) ? [] : deletionOf(row))),
  ]
  const changeOf = keyBy(changes, rowIdOf)
  const added = changes.filter((row) => row.operateType !== 'DELETE' && !latest[row.rowId])
  return [...stored.map((row) => redo(row, changeOf[row.rowId])), ...added]

  /** What wasn't changed in a changed row is as the server has it. */
  function redo(row: SubFormRow, change?: SubFormRow): SubFormRow {
    if (change?.operateType !== 'UPDATE') return change ?? row
    const left = columns.flatMap(({ id }) => (isLeftIn(change, id) ? id : []))
    // Until the server has worked out what is left to it, that shows what its form has shown.
    const fields = { ...(row.fields as FieldValues), ...pick((change.fields ?? {}) as FieldValues, left) }
    const own: FieldValues = {}
    for (const column of columns) {
      const { id, readable } = column
      if (change[id] === undefined) continue
      const value = mergeValues(column, readValue(old[row.rowId], id), change[id], readValue(row, id))
      // Beside `fields`, null would mean: as it was saved. Of what the user isn't shown, nobody knows here whether it is empty.
      own[id] = value ?? (readable === false ? undefined : '')
    }
    return { ...change, ...own, fields }
  }
}

/** A new row that was saved meanwhile, as it was changed since. */
export const renameRow = (row: SubFormRow, saved?: SubFormRow): SubFormRow =>
  saved
    ? {
        ...saved,
        ...omit(row, ['id', 'rowId', 'recordId']),
        operateType: row.operateType === 'DELETE' ? 'DELETE' : 'UPDATE',
      }
    : row

/** A saved row stays in the list, so that the server deletes it with the next save. */
export const deletionOf = (row: SubFormRow): SubFormRow => ({
  ...row,
  operateType: 'DELETE',
  recordId: row.rowId,
})

/** What a list of a saved record holds after a change, beside what the server has or may have by now. */
export function takeChange(
  { id, type }: ComponentModel,
  before: FieldValue,
  changed: FieldValue,
  saved: Readonly<FieldValues>,
  sent: readonly FieldValues[],
): FieldValue {
  if (type === 'SUBFORM') return keepGone(id, before, changed, [saved, ...sent])
  // A linked record that is chosen once more brings other fields along. That is no change.
  const [chosen, known] = [changed, saved[id]].map((links) => rowsIn(links).map(rowIdOf))
  return type === 'REFERENCE_RECORD' && isEqual(chosen, known) ? saved[id] : changed
}

/** A new row that was taken away stays as deleted if the server may have it by now. */
function keepGone(id: string, before: FieldValue, rows: FieldValue, stored: readonly FieldValues[]) {
  const known = new Set(stored.flatMap((record) => rowsIn(record[id])).map(rowIdOf))
  const added = rowsIn(before).filter(
    ({ rowId, operateType }) => operateType === 'CREATE' && known.has(rowId),
  )
  const gone = differenceBy(added, rowsIn(rows), rowIdOf)
  return gone.length ? [...rowsIn(rows), ...gone.map(deletionOf)] : rows
}

/**
 * What has become of a form's new rows that were saved meanwhile. The server gives them names of its own: what was filled in
 * tells which they are.
 */
export function findSavedRows(
  { referenceWorksheetComponents }: ComponentModel,
  before: readonly SubFormRow[],
  stored: readonly SubFormRow[],
): Map<string, SubFormRow> {
  const filledIn = ((referenceWorksheetComponents ?? []) as ComponentModel[]).filter(
    ({ type, readable }) => readable !== false && !computedTypes.includes(type),
  )
  const isSameRow = (row: SubFormRow, other: SubFormRow) =>
    filledIn.every(({ id }) => isLeftIn(row, id) || hasSameContent(readValue(row, id), readValue(other, id)))
  // The server may have kept a deleted row in the place of a new one that says the same.
  const arrived = differenceBy([...stored], rowsOf(before), rowIdOf)
  const gone = differenceBy([...before], stored, rowIdOf)
  const added = gone.filter(({ operateType }) => operateType === 'CREATE')
  return new Map(
    added.flatMap((row) => {
      const place = arrived.findIndex((other) => isSameRow(row, other))
      return place < 0 ? [] : [[row.rowId, arrived.splice(place, 1)[0]!] as const]
    }),
  )
}

/** A default value, with the saved rows whose place it takes. */
export function keepReplacedRows(
  field: ComponentModel | undefined,
  saved: FieldValue,
  next: FieldValue,
): FieldValue {
  if (field?.type !== 'SUBFORM' || !Array.isArray(next)) return next
  const known = new Set(next.map(rowIdOf))
  const replaced = rowsOf(saved).filter(
    ({ rowId, operateType }) => operateType !== 'CREATE' && !known.has(rowId),
  )
  return [...next, ...replaced.map(deletionOf)]
}

/**
 * What a form has done to the rows or links of a field before they were there: `before` it had at most a part of them. `sent`
 * is what the server may have.
 */
export function mergeLate(
  field: ComponentModel,
  before: FieldValue,
  changed: SubFormRow[],
  stored: readonly SubFormRow[],
  sent?: readonly FieldValues[],
): FieldValue {
  // A default may have replaced the rows that weren't there yet.
  if (field.type === 'SUBFORM' && !Array.isArray(before)) return keepReplacedRows(field, stored, changed)
  return mergeValues(field, before, withoutArrived(field, changed, sent, before, stored), stored)
}

/** The rows of a form, less the new ones that the server has already, though no answer said so. */
function withoutArrived(
  field: ComponentModel,
  rows: SubFormRow[],
  sent: readonly FieldValues[] = [],
  before: FieldValue,
  stored: readonly SubFormRow[],
): SubFormRow[] {
  if (field.type !== 'SUBFORM' || !sent.length) return rows
  const sentIds = new Set(sent.flatMap((all) => rowsIn(all[field.id])).map(rowIdOf))
  const sentRows = rows.filter(({ rowId }) => sentIds.has(rowId))
  const arrived = findSavedRows(field, sentRows, differenceBy([...stored], rowsIn(before), rowIdOf))
  return rows.filter(({ rowId }) => !arrived.has(rowId))
}

/** Links, files and people come back with more than was sent, and typed numbers as numbers. */
export const hasSameContent = (one: FieldValue, other: FieldValue) => isSame(contentOf(one), contentOf(other))

const contentOf = (value: FieldValue): FieldValue =>
  Array.isArray(value) ? entriesOf(value).map(keyOf) : (parseNumber(value) ?? value)

const rowIdOf = ({ rowId }: SubFormRow) => rowId
const rowsIn = (value: FieldValue) => (Array.isArray(value) ? (value as SubFormRow[]) : [])
