/*
 * Works out a free place at the end of a section: it settles on the section first, then counts on
 * from the highest position there.
 */
import type { Database } from '../base/database.ts'
import { Refusal } from '../base/refusal.ts'

/** The last place in a section; without one, in the application's first. */
export function findPlace(
  db: Database,
  applicationId: string,
  sectionId: string,
): { sectionId: string; position: number } {
  // The application must match in both cases, so a section of another application is refused
  // below.
  const section = db.get<{ id: string }>(
    `SELECT id FROM sections WHERE applicationId = ? AND ${sectionId ? 'id = ?' : 'defaultFlag = 1'}`,
    sectionId ? [applicationId, sectionId] : [applicationId],
  )
  if (!section) throw new Refusal(400, 'invalidValue', { field: 'sectionId' })
  // Worksheets and custom pages share one order.
  const last = db.get<{ position: number | null }>(
    `SELECT MAX(position) AS position FROM (
       SELECT position FROM worksheets WHERE sectionId = ?1
       UNION ALL SELECT position FROM customPages WHERE sectionId = ?1
     )`,
    [section.id],
  )
  // In an empty section MAX is null, which gives -1 + 1 = 0; a highest position of 4 gives 5.
  return { sectionId: section.id, position: (last?.position ?? -1) + 1 }
}
