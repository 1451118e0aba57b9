import type { Context } from 'hono'
import { callerAsMember, type SignedIn } from '../access/caller.ts'
import { organizationsAtHand } from '../access/memberships.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { isOpen, readRun, readTask, type Run, type Task } from './store.ts'

/** What the caller has to do with a run: a task of their own, or that they have started it. */
export interface Part {
  run: Run
  task?: Task
}

/** By the id of a task or, for the applicant, by that of the run. */
export function findPart(c: Context<SignedIn>, { db }: Platform, id = ''): Part {
  const { userId, organizationId } = callerAsMember(c)
  const task = readTask(db, id)
  const run = readRun(db, task?.runId ?? id)
  const person = task ? task.userId : run?.applicantId
  const organizations = organizationsAtHand(db, userId, organizationId)
  if (!run || person !== userId || !organizations.includes(run.organizationId))
    throw new Refusal(404, 'notFound')
  return { run, task }
}

/** A task that still waits for the caller. */
export function findOpenTask(c: Context<SignedIn>, platform: Platform, id?: string): Required<Part> {
  const { run, task } = findPart(c, platform, id)
  if (!task) throw new Refusal(403, 'notAllowed')
  if (!isOpen(task)) throw new Refusal(400, 'alreadyHandled')
  return { run, task }
}
