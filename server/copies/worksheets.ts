import { newId } from '../base/ids.ts'
import type { Database } from '../base/database.ts'
import { copyReports } from './reports.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'

interface Place {
  applicationId: string
  sectionId: string | null
  position: number
}

/** From the ids of the originals to those of their copies. */
export type NewIds = ReadonlyMap<string, string>

/** Copies worksheets with their views and charts. Links among them lead to the copies, all others stay as they are. */
export function copyWorksheets(
  db: Database,
  originals: StoredWorksheet[],
  place: (original: StoredWorksheet) => Place & { name: string },
): NewIds {
  const newIds: NewIds = new Map(originals.map(({ id }) => [id, newId()]))
  for (const original of originals) {
    const { id, hide, icon, iconColor, components, businessRules, switches } = original
    db.insert('worksheets', {
      id: newIds.get(id)!,
      ...place(original),
      icon,
      iconColor,
      hide,
      components: JSON.stringify(components, (key, value) => newIds.get(worksheetId(key, value)) ?? value),
      businessRules: JSON.stringify(businessRules),
      switches: JSON.stringify(switches.map((config) => ({ ...config, viewIds: [] }))),
    })
    db.run(
      `INSERT INTO views (id, worksheetId, position, name, type, settings)
       SELECT lower(hex(randomblob(12))), ?, position, name, type, settings FROM views WHERE worksheetId = ?`,
      [newIds.get(id)!, id],
    )
  }
  copyReports(db, newIds)
  return newIds
}

/** Where definitions name a worksheet. */
const worksheetId = (key: string, value: unknown) =>
  key === 'referenceWorksheetId' || key === 'targetWorksheetId' ? String(value) : ''
