import { pick } from 'es-toolkit'
import { computedTypes } from '@/core/defaults'
import type { ComponentModel, SubFormRow } from '@/core/fields'
import { isLeftIn, readValue } from '@/core/fields/records'
import { isSame } from '@/core/fields/sameness'
import { deletionOf, findSavedRows, mergeRows, renameRow } from '@/hooks/form/sharedLists'

/** A row that only this form knows yet. */
export const isNewRow = ({ operateType }: SubFormRow) => operateType === 'CREATE'

/**
 * The rows with what the page of one of them has sent. It was opened from the rows `before`: the record may have been loaded
 * anew since, with what others have done to them.
 */
export function takeBack(
  row: SubFormRow,
  field: ComponentModel,
  before: SubFormRow[],
  rows: SubFormRow[],
): SubFormRow[] {
  const own = renameRow(row, findSavedRows(field, before, rows).get(row.rowId))
  if (row.operateType === 'DELETE') return deleteRow(rows, own.rowId)
  if (rows === before) return saveRow(rows, own)
  const find = (all: SubFormRow[], rowId: string) => all.find((each) => each.rowId === rowId)
  const renewed = keepFigures(field, find(before, row.rowId), own, find(rows, own.rowId))
  return mergeRows(field, before, saveRow(rows, renewed), rows)
}

/** A figure that the page of a row has left as it was is the one that the record around the row has worked out meanwhile. */
function keepFigures(field: ComponentModel, opened: SubFormRow | undefined, row: SubFormRow, latest = row) {
  const columns = (field.referenceWorksheetComponents ?? []) as ComponentModel[]
  const isLeftAlone = ({ id, type }: ComponentModel) =>
    computedTypes.includes(type) && !isLeftIn(row, id) && isSame(readValue(row, id), readValue(opened, id))
  const figures = columns.filter(isLeftAlone).map(({ id }) => id)
  return { ...row, ...pick(latest, figures) }
}

/** Puts a row that was filled in into its place, if it still has one. A new one stays new until the record is saved. */
export function saveRow(rows: readonly SubFormRow[], row: SubFormRow): SubFormRow[] {
  const former = rows.find(({ rowId }) => rowId === row.rowId)
  const saved: SubFormRow = { ...row, operateType: isNewRow(former ?? row) ? 'CREATE' : 'UPDATE' }
  return former ? rows.map((each) => (each === former ? saved : each)) : [...rows, saved]
}

/** A new row is simply gone. */
export function deleteRow(rows: readonly SubFormRow[], rowId: string): SubFormRow[] {
  return rows.flatMap((row) => {
    if (row.rowId !== rowId) return row
    return isNewRow(row) ? [] : deletionOf(row)
  })
}
