/*
 * Creates, changes and deletes records, and tells whether a value is still free in a field. The
 * three that write read their body first and do all else in the queue of the database: open a
 * desk, check the caller's rights, then save. Checking a value writes nothing and doesn't queue.
 */
import { Hono } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { openDesk } from './desk.ts'
import { draftRecord } from './saving/draft.ts'
import { mayChange } from './mayChange.ts'
import { queueOf } from './queue.ts'
import { findRecord } from './reading.ts'
import { deleteRecords, isFree, submitDraft } from './saving/save.ts'
import { toStoredValue } from './saving/submitted.ts'
import { findCreated } from './table.ts'

export function recordWritingRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()
  const inTurn = queueOf(db)

  /** A client that got no answer sends its record again with the same `idempotency-key`, and gets the one that is there. */
  routes.post('/worksheets/:id/records', async (c) => {
    // The body is read before the turn begins, so a slow client doesn't hold up the others.
    const submitted = (await readJson(c)).map('fields')
    const creationKey = c.req.header('idempotency-key') ?? null
    return inTurn(async () => {
      const desk = openDesk(c, platform, c.req.param('id'))
      const { worksheet, presenter } = desk
      if (!desk.catalogue.mayAddTo(worksheet)) throw new Refusal(403, 'notAllowed')

      // This has to happen within the turn: two sendings of one record could otherwise both find
      // nothing and create it twice. Without a key nothing is found, and each request makes a
      // record of its own.
      const known = findCreated(db, worksheet.id, creationKey, c.var.userId)
      if (known) return reply(c, presenter.showOnPage(worksheet, known))

      const draft = draftRecord(desk, worksheet, submitted)
      // The key must be in the record before it is saved, since `findCreated` looks for it there.
      draft.record.creationKey = creationKey
      await submitDraft(desk, draft)
      return reply(c, presenter.showOnPage(worksheet, findRecord(desk, draft.record.id)))
    })
  })

  /** Fields that the caller doesn't mention stay as they are. The answer holds what was written: the record has to be read. */
  routes.put('/worksheets/:id/records/:recordId', async (c) => {
    const submitted = (await readJson(c)).map('fields')
    return inTurn(async () => {
      const desk = openDesk(c, platform, c.req.param('id'))
      const record = findRecord(desk, c.req.param('recordId'))
      if (!mayChange(desk, record, 'edit')) throw new Refusal(403, 'notAllowed')
      await submitDraft(desk, draftRecord(desk, desk.worksheet, submitted, record))
      return reply(c, { id: record.id, fields: submitted })
    })
  })

  routes.delete('/worksheets/:id/records/batch_delete', async (c) => {
    const ids = (await readJson(c)).texts('recordIds')
    return inTurn(async () => {
      const desk = openDesk(c, platform, c.req.param('id'))
      const records = ids.map((id) => findRecord(desk, id))
      // All records are found and checked before the first is deleted, so one that the caller may
      // not delete keeps the whole batch.
      if (!records.every((record) => mayChange(desk, record, 'delete'))) throw new Refusal(403, 'notAllowed')
      await deleteRecords(desk, records)
      return done(c)
    })
  })

  routes.post('/worksheets/:id/records/check_field_unique', async (c) => {
    const desk = openDesk(c, platform, c.req.param('id'), Catalogue.ofCaller(c, db))
    const fields = await readJson(c)
    const component = desk.findField(fields.required('componentId'))
    // The value is brought into its stored form before it is compared. The answer is true when it
    // is free.
    const value = toStoredValue(fields.value('value'), component, desk.context)
    return reply(c, isFree(db, desk.worksheet.id, component, value))
  })

  return routes
}
