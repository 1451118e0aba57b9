/*
 * Carries charts and custom pages over to copied worksheets and applications, turning the ids
 * inside them into those of the copies. Both exported functions first pair old views with new ones
 * through findCopiedViews, so the worksheets and their views must be stored already when they run.
 * Reports are then read from the originals and added again under new ids.
 */
import type { Database } from '../base/database.ts'
import { newId } from '../base/ids.ts'
import type { NewIds } from './worksheets.ts'
import type { Catalogue } from '../worksheets/catalogue.ts'
import { addReport, listReports, readReport } from '../reports/stored.ts'

/** Copied views have ids of their own, and the places of their originals. */
function findCopiedViews(db: Database, worksheetIds: NewIds): NewIds {
  const pairs = [...worksheetIds].flatMap(([original, copy]) =>
    db.all<{ old: string; new: string }>(
      `SELECT originals.id AS old, copies.id AS new FROM views AS originals
       JOIN views AS copies ON copies.position = originals.position
       WHERE originals.worksheetId = ? AND copies.worksheetId = ?`,
      [original, copy],
    ),
  )
  return new Map(pairs.map((pair) => [pair.old, pair.new]))
}

/** The charts of copied worksheets, drawn from the copies. */
export function copyReports(db: Database, worksheetIds: NewIds): void {
  const viewIds = findCopiedViews(db, worksheetIds)
  for (const [original, worksheetId] of worksheetIds) {
    listReports(db, original).forEach((report, position) => {
      // A chart whose view has no counterpart drops the old view's id instead of still pointing
      // there.
      const viewId = viewIds.get(report.viewId) ?? ''
      addReport(db, { ...report, id: newId(), worksheetId, viewId }, position)
    })
  }
}

interface PageRow {
  id: string
  sectionId: string
  position: number
  name: string
  icon: string
  hide: number
  components: string
}

/** The pages of a copied application, showing what was copied along with them. What the copier isn't shown stays behind. */
export function copyCustomPages(
  db: Database,
  catalogue: Catalogue,
  [original, applicationId]: [original: string, copy: string],
  sectionIds: NewIds,
  worksheetIds: NewIds,
): NewIds {
  const viewIds = findCopiedViews(db, worksheetIds)
  const newPageIds = new Map<string, string>()
  // Number() gives 1 for an administrator and 0 for others, so pages with hide at 1 are read only
  // for an administrator.
  const pages = db.all<PageRow>(
    'SELECT id, sectionId, position, name, icon, hide, components FROM customPages WHERE applicationId = ? AND hide <= ?',
    [original, Number(catalogue.isAdministrator({ applicationId: original }))],
  )
  for (const { id: oldId, sectionId: oldSectionId, components, ...page } of pages) {
    const sectionId = sectionIds.get(oldSectionId)
    // A page skipped here gets no entry in the returned map either.
    if (!sectionId || !catalogue.sees({ id: oldId, applicationId: original })) continue
    const id = newId()
    newPageIds.set(oldId, id)
    // The new report ids are drawn before the page is written, because its blocks have to name
    // them.
    const reportIds = new Map(
      db
        .all<{ id: string }>('SELECT id FROM reports WHERE customPageId = ?', [oldId])
        .map((report) => [report.id, newId()]),
    )
    const newIds: Record<string, NewIds> = {
      applicationId: new Map([[original, applicationId]]),
      worksheetId: worksheetIds,
      viewId: viewIds,
      reportId: reportIds,
    }
    // The reviver chooses a map by the key a value stands under, such as viewId. Ids without a
    // copy and values under other keys stay as they are.
    const blocks = JSON.parse(components, (key, value) => newIds[key]?.get(value) ?? value)
    db.insert('customPages', { ...page, id, applicationId, sectionId, components: JSON.stringify(blocks) })
    for (const [oldReportId, reportId] of reportIds) {
      const report = readReport(db, oldReportId)!
      // Unlike in copyReports, a report on a worksheet that wasn't copied goes on reading the
      // original.
      const worksheetId = worksheetIds.get(report.worksheetId) ?? report.worksheetId
      const viewId = viewIds.get(report.viewId) ?? report.viewId
      addReport(db, { ...report, id: reportId, applicationId, customPageId: id, worksheetId, viewId }, 0)
    }
  }
  return newPageIds
}
