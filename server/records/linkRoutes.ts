/*
 * Changes the links of one field by difference instead of by a whole new list. The request says
 * what to add and what to remove; the result is worked out from the record as it is when its turn
 * in the queue comes, and then saved as an ordinary draft.
 */
import { difference, uniq } from 'es-toolkit'
import { Hono } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { Refusal } from '../base/refusal.ts'
import { done } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { openDesk } from './desk.ts'
import { mayChange } from './mayChange.ts'
import { draftRecord } from './saving/draft.ts'
import { queueOf } from './queue.ts'
import { findRecord } from './reading.ts'
import { submitDraft } from './saving/save.ts'
import { findLinked, rowIdsIn } from './table.ts'

/** Adds links to a saved record and takes others away, whatever else happens to its field meanwhile. */
export function linkRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()
  const inTurn = queueOf(db)

  routes.post('/worksheets/:id/components/:componentId/update_reference_records', async (c) => {
    const fields = await readJson(c)
    const added = fields.texts('newReferenceRecordIds')
    const removed = fields.texts('deleteReferenceRecordIds')
    // Reading the record and saving it must share one turn. Outside it, another change could come
    // between and its links would be lost.
    return inTurn(async () => {
      const desk = openDesk(c, platform, c.req.param('id'), c.var.findGranted?.())
      const { worksheet } = desk
      const field = desk.findField(c.req.param('componentId'))
      if (field.type !== 'REFERENCE_RECORD') throw new Refusal(404, 'notFound')
      const record = findRecord(desk, fields.required('recordId'))
      if (!mayChange(desk, record, 'edit')) throw new Refusal(403, 'notAllowed')

      const linked = desk.follow(field).worksheet
      // One unknown id among the added refuses the whole request, before anything is saved.
      if (findLinked(db, linked.id, added).length < added.length) throw new Refusal(404, 'notFound')
      // From A and B, removing A and adding C gives B and C. An id both removed and added stays.
      const links = uniq([...difference(rowIdsIn(record, field.id), removed), ...added])
      // A field for a single link keeps the last one, so an added link replaces the old.
      const rowIds = field.referenceRecordType === 'MULTIPLE' ? links : links.slice(-1)

      await submitDraft(desk, draftRecord(desk, worksheet, { [field.id ?? '']: rowIds }, record))
      return done(c)
    })
  })

  return routes
}
