/*
 * Turns stored runs and tasks into the answers of the approval API. Lists take single entries; the
 * detail view builds on the same entry and adds the settings of a step and the course of the run.
 * That course begins with the trigger, followed by the steps that have tasks. People are looked up
 * by id on each call, so they appear with their present nickname and avatar.
 */
import type { Context } from 'hono'
import type {
  ApprovalPerson,
  ApprovalTask,
  ApprovalTaskDetail,
  ProcessFlowTask,
  ProcessHandler,
  ProcessNodeStatus,
} from '../../src/api/types/approvals.ts'
import type { Attachment, MemberValue } from '../../src/core/fields/types.ts'
import type { Database } from '../base/database.ts'
import { languageOf } from '../base/language.ts'
import { describeFile, pictureSizes } from '../site/attachments.ts'
import { visitorNames } from '../users/visitor.ts'
import type { Part } from './part.ts'
import { isOpen, listTasks, type Run, type Task } from './store.ts'

/** Of a task or a run, as lists show either. */
export type Entry = Omit<ApprovalTask, 'applicantBy'> & Pick<Run, 'applicantId'>

/**
 * The applicant's id is taken out of the entry and a described person put in its place.
 */
export function describeEntry(c: Context, db: Database, { applicantId, ...entry }: Entry): ApprovalTask {
  return { ...entry, applicantBy: describeApplicant(c, db, applicantId) }
}

export function describePart(c: Context, db: Database, { run, task }: Part): ApprovalTaskDetail {
  const { name, worksheetId, applicationId, applicantId } = run
  // A task and a run share these four fields, so either can fill the entry. The task comes first,
  // as its title may be hidden where the run's isn't.
  const { id, detail, status, startedAt } = task ?? run
  const entry = { id, name, detail, worksheetId, applicationId, applicantId, startedAt }
  return {
    // Without a task, the caller is the applicant. The true state would offer them the decision of others.
    ...describeEntry(c, db, { ...entry, status: !task && isOpen(run) ? 'READ' : status }),
    processNode: { extra: run.steps[task?.step ?? run.step]?.settings ?? null },
    processFlow: { processTasks: [describeStart(c, db, run), ...describeSteps(c, db, run)] },
  }
}

/**
 * The trigger is shown as a node of its own under the run's id. It is over the moment it starts,
 * so both times are the same.
 */
function describeStart(c: Context, db: Database, run: Run): ProcessFlowTask {
  const { id, name, triggerType, startedAt, applicantId } = run
  return {
    nodeId: id,
    name,
    nodeType: 'TRIGGER',
    triggerType,
    status: 'END',
    startedAt,
    endedAt: startedAt,
    processHandlers: [{ applicantBy: describeApplicant(c, db, applicantId) }],
  }
}

/** The steps that the run has reached. */
function describeSteps(c: Context, db: Database, run: Run): ProcessFlowTask[] {
  const tasks = listTasks(db, run.id)
  return run.steps.flatMap(({ id, name, type, approvalType }, place) => {
    const own = tasks.filter(({ step }) => step === place)
    // A step without tasks is left out, whether the run hasn't come to it or found no handlers
    // there. It also makes sure that a first task exists below.
    if (!own.length) return []
    const status = statusOf(run, place)
    // A closed step ended with the latest change to one of its tasks. The times are sorted as
    // text, which works as long as they share one ISO format.
    return {
      nodeId: id,
      name,
      nodeType: type,
      approvalType,
      status,
      startedAt: own[0]!.startedAt,
      endedAt:
        status === 'PENDING'
          ? null
          : own
              .map(({ lastModifiedAt }) => lastModifiedAt)
              .sort()
              .at(-1)!,
      processHandlers: own.map((task) => describeHandler(c, db, task)),
    }
  })
}

function statusOf(run: Run, place: number): ProcessNodeStatus {
  // Copies don't move the run's own step, so a copy sent after the current step counts as ended
  // even while that step is pending.
  if (place !== run.step) return 'END'
  if (isOpen(run)) return 'PENDING'
  // Only the step where the run stopped shows the bad end. If step 1 rejects, step 0 still says
  // END and step 1 says TERMINATE.
  return run.status === 'REJECTED' || run.status === 'TERMINATE' ? 'TERMINATE' : 'END'
}

function describeHandler(
  c: Context,
  db: Database,
  { status, userId, context, signature }: Task,
): ProcessHandler {
  // The task keeps just the id of an attachment. If there is none, or its row is gone, the answer
  // has null.
  const picture = signature
    ? db.get<Pick<Attachment, 'id' | 'name'>>('SELECT id, name FROM attachments WHERE id = ?', [signature])
    : undefined
  return {
    status,
    approvalBy: describePerson(c, db, userId),
    context,
    signature: picture ? describeFile(c, picture) : null,
  }
}

const describeApplicant = (c: Context, db: Database, id: string | null) =>
  id === null ? { id: '', nickname: visitorNames[languageOf(c)], avatars: null } : describePerson(c, db, id)

/** People may have left the organization since, so it takes no membership. */
function describePerson(c: Context, db: Database, id: string): ApprovalPerson | null {
  const user = db.get<{ id: string; nickname: string; avatar: string | null }>(
    'SELECT id, nickname, avatar FROM users WHERE id = ?',
    [id],
  )
  if (!user) return null
  // The stored avatar is kept out of the answer, which gets the picture's sizes instead.
  const { avatar, ...person } = user
  return { ...person, avatars: (pictureSizes(c, avatar) ?? null) as MemberValue['avatars'] }
}
