/*
 * Stores the views of worksheets and reads them back for the client. Name, type and position have
 * columns of their own, while the other settings travel as one JSON text. Reading merges them
 * again and works out, for each column of the worksheet, whether the view hides it.
 */
import type { WorksheetView } from '../../src/api/types/worksheets.ts'
import type { Database } from '../base/database.ts'
import { newId } from '../base/ids.ts'
import type { StoredWorksheet } from './stored.ts'
import { systemColumnIds } from './systemColumns.ts'

/** What a view is made of, beside its name and type. */
export type ViewSettings = Omit<WorksheetView, 'id' | 'name' | 'type' | 'components'>

interface Row {
  id: string
  name: string
  type: string
  settings: string
}

export function listViews(db: Database, worksheet: StoredWorksheet): WorksheetView[] {
  const rows = db.all<Row>('SELECT * FROM views WHERE worksheetId = ? ORDER BY position', [worksheet.id])
  // Taken from the worksheet as it is now, so a field added after the view was saved appears in
  // it, not hidden.
  const componentIds = [...worksheet.components.map((component) => component.id ?? ''), ...systemColumnIds]
  return rows.map(({ id, name, type, settings }) => {
    // Settings saved without hidden columns count as hiding none.
    const { hideComponentIds = [], ...others } = JSON.parse(settings) as ViewSettings
    return {
      id,
      name,
      type,
      ...others,
      hideComponentIds,
      components: componentIds.map((componentId) => ({
        componentId,
        hideFlag: hideComponentIds.includes(componentId),
      })),
    }
  })
}

/** Undefined for one that was deleted. */
export const findView = (db: Database, worksheet: StoredWorksheet, viewId?: string | null) =>
  listViews(db, worksheet).find(({ id }) => id === viewId)

/**
 * Leaves the settings unparsed, for callers that need no more than a list to choose from.
 */
export const nameViews = (db: Database, worksheetId: string) =>
  db.all<Pick<WorksheetView, 'id' | 'name' | 'type'>>(
    'SELECT id, name, type FROM views WHERE worksheetId = ? ORDER BY position',
    [worksheetId],
  )

/**
 * What isn't named in the parameters ends up in `settings`, so a new setting needs no column.
 * Returns the id, given or new.
 */
export function addView(
  db: Database,
  worksheetId: string,
  { id = newId(), name, type = 'TABLE', ...settings }: Partial<WorksheetView> & { name: string },
): string {
  // The views are counted before the insert: with three of them at 0, 1 and 2, the new one gets
  // position 3.
  db.insert('views', {
    id,
    worksheetId,
    position: db.count('SELECT id FROM views WHERE worksheetId = ?', [worksheetId]),
    name,
    type,
    settings: JSON.stringify(settings),
  })
  return id
}
