/*
 * Answers what people want to know about processes: their tasks and runs, how many tasks wait, one
 * entry with its record, and the processes of an application. Overdue changes are made first, so
 * each answer is read from tidied data. Access rests on the caller's membership and on findPart,
 * or on findApplication for the list of processes.
 */
import { Hono } from 'hono'
import type { ApprovalStatistic, WorkflowProcess } from '../../src/api/types/approvals.ts'
import { callerAsMember, type SignedIn } from '../access/caller.ts'
import { organizationsAtHand } from '../access/memberships.ts'
import { findApplication } from '../applications/visible.ts'
import { readPaging } from '../base/paging.ts'
import { reply } from '../base/reply.ts'
import { timeZoneOf } from '../base/timeZone.ts'
import type { Platform } from '../platform.ts'
import { describeEntry, describePart } from './describe.ts'
import { listEntries } from './list.ts'
import { findPart } from './part.ts'
import { showRecord } from './record.ts'
import { changeTask } from './store.ts'
import { tidyProcesses } from './upkeep.ts'

export function processReadingRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()

  // Also in front of the decisions, whose routes follow these.
  routes.use('*', async (_, next) => {
    // Runs before next, so the routes behind it don't see a state that tidying is about to change.
    tidyProcesses(platform)
    await next()
  })

  routes.get('/approval_processes', (c) => {
    // The range of days in the query is reckoned by the caller's clock.
    const place = { timeZone: timeZoneOf(c) }
    const { records, total } = listEntries(db, callerAsMember(c), c.req.query(), place, readPaging(c))
    return reply(c, { records: records.map((entry) => describeEntry(c, db, entry)), total })
  })

  // Has to stand before the route with :id, which would otherwise take "statistic" for an id.
  routes.get('/approval_processes/statistic', (c) => {
    const { userId, organizationId } = callerAsMember(c)
    const organizations = JSON.stringify(organizationsAtHand(db, userId, organizationId))
    // The statuses travel as one JSON array, so a single placeholder serves one or several.
    const count = (...statuses: string[]) =>
      db.count(
        `SELECT processTasks.id FROM processTasks JOIN processRuns ON processRuns.id = runId
         WHERE userId = ? AND organizationId IN (SELECT value FROM json_each(?))
         AND processTasks.status IN (SELECT value FROM json_each(?))`,
        [userId, organizations, JSON.stringify(statuses)],
      )
    return reply<ApprovalStatistic>(c, {
      waitingProcessed: count('PENDING', 'FILLING'),
      waitingSee: count('UNREAD'),
    })
  })

  routes.get('/approval_processes/:id', (c) =>
    reply(c, describePart(c, db, findPart(c, platform, c.req.param('id')))),
  )

  /** A copy is read once its record was looked at, or found to be gone. */
  routes.get('/approval_processes/:id/show_record', (c) => {
    // Refuses strangers before the status is touched. An applicant's part has no task, so nothing
    // is marked as read.
    const part = findPart(c, platform, c.req.param('id'))
    if (part.task?.status === 'UNREAD') changeTask(platform, part.task, { status: 'READ' })
    return reply(c, showRecord(c, platform, part))
  })

  routes.get('/workflow_processes', (c) => {
    // A missing applicationId is looked up as an empty one, and the query then uses the id of the
    // application found.
    const application = findApplication(db, c.var.userId, c.req.query('applicationId') ?? '')
    return reply(
      c,
      db.page<WorkflowProcess>(
        `SELECT processes.id, processes.name FROM processes JOIN worksheets ON worksheets.id = worksheetId
         WHERE applicationId = ? ORDER BY processes.name`,
        [application.id],
        readPaging(c),
      ),
    )
  })

  return routes
}
