/*
 * Creates, renames, hides and sorts the sections of an application, and orders what stands in
 * them. Each route begins with findOwnApplication, which refuses whoever can't see the application
 * or may not run it. The statements that sort and rename name the application too, so a section id
 * from another one matches no row.
 */
import { Hono } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { createOnce } from '../access/once.ts'
import { Refusal } from '../base/refusal.ts'
import { done } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { findOwnApplication } from './visible.ts'

const longestName = 30

/** An application's worksheets stand in sections. The default one has no name and always comes first. */
export function sectionRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.post('/applications/:id/sections', async (c) => {
    const { id: applicationId } = findOwnApplication(db, c.var.userId, c.req.param('id'))
    const name = (await readJson(c)).required('name', longestName)
    const id = createOnce(c, db, () => {
      const id = newId()
      // The default section counts as well: beside it and two others, the new one gets 3 and
      // stands behind those that sorting numbered 1 and 2.
      const position = db.count('SELECT id FROM sections WHERE applicationId = ?', [applicationId])
      db.insert('sections', { id, applicationId, name, position })
      return id
    })
    // A second try after a lost answer may bring another name.
    db.update('sections', id, { name })
    return done(c)
  })

  routes.put('/applications/:id/sections/batch_sort', async (c) => {
    const { id: applicationId } = findOwnApplication(db, c.var.userId, c.req.param('id'))
    const sectionIds = (await readJson(c)).texts('sectionIds')
    db.transaction(() => {
      // Numbers start at 1, which leaves 0 free in front for the default section. An id that
      // matches nothing still uses up its number, and a section that isn't in the list keeps its
      // old position.
      sectionIds.forEach((id, index) => {
        db.run('UPDATE sections SET position = ? WHERE id = ? AND applicationId = ? AND defaultFlag = 0', [
          index + 1,
          id,
          applicationId,
        ])
      })
    })
    return done(c)
  })

  routes.put('/applications/:id/sections/:sectionId', async (c) => {
    const { id: applicationId } = findOwnApplication(db, c.var.userId, c.req.param('id'))
    const fields = await readJson(c)
    // Writes both columns each time: a request without hideFlag makes a hidden section visible
    // again.
    const changed = db.run(
      'UPDATE sections SET name = ?, hideFlag = ? WHERE id = ? AND applicationId = ? AND defaultFlag = 0',
      [
        fields.required('name', longestName),
        fields.flag('hideFlag') ?? false,
        c.req.param('sectionId'),
        applicationId,
      ],
    )
    // No row matched: the section is unknown, belongs to another application or is the default
    // one. Saving the same values again does match, as SQLite counts the rows it matched.
    if (!changed) throw new Refusal(404, 'notFound')
    return done(c)
  })

  /** The order of the worksheets and custom pages in a section. */
  routes.put('/applications/:id/sections/:sectionId/batch_sort', async (c) => {
    const { id: applicationId } = findOwnApplication(db, c.var.userId, c.req.param('id'))
    const worksheetIds = (await readJson(c)).texts('worksheetIds')
    db.transaction(() => {
      worksheetIds.forEach((id, index) => {
        // The list mixes both kinds without saying which is which, so each id is tried in both
        // tables. They share one numbering: a worksheet, a page and a worksheet get 0, 1 and 2.
        for (const table of ['worksheets', 'customPages']) {
          db.run(`UPDATE ${table} SET position = ? WHERE id = ? AND sectionId = ? AND applicationId = ?`, [
            index,
            id,
            c.req.param('sectionId'),
            applicationId,
          ])
        }
      })
    })
    return done(c)
  })

  return routes
}
