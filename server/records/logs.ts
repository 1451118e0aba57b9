import { Hono } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { done } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { openDesk } from './desk.ts'
import { findRecord } from './reading.ts'

export const logSchema = `
-- What was done with a record, apart from its changes.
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

/** The client tells what the platform can't see by itself: that a file of a record was downloaded. */
export function recordLogRoutes(platform: Platform) {
  const routes = new Hono<SignedIn>()

  routes.post('/worksheets/:id/records/:recordId/logs', async (c) => {
    const desk = openDesk(c, platform, c.req.param('id'))
    const record = findRecord(desk, c.req.param('recordId'))
    const fields = await readJson(c)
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
