/*
 * Keeps the log table and the two routes around it. Reading hands the record to listHistory, which
 * words the rows for the caller, and pages the result. Writing takes only what a client reports
 * about a download; the time and the user come from the server, not from the request.
 */
import { Hono } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { languageOf } from '../base/language.ts'
import { readPaging, takePage } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { isSwitchedOn } from '../worksheets/switches.ts'
import { openDesk } from './desk.ts'
import { listHistory } from './history.ts'
import { findRecord } from './reading.ts'

/**
 * Only the worksheet and the user are foreign keys. recordId isn't one, so the database doesn't
 * tie an entry to a record that still exists.
 */
export const logSchema = `
-- What was done with a record since it was made.
CREATE TABLE recordLogs (
  id TEXT PRIMARY KEY,
  worksheetId TEXT NOT NULL REFERENCES worksheets ON DELETE CASCADE,
  recordId TEXT NOT NULL,
  event TEXT NOT NULL,
  data TEXT NOT NULL,
  operationBy TEXT NOT NULL REFERENCES users,
  operationAt TEXT NOT NULL
);
CREATE INDEX logsOfRecord ON recordLogs (recordId);
`

export function recordLogRoutes(platform: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/worksheets/:id/records/:recordId/get_operation_logs', (c) => {
    const desk = openDesk(c, platform, c.req.param('id'))
    if (!isSwitchedOn('WORKSHEET_LOG', desk.worksheet, desk.catalogue)) throw new Refusal(403, 'notAllowed')
    const entries = listHistory(desk, findRecord(desk, c.req.param('recordId')), languageOf(c))
    // The page is cut after the wording, because entries that the reader may not see fall out only
    // there. Cut in the query, pages would come out short.
    return reply(c, takePage(entries, readPaging(c)))
  })

  /** The client tells what the platform can't see by itself: that a file was downloaded. */
  routes.post('/worksheets/:id/records/:recordId/logs', async (c) => {
    const desk = openDesk(c, platform, c.req.param('id'), c.var.findGranted?.())
    const record = findRecord(desk, c.req.param('recordId'))
    const fields = await readJson(c)
    // These five are picked by name, so that anything else in the data isn't stored. listHistory
    // later uses componentId to decide who may read the entry.
    const { componentId, componentName, componentType, oldValue, newValue } = fields.map('data')
    platform.db.insert('recordLogs', {
      id: newId(),
      worksheetId: desk.worksheet.id,
      recordId: record.id,
      event: fields.matching('event', /^RECORD_EXPORT_ATTACHMENT$/),
      data: JSON.stringify({ componentId, componentName, componentType, oldValue, newValue }),
      operationBy: c.var.userId,
      operationAt: platform.now().toISOString(),
    })
    return done(c)
  })

  return routes
}
