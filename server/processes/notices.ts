/*
 * Turns the progress of a process into messages for the people involved. The state of a task or
 * run picks a notice, which pairs an event and a kind of link with a wording per language. Both
 * exported functions then go through send, which words it for the reader, adds the place in the
 * process that the link leads to and passes it to sendMessage.
 */
import type { ApprovalTaskStatus } from '../../src/api/types/approvals.ts'
import type { MessageEvent, MessageSegment } from '../../src/api/types/messages.ts'
import type { AppLocale } from '../../src/core/context.ts'
import { sendMessage } from '../messages/notices.ts'
import type { Platform } from '../platform.ts'
import { nicknameOf, readerLanguage } from '../users/accounts.ts'
import { visitorNames } from '../users/visitor.ts'
import type { Run, Task } from './store.ts'

/**
 * Record asks for a wording in every AppLocale, so a new language won't compile until all notices
 * have it.
 */
interface Notice {
  event: MessageEvent
  link: 'APPROVAL' | 'WRITE' | 'NOTIFY'
  say: Record<AppLocale, (person: string, subject: string) => string>
}

/** What the handler of a new task is told, by its state. */
const asks: Partial<Record<ApprovalTaskStatus, Notice>> = {
  PENDING: {
    event: 'WORKFLOW_APPROVAL',
    link: 'APPROVAL',
    say: {
      'en-us': (person, subject) => `${person} asks for your approval: ${subject}`,
      id: (person, subject) => `${person} meminta persetujuan Anda: ${subject}`,
      'zh-hk': (person, subject) => `${person}請你審批：${subject}`,
      'zh-cn': (person, subject) => `${person}请你审批：${subject}`,
    },
  },
  FILLING: {
    event: 'WORKFLOW_WRITE',
    link: 'WRITE',
    say: {
      'en-us': (person, subject) => `Please fill in for ${person}: ${subject}`,
      id: (person, subject) => `Mohon isi untuk ${person}: ${subject}`,
      'zh-hk': (person, subject) => `請填寫${person}提交的：${subject}`,
      'zh-cn': (person, subject) => `请填写${person}提交的：${subject}`,
    },
  },
  UNREAD: {
    event: 'WORKFLOW_NOTIFY_RECORD',
    link: 'NOTIFY',
    say: {
      'en-us': (person, subject) => `A copy for you, from ${person}: ${subject}`,
      id: (person, subject) => `Tembusan untuk Anda dari ${person}: ${subject}`,
      'zh-hk': (person, subject) => `${person}抄送給你：${subject}`,
      'zh-cn': (person, subject) => `${person}抄送给你：${subject}`,
    },
  },
}

/**
 * The person is ignored here and in the refusal, because the reader is the applicant.
 */
const approved: Notice['say'] = {
  'en-us': (_, subject) => `Approved: ${subject}`,
  id: (_, subject) => `Disetujui: ${subject}`,
  'zh-hk': (_, subject) => `已通過：${subject}`,
  'zh-cn': (_, subject) => `已通过：${subject}`,
}
const refused: Notice['say'] = {
  'en-us': (_, subject) => `Refused: ${subject}`,
  id: (_, subject) => `Ditolak: ${subject}`,
  'zh-hk': (_, subject) => `已拒絕：${subject}`,
  'zh-cn': (_, subject) => `已拒绝：${subject}`,
}

/**
 * A task in a state that asks doesn't list, such as READ, sends nothing.
 */
export function tellHandler(platform: Platform, run: Run, task: Task): void {
  const notice = asks[task.status]
  const { id, userId, step, detail } = task
  if (notice) send(platform, run, notice, { to: userId, step, processTodoId: id, detail })
}

/** Whoever started the process hears how it ended. */
export function tellApplicant(platform: Platform, run: Run): void {
  // Everything but REJECTED reads as approved, so call this for a run that was decided.
  const say = run.status === 'REJECTED' ? refused : approved
  const notice: Notice = { event: 'WORKFLOW_NOTIFY', link: 'NOTIFY', say }
  // The applicant has no task, so the id of the run stands in for it. findPart accepts either.
  const { id, applicantId, step, detail } = run
  if (applicantId === null) return
  send(platform, run, notice, { to: applicantId, step, processTodoId: id, detail })
}

function send(
  platform: Platform,
  run: Run,
  { event, link, say }: Notice,
  { to, step, processTodoId, detail }: { to: string; step: number; processTodoId: string; detail: string },
): void {
  // The reader's language counts, not that of whoever caused the message.
  const language = readerLanguage(platform.db, to)
  const { applicantId } = run
  const applicant = applicantId === null ? visitorNames[language] : nicknameOf(platform.db, applicantId)
  // An empty detail is dropped along with its separator: "Leave request · Sailing", or just "Leave
  // request".
  const text = say[language](applicant, [run.name, detail].filter(Boolean).join(' · '))
  const place = { instanceId: run.id, nodeId: run.steps[step]?.id ?? '', processTodoId }
  // A NOTIFY segment also carries the run's name as its text.
  const segment: MessageSegment =
    link === 'NOTIFY' ? { type: link, text: run.name, ...place } : { type: link, ...place }
  sendMessage(platform, {
    to,
    organizationId: run.organizationId,
    type: 'WORKFLOW',
    event,
    data: [{ type: 'STATIC', text }, segment],
    detail: text,
  })
}
