import { computedTypes } from '@/core/defaults'
import { createRecalculationOrder } from '@/core/defaults/order'
import type { ComponentModel, FieldValues, SubFormRow } from '@/core/fields'
import { isLeftIn, readValue } from '@/core/fields/records'
import { deletionOf, findSavedRows, hasSameContent, mergeRows, renameRow } from '@/hooks/form/sharedLists'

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
  const figures = readFigures(field, find(before, row.rowId), own, find(rows, own.rowId))
  const merged = mergeRows(field, before, saveRow(rows, own), rows)
  return merged.map((each) => (each.rowId === own.rowId ? { ...each, ...figures } : each))
}

/**
 * A figure that follows what was changed on the page of its row is as it was there. The others are as the record around the row
 * has worked them out meanwhile.
 */
function readFigures(
  field: ComponentModel,
  opened: SubFormRow | undefined,
  row: SubFormRow,
  latest: SubFormRow = row,
): FieldValues {
  const columns = (field.referenceWorksheetComponents ?? []) as ComponentModel[]
  const changed = columns.filter(({ id }) => !hasSameContent(readValue(row, id), readValue(opened, id)))
  const renewed = [...changed, ...createRecalculationOrder(columns).after(changed.map(({ id }) => id))]
  const figures: FieldValues = {}
  for (const column of columns) {
    const { id, type, readable } = column
    if (!computedTypes.includes(type) || isLeftIn(row, id)) continue
    // One that the user isn't shown is left to the server.
    if (renewed.includes(column)) figures[id] = readValue(row, id) ?? (readable === false ? undefined : '')
    else if (id in latest) figures[id] = latest[id]
  }
  return figures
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
