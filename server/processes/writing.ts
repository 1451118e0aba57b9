/*
 * Lets the caller approve, refuse, transfer, endorse or fill in a task that is open for them. The
 * body is read first; then, in the database's queue, the task is looked up, checked against the
 * settings of its step, and changed through the engine. The verdicts, the transfer and the
 * endorsement share `act`, which wraps their synchronous work in one transaction. Filling goes its
 * own way, because saving a record is awaited and takes the closing of the task along as a
 * callback.
 */
import { Hono, type Context } from 'hono'
import type { ApprovalRequirementType, EndorsementType } from '../../src/api/types/approvals.ts'
import type { SignedIn } from '../access/caller.ts'
import { findMembership } from '../access/memberships.ts'
import { Fields, readJson } from '../base/fields.ts'
import { Refusal } from '../base/refusal.ts'
import { done } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { queueOf } from '../records/queue.ts'
import { submitDraft } from '../records/saving/save.ts'
import { readOwnPicture } from '../site/attachments.ts'
import { addApprover, completeFilling, decide, handOn, isAsked, type Note } from './engine.ts'
import { findOpenTask, type Part } from './part.ts'
import { demandRequiredFields, draftTaskRecord } from './record.ts'
import type { Verdict } from './votes.ts'

const longestComment = 200

/** Each acts on a task that waits for the caller. Whoever comes second is refused. */
export function processWritingRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()
  const inTurn = queueOf(db)

  /** One after the other, and all of it or nothing. */
  async function act(
    c: Context<SignedIn>,
    status: 'PENDING' | 'any',
    work: (part: Required<Part>, fields: Fields) => void,
  ) {
    // Read before queueing, so that a slow body doesn't hold up the other writers.
    const fields = await readJson(c)
    return inTurn(async () => {
      // Looked up only once it is this request's turn. Found any earlier, the task could have been
      // closed by the request ahead.
      const part = findOpenTask(c, platform, c.req.param('id'))
      if (status !== 'any' && part.task.status !== status) throw new Refusal(403, 'notAllowed')
      // `work` has to stay synchronous: nothing awaits it here, so whatever a promise did later
      // would fall outside the transaction.
      db.transaction(() => work(part, fields))
      return done(c)
    })
  }

  const verdicts: Record<string, Verdict> = { pass: 'APPROVED', refuse: 'REJECTED' }
  for (const [name, verdict] of Object.entries(verdicts)) {
    routes.post(`/approval_processes/:id/${name}`, (c) =>
      act(c, 'PENDING', ({ run, task }, fields) => {
        // Settings name the occasion, not the verdict. With `signRequiredTypes` of only OVERRULE,
        // `/refuse` without a signature gets a 400, while `/pass` goes through with null.
        const occasion = verdict === 'APPROVED' ? 'PASS' : 'OVERRULE'
        const signature = readSignature(c, fields)
        if (!signature && settingsOf({ run, task }).signRequiredTypes?.includes(occasion)) {
          throw new Refusal(400, 'fillIn', { field: 'signature' })
        }
        decide(platform, run, task, verdict, { ...readNote({ run, task }, fields, occasion), signature })
      }),
    )
  }

  routes.post('/approval_processes/:id/transfer', (c) =>
    act(c, 'any', ({ run, task }, fields) => {
      const { operationTypes = [], transferFlag } = settingsOf({ run, task })
      // A form to fill in and a decision have separate settings for this. Where the setting is
      // missing, the transfer is refused.
      const isAllowed = task.status === 'FILLING' ? transferFlag : operationTypes.includes('TRANSFER')
      if (!isAllowed) throw new Refusal(403, 'notAllowed')
      handOn(platform, run, task, readHandler(c, { run, task }, fields), readNote({ run, task }, fields))
    }),
  )

  routes.post('/approval_processes/:id/endorsement', (c) =>
    act(c, 'PENDING', ({ run, task }, fields) => {
      if (!settingsOf({ run, task }).operationTypes?.includes('ADD_APPROVER')) {
        throw new Refusal(403, 'notAllowed')
      }
      const type = fields.matching('type', /^ENDORSEMENT_(END|BEFORE)$/) as EndorsementType
      const person = readHandler(c, { run, task }, fields)
      // Refused with the same code and field as in `readHandler`, so both point at the person who
      // was chosen.
      if (isAsked(platform, run, person)) throw new Refusal(400, 'somebodyElse', { field: 'approvalBy' })
      addApprover(platform, run, task, person, type, readNote({ run, task }, fields))
    }),
  )

  /** Saves what the handler has changed. That completes a form to fill in; a decision is still to come. */
  routes.post('/approval_processes/:id/filling', async (c) => {
    const submitted = (await readJson(c)).map('fields')
    return inTurn(async () => {
      const { run, task } = findOpenTask(c, platform, c.req.param('id'))
      const { desk, draft } = draftTaskRecord(c, platform, { run, task }, submitted)
      // The check looks at the drafted values and comes first: when it throws, `completeFilling`
      // isn't reached and the form stays open.
      await submitDraft(desk, draft, () => {
        demandRequiredFields(desk, draft, { run, task })
        if (task.status === 'FILLING') completeFilling(platform, run, task)
      })
      return done(c)
    })
  })

  function readSignature(c: Context<SignedIn>, fields: Fields): string | null {
    if (!fields.has('signature')) return null
    return readOwnPicture(db, c.var.userId, new Fields(fields.value('signature')), 'id')
  }

  /** Somebody else of the same organization. */
  function readHandler(c: Context<SignedIn>, { run }: Part, fields: Fields): string {
    const userId = fields.required('approvalBy')
    // Membership counts in the organization of the run. Without one the type is undefined, which
    // is refused like any type but PERMANENT.
    const isStaff = findMembership(db, userId, run.organizationId)?.memberType === 'PERMANENT'
    if (userId === c.var.userId || !isStaff) {
      throw new Refusal(400, 'somebodyElse', { field: 'approvalBy' })
    }
    return userId
  }

  return routes
}

/**
 * Goes by the step of the task, in the steps that the run keeps. Without settings the result is
 * empty: nothing optional is allowed, and no signature or remark is demanded.
 */
const settingsOf = ({ run, task }: Required<Part>) => run.steps[task.step]?.settings ?? {}

/**
 * Transfer and endorsement pass no occasion, so a step that demands a remark for OVERRULE demands
 * one for them too.
 */
function readNote(
  part: Required<Part>,
  fields: Fields,
  occasion: ApprovalRequirementType = 'OVERRULE',
): Note {
  const isDemanded = settingsOf(part).remarkRequiredTypes?.includes(occasion)
  const context = isDemanded
    ? fields.required('context', longestComment)
    : fields.text('context', longestComment)
  return { context: context.trim() }
}
