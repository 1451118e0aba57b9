import { Hono } from 'hono'
import type { ApprovalStatistic } from '../../src/api/types/applications.ts'
import { callerAsMember, type SignedIn } from '../access/caller.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'

export function approvalRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/approval_processes/statistic', (c) => {
    const { userId, organizationId } = callerAsMember(c)
    const countOpen = (copyFlag: number) =>
      db.count(
        'SELECT id FROM processTodos WHERE userId = ? AND organizationId = ? AND copyFlag = ? AND done = 0',
        [userId, organizationId, copyFlag],
      )
    return reply<ApprovalStatistic>(c, { waitingProcessed: countOpen(0), waitingSee: countOpen(1) })
  })

  return routes
}
