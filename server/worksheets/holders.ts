/*
 * Finds which fields show the rows that a worksheet holds. The stored JSON of the worksheets is
 * flattened into one list of sub-form fields, and the search filters that list by row worksheet,
 * loading just the worksheets that match.
 */
import type { Component } from '../../src/core/fields/types.ts'
import type { Database } from '../base/database.ts'
import type { StoredWorksheet } from './stored.ts'

interface SubForm {
  worksheetId: string
  fieldId: string
  rowWorksheetId: string
}

/** The sub-forms of all worksheets. */
export const listSubForms = (db: Database): SubForm[] =>
  db.keep('sub-forms', () =>
    db
      .all<{ id: string; components: string }>(
        `SELECT id, components FROM worksheets WHERE instr(components, '"SUBFORM"')`,
      )
      .flatMap(({ id: worksheetId, components }) =>
        (JSON.parse(components) as Component[]).flatMap(
          ({ id: fieldId = '', type, referenceWorksheetId: rowWorksheetId }) =>
            type === 'SUBFORM' && rowWorksheetId ? { worksheetId, fieldId, rowWorksheetId } : [],
        ),
      ),
  )

export interface Holder {
  worksheet: StoredWorksheet
  field: Component
}

/** The sub-forms whose rows a worksheet holds. There are none for a worksheet that stands by itself. */
export function findHolders(
  db: Database,
  { id, applicationId, sectionId }: StoredWorksheet,
  find: (id: string) => StoredWorksheet | undefined,
): Holder[] {
  // Sub-form rows live in worksheets without a section, so this spares the others the search.
  if (sectionId !== null) return []
  return listSubForms(db).flatMap(({ worksheetId, fieldId, rowWorksheetId }) => {
    // A worksheet whose sub-form points back to itself is not counted as its own holder.
    const worksheet = rowWorksheetId === id && worksheetId !== id ? find(worksheetId) : undefined
    // A field without an id is listed as '' above and finds no match here, since undefined is not
    // ''.
    const field = worksheet?.components.find((own) => own.id === fieldId)
    // A holder in another application is dropped.
    return field && worksheet?.applicationId === applicationId ? { worksheet, field } : []
  })
}
