/*
 * Adds views to a worksheet and puts them in order. Both routes first open the worksheet for the
 * caller and check the right to create there, then read the body and write to the database.
 */
import { Hono, type Context } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { createOnce } from '../access/once.ts'
import { Refusal } from '../base/refusal.ts'
import { done } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from './catalogue.ts'
import type { StoredWorksheet } from './stored.ts'
import { addView } from './views.ts'

export function viewRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.post('/worksheets/:id/views', async (c) => {
    const worksheet = openToArrange(c)
    const fields = await readJson(c)
    // Tables are the one type accepted here, which is why the type isn't passed on: `addView`
    // falls back to TABLE.
    if (fields.required('type') !== 'TABLE') throw new Refusal(400, 'invalidValue', { field: 'type' })
    // A request repeated with the same idempotency key must not add a second view.
    createOnce(c, db, () =>
      addView(db, worksheet.id, {
        name: fields.required('name', 50),
        hideComponentIds: fields.texts('hideComponentIds'),
      }),
    )
    return done(c)
  })

  routes.put('/worksheets/:id/views/batch_sort', async (c) => {
    const { id: worksheetId } = openToArrange(c)
    const viewIds = (await readJson(c)).texts('viewIds')
    db.transaction(() => {
      viewIds.forEach((id, position) => {
        // The index in the list becomes the position. An id that belongs to another worksheet
        // matches no row and changes nothing.
        db.run('UPDATE views SET position = ? WHERE id = ? AND worksheetId = ?', [position, id, worksheetId])
      })
    })
    return done(c)
  })

  /** Views are arranged by everybody who adds records to them. */
  function openToArrange(c: Context<SignedIn>): StoredWorksheet {
    const catalogue = new Catalogue(db, c.var.userId)
    const worksheet = catalogue.open(c.req.param('id') ?? '')
    // Rights that don't mention `create` leave it open; only an explicit false refuses.
    if (catalogue.rightsIn(worksheet).create === false) throw new Refusal(403, 'notAllowed')
    return worksheet
  }

  return routes
}
