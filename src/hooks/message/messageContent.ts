import type { MessageRecord, MessageSegment } from '@/api/types/messages'
import type { TextKey } from '@/locales'

/** What a message says and where it leads. Texts that the server didn't send are empty. */
export type MessageContent =
  | { messageType: 'STATIC'; desc: string }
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
    default:
      return undefined
  }
}

const titleKeys: Record<string, TextKey> = {
  WORKFLOW_NOTIFY: 'e.dashboard.noticeTitle',
  WORKFLOW_NOTIFY_RECORD: 'e.dashboard.noticeTitle',
  WORKFLOW_APPROVAL: 'e.dashboard.WORKFLOW_APPROVAL',
  WORKFLOW_WRITE: 'e.dashboard.WORKFLOW_WRITE',
  RECORD_EXPORT: 'e.dashboard.worksheets',
  RECORD_EXPORT_PRINT: 'e.dashboard.worksheets',
  MEMBER_INVITE: 'e.dashboard.memberInvitation',
  MEMBER_JOIN_NOTICE: 'e.dashboard.memberInvitationNotice',
  APPLICATION_UPDATE_OWNER: 'e.dashboard.appPermissionNotice',
  ROLE_UPDATE: 'e.dashboard.appPermissionNotice',
  PRIVILEGE_USER_REMOVE: 'e.dashboard.teamPermissionNotice',
}

export const messageTitleKey = (event: string): TextKey => titleKeys[event] ?? 'e.dashboard.SYSTEM'

/** Their `detail` is rich text and holds what there is to read. */
const richTextEvents = [
  'APPLICATION_EXPORT',
  'RECORD_EXPORT',
  'RECORD_EXPORT_PRINT',
  'APPLICATION_UPDATE_OWNER',
  'ROLE_UPDATE',
  'MEMBER_APPROVE_JOIN',
  'MEMBER_REJECT_JOIN',
  'ORGANIZATION_APPLY_JOIN',
  'PRIVILEGE_USER_REMOVE',
  'MEMBER_RESIGN',
  'RECORD_DOWNLOAD_ATTACHMENT',
  'RECORD_PRINT',
]

export const hasRichDetail = ({ event, detail }: Pick<MessageRecord, 'event' | 'detail'>) =>
  Boolean(detail) && richTextEvents.includes(event)
