import type { MessageEvent, MessageRecord, MessageSegment } from '@/api/types/messages'
import type { TextKey } from '@/locales'

/** What a message says and where it leads. Texts that the server didn't send are empty. */
export type MessageContent =
  | { messageType: 'STATIC'; desc: string }
  /** Whatever is said of somebody, not only that they have joined. */
  | { messageType: 'MEMBER_JOIN_NOTICE'; userName: string; desc: string }
  | {
      messageType: 'MEMBER_INVITE' | 'MEMBER_APPLY_JOIN'
      userName: string
      desc: string
      memberInvitationId: string
    }
  | {
      messageType: 'NOTIFY' | 'APPROVAL' | 'WRITE'
      desc: string
      instanceId: string
      processTodoId: string
    }
  | { messageType: 'INSTANCE_ERROR'; desc: string }
  | { messageType: 'URL'; path: string; text: string; expired: boolean }

type SegmentOf<Type> = Extract<MessageSegment, { type: Type }>

/** The last part decides what kind of message it is. Undefined when it has nothing to say by itself. */
export function parseMessageContent({
  data,
  detail,
}: Pick<MessageRecord, 'data' | 'detail'>): MessageContent | undefined {
  const segments = data ?? []
  const last = segments.at(-1)
  const find = <Type extends MessageSegment['type']>(type: Type) =>
    segments.findLast((segment): segment is SegmentOf<Type> & MessageSegment => segment.type === type)

  if (last?.type === 'URL') {
    const { path, text, expired } = last
    return { messageType: 'URL', path, text, expired }
  }
  if (segments.every(({ type }) => type === 'STATIC') && last) {
    return { messageType: 'STATIC', desc: detail ?? '' }
  }
  if (!last || segments.length < 2) return undefined

  const desc = find('STATIC')?.text ?? ''
  const userName = find('USER')?.text ?? ''
  switch (last.type) {
    case 'STATIC':
      return segments[0]!.type === 'USER' ? { messageType: 'MEMBER_JOIN_NOTICE', userName, desc } : undefined
    case 'MEMBER_INVITE':
    case 'MEMBER_APPLY_JOIN':
      return { messageType: last.type, userName, desc, memberInvitationId: last.memberInvitationId ?? '' }
    case 'NOTIFY':
    case 'APPROVAL':
    case 'WRITE': {
      const { type: messageType, instanceId = '', processTodoId = '' } = last
      return { messageType, desc, instanceId, processTodoId }
    }
    case 'INSTANCE_ERROR':
      return { messageType: 'INSTANCE_ERROR', desc: (detail ?? '').split('。')[0]! }
    case 'USER':
      return undefined
    default:
      // The server may know more kinds than the app. For each that the app knows, the compiler wants a case.
      return void (last satisfies never)
  }
}

/** What a message is headed by, and whether its `detail` is rich text that holds what there is to read. */
const events: Record<MessageEvent, { title?: TextKey; isRich?: boolean }> = {
  WORKFLOW_NOTIFY: { title: 'e.dashboard.noticeTitle' },
  WORKFLOW_NOTIFY_RECORD: { title: 'e.dashboard.noticeTitle' },
  WORKFLOW_APPROVAL: { title: 'e.dashboard.WORKFLOW_APPROVAL' },
  WORKFLOW_WRITE: { title: 'e.dashboard.WORKFLOW_WRITE' },
  RECORD_EXPORT: { title: 'e.dashboard.worksheets', isRich: true },
  RECORD_EXPORT_PRINT: { title: 'e.dashboard.worksheets', isRich: true },
  MEMBER_INVITE: { title: 'e.dashboard.memberInvitation' },
  MEMBER_JOIN_NOTICE: { title: 'e.dashboard.memberInvitationNotice' },
  APPLICATION_UPDATE_OWNER: { title: 'e.dashboard.appPermissionNotice', isRich: true },
  ROLE_UPDATE: { title: 'e.dashboard.appPermissionNotice', isRich: true },
  PRIVILEGE_USER_REMOVE: { title: 'e.dashboard.teamPermissionNotice', isRich: true },
  APPLICATION_EXPORT: { isRich: true },
  MEMBER_APPROVE_JOIN: { isRich: true },
  MEMBER_REJECT_JOIN: { isRich: true },
  ORGANIZATION_APPLY_JOIN: { isRich: true },
  MEMBER_RESIGN: { isRich: true },
  RECORD_DOWNLOAD_ATTACHMENT: { isRich: true },
  RECORD_PRINT: { isRich: true },
}

const knownEvent = (event: string) =>
  Object.hasOwn(events, event) ? events[event as MessageEvent] : undefined

export const messageTitleKey = (event: string): TextKey => knownEvent(event)?.title ?? 'e.dashboard.SYSTEM'

export const hasRichDetail = ({ event, detail }: Pick<MessageRecord, 'event' | 'detail'>) =>
  Boolean(detail && knownEvent(event)?.isRich)
