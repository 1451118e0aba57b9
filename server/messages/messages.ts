/*
 * Lists, counts and marks as read the messages of the signed-in person. The list, the statistics
 * and read_all share the condition ownMessages and its parameters from own, so that they agree on
 * which messages the caller has at hand. Marking single messages goes by their owner and id
 * instead.
 */
import { Hono, type Context } from 'hono'
import type { MessageRecord, MessageSegment, MessageStatistics } from '../../src/api/types/messages.ts'
import type { SignedIn } from '../access/caller.ts'
import { organizationsAtHand } from '../access/memberships.ts'
import { readJson } from '../base/fields.ts'
import { readPaging } from '../base/paging.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'

/**
 * As the database holds it: the flag as 0 or 1, the segments as JSON text.
 */
type Row = Omit<MessageRecord, 'readFlag' | 'data'> & { readFlag: number; data: string }

/**
 * The caller's messages of the organizations at hand, and those that belong to none. Files can also have been asked for in
 * another organization, by a link that led there. They are found here as long as the caller belongs to it.
 */
const ownMessages = `
  FROM messages WHERE userId = ?
  AND (
    organizationId IS NULL
    OR organizationId IN (SELECT value FROM json_each(?))
    OR event IN ('RECORD_EXPORT', 'RECORD_EXPORT_PRINT') AND organizationId IN (
      SELECT organizationId FROM memberships
      WHERE memberships.userId = messages.userId AND memberStatus = 'ACTIVE'
    )
  )`

export function messageRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  // In the order of the question marks in ownMessages, so these have to come before the parameters
  // of a query's own conditions. The organizations travel as one JSON array, which json_each takes
  // apart.
  const own = ({ var: { userId, membership } }: Context<SignedIn>) => [
    userId,
    JSON.stringify(organizationsAtHand(db, userId, membership?.organizationId)),
  ]

  routes.get('/messages', (c) => {
    const { type, readFlag } = c.req.query()
    // A filter that is left out becomes null, and coalesce then compares the column with itself.
    // The rowid settles the order of messages of the same moment, so that pages don't overlap.
    const { records, total } = db.page<Row>(
      `SELECT id, event, createdAt, readFlag, data, detail ${ownMessages}
       AND type = coalesce(?, type) AND readFlag = coalesce(?, readFlag) ORDER BY createdAt DESC, rowid DESC`,
      [...own(c), type || null, readFlag ? Number(readFlag === 'true') : null],
      readPaging(c),
    )
    return reply(c, { records: records.map(toMessage), total })
  })

  routes.get('/messages/statistics', (c) => {
    const unread = db.all<{ type: string; count: number }>(
      `SELECT type, COUNT(*) AS count ${ownMessages} AND readFlag = 0 GROUP BY type`,
      own(c),
    )
    // A type without unread messages has no row in the result and counts as 0.
    const countOf = (type: string) => unread.find((entry) => entry.type === type)?.count ?? 0
    const unReadNotifyCount = countOf('NOTIFY')
    const unReadWorkflowCount = countOf('WORKFLOW')
    return reply<MessageStatistics>(c, {
      unReadCount: unReadNotifyCount + unReadWorkflowCount,
      unReadNotifyCount,
      unReadWorkflowCount,
    })
  })

  routes.put('/messages/read', async (c) => {
    const ids = (await readJson(c)).texts('ids')
    db.transaction(() => {
      // The condition on userId leaves the messages of others alone. An id that isn't the caller's
      // changes nothing and raises no error.
      for (const id of ids)
        db.run('UPDATE messages SET readFlag = 1 WHERE userId = ? AND id = ?', [c.var.userId, id])
    })
    return done(c)
  })

  // A GET that writes: it marks what the list without filters would show.
  routes.get('/messages/read_all', (c) => {
    db.run(`UPDATE messages SET readFlag = 1 WHERE id IN (SELECT id ${ownMessages})`, own(c))
    return done(c)
  })

  return routes
}

const toMessage = ({ readFlag, data, ...row }: Row): MessageRecord => ({
  ...row,
  readFlag: readFlag === 1,
  data: JSON.parse(data) as MessageSegment[],
})
