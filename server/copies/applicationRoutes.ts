/*
 * Duplicates an application within its organization. The route looks the original up on behalf of
 * the caller, demands the right to create one, then writes the new row and its contents in the
 * callback given to `createOnce`. Maps from old ids to new ones tie the steps together: what is
 * copied later translates its references through the maps of what was copied before.
 */
import { Hono } from 'hono'
import { operationCodes } from '../../src/core/operationCodes.ts'
import { demandRight, type SignedIn } from '../access/caller.ts'
import { findMembership } from '../access/memberships.ts'
import { findApplication } from '../applications/visible.ts'
import type { Database } from '../base/database.ts'
import { readJson } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { languageOf } from '../base/language.ts'
import { createOnce } from '../access/once.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { copyCustomPages } from './reports.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { copyWorksheets } from './worksheets.ts'
import { newNames } from '../worksheets/names.ts'
import { copyRoles } from './roles.ts'

interface SectionRow {
  id: string
  name: string
  defaultFlag: number
  hideFlag: number
  position: number
}

/**
 * A copied application has everything but records: it is there to be filled anew. What is hidden comes along, hidden again, for
 * administrators only: the copy belongs to whoever made it, and shows them all of it.
 */
export function applicationCopyRoutes({ db, now }: Platform) {
  const routes = new Hono<SignedIn>()

  /** The copy stays in the organization of its original, so the right to make it is asked for there. */
  routes.post('/applications/:id/copy', async (c) => {
    const { userId } = c.var
    const {
      id: originalId,
      teamId: organizationId,
      name,
      ...look
    } = findApplication(db, userId, c.req.param('id'))
    demandRight(findMembership(db, userId, organizationId), operationCodes.createApplication)
    // The organization is part of the condition, so a group of another team isn't found and the
    // copy lands in no group, as when the body names none. The body is awaited here because the
    // callback below is synchronous.
    const group = db.get<{ id: string }>(
      'SELECT id FROM applicationGroups WHERE id = ? AND organizationId = ?',
      [(await readJson(c)).text('applicationGroupId'), organizationId],
    )
    const id = createOnce(c, db, () => {
      const id = newId()
      // `status` and `recycledAt` are left to the defaults of the schema: whatever the original's
      // state, the copy starts as `ENABLE`.
      db.insert('applications', {
        id,
        teamId: organizationId,
        groupId: group?.id ?? null,
        name: newNames[languageOf(c)].copyOf(name),
        description: look.description,
        icon: look.icon,
        iconColor: look.iconColor,
        ownerBy: userId,
        lastModifiedBy: userId,
        lastModifiedAt: now().toISOString(),
      })
      copyContents(db, userId, originalId, id)
      return id
    })
    return reply(c, { id })
  })

  return routes
}

function copyContents(db: Database, userId: string, originalId: string, applicationId: string): void {
  const catalogue = new Catalogue(db, userId)
  const seesHidden = catalogue.isAdministrator({ applicationId: originalId })
  // The right serves as the bound: 0 lets through only sections whose `hideFlag` is 0, while 1,
  // for an administrator, adds the hidden ones.
  const sections = db.all<SectionRow>(
    'SELECT id, name, defaultFlag, hideFlag, position FROM sections WHERE applicationId = ? AND hideFlag <= ?',
    [originalId, Number(seesHidden)],
  )
  const newSectionIds = new Map(sections.map(({ id }) => [id, newId()]))
  for (const section of sections) {
    db.insert('sections', { ...section, id: newSectionIds.get(section.id)!, applicationId })
  }

  const worksheets = db
    .all<{ id: string }>('SELECT id FROM worksheets WHERE applicationId = ? ORDER BY position, rowid', [
      originalId,
    ])
    .flatMap(({ id }) => (catalogue.opens(id) ? catalogue.find(id)! : []))
  // A worksheet whose section wasn't copied gets none, rather than pointing into the original
  // application.
  const newWorksheetIds = copyWorksheets(db, worksheets, ({ name, sectionId, position }) => ({
    applicationId,
    sectionId: newSectionIds.get(sectionId ?? '') ?? null,
    position,
    name,
  }))
  const newPageIds = copyCustomPages(
    db,
    catalogue,
    [originalId, applicationId],
    newSectionIds,
    newWorksheetIds,
  )
  // Comes last, as it needs the new ids of worksheets and pages alike, joined in one map.
  copyRoles(db, [originalId, applicationId], new Map([...newWorksheetIds, ...newPageIds]))
}
