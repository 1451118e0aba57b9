import type { Component } from '../../src/core/fields/types.ts'
import type { Database } from '../base/database.ts'
import type { StoredWorksheet } from './stored.ts'

interface Holder {
  worksheet: StoredWorksheet
  field: Component
}

/** The sub-forms whose rows a worksheet holds. There are none for a worksheet that stands by itself. */
export function findHolders(
  db: Database,
  { id, applicationId, sectionId }: StoredWorksheet,
  find: (id: string) => StoredWorksheet | undefined,
): Holder[] {
  if (sectionId !== null) return []
  const holders = db.all<{ id: string }>(
    'SELECT id FROM worksheets WHERE applicationId = ? AND id <> ? AND instr(components, ?)',
    [applicationId, id, `"referenceWorksheetId":"${id}"`],
  )
  return holders.flatMap((holder) => {
    const worksheet = find(holder.id)!
    return worksheet.components
      .filter((field) => field.type === 'SUBFORM' && field.referenceWorksheetId === id)
      .map((field) => ({ worksheet, field }))
  })
}
