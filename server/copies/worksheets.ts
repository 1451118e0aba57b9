import { copyActions } from '../actions/actions.ts'
import { newId } from '../base/ids.ts'
import type { Database } from '../base/database.ts'
import { copyProcesses } from '../processes/store.ts'
import { copyReports } from './reports.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'

interface Place {
  applicationId: string
  sectionId: string | null
  position: number
}

/** From the ids of the originals to those of their copies. */
export type NewIds = ReadonlyMap<string, string>

/**
 * Copies worksheets with their views, charts, actions, processes and print templates. Links among them lead to the copies, all
 * others stay as they are. Links and forms for people outside stay behind: somebody has to open each worksheet to them.
 */
export function copyWorksheets(
  db: Database,
  originals: StoredWorksheet[],
  place: (original: StoredWorksheet) => Place & { name: string },
): NewIds {
  const newIds: NewIds = new Map(originals.map(({ id }) => [id, newId()]))
  const views = originals.flatMap(({ id }) =>
    db.all<{ id: string; worksheetId: string }>('SELECT * FROM views WHERE worksheetId = ?', [id]),
  )
  const newViewIds: NewIds = new Map(views.map(({ id }) => [id, newId()]))
  /** Where definitions name a worksheet, or one of its views. */
  const copies: Record<string, NewIds> = {
    referenceWorksheetId: newIds,
    targetWorksheetId: newIds,
    viewId: newViewIds,
  }
  for (const original of originals) {
    const { id, hide, icon, components, businessRules, switches } = original
    db.insert('worksheets', {
      id: newIds.get(id)!,
      ...place(original),
      icon,
      hide,
      components: JSON.stringify(components, (key, value) => copies[key]?.get(value) ?? value),
      businessRules: JSON.stringify(businessRules),
      switches: JSON.stringify(
        switches.map((config) => ({
          ...config,
          viewIds: config.viewIds?.map((viewId) => newViewIds.get(viewId) ?? viewId),
        })),
      ),
    })
    db.run(
      `INSERT INTO printTemplates (id, worksheetId, name, attachmentId, componentIds)
       SELECT lower(hex(randomblob(12))), ?, name, attachmentId, componentIds FROM printTemplates WHERE worksheetId = ?`,
      [newIds.get(id)!, id],
    )
  }
  db.insertAll(
    'views',
    views.map((view) => ({
      ...view,
      id: newViewIds.get(view.id)!,
      worksheetId: newIds.get(view.worksheetId)!,
    })),
  )
  copyActions(db, newIds)
  copyProcesses(db, newIds)
  copyReports(db, newIds)
  return newIds
}
