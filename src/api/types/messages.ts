/** The two tabs of the message centre. */
export type MessageCategory = 'NOTIFY' | 'WORKFLOW'

export interface MessageStatistics {
  unReadCount: number
  unReadNotifyCount: number
  unReadWorkflowCount: number
}

export interface MessageQuery {
  page: number
  size: number
  type: MessageCategory
  /** Null asks for read and unread messages alike. */
  readFlag: boolean | null
}

export type MessageEvent =
  | 'WORKFLOW_NOTIFY'
  | 'WORKFLOW_NOTIFY_RECORD'
  | 'WORKFLOW_APPROVAL'
  | 'WORKFLOW_WRITE'
  | 'RECORD_EXPORT'
  | 'RECORD_EXPORT_PRINT'
  | 'MEMBER_INVITE'
  | 'MEMBER_JOIN_NOTICE'
  | 'APPLICATION_UPDATE_OWNER'
  | 'ROLE_UPDATE'
  | 'PRIVILEGE_USER_REMOVE'
  | 'APPLICATION_EXPORT'
  | 'MEMBER_APPROVE_JOIN'
  | 'MEMBER_REJECT_JOIN'
  | 'ORGANIZATION_APPLY_JOIN'
  | 'MEMBER_RESIGN'
  | 'RECORD_DOWNLOAD_ATTACHMENT'
  | 'RECORD_PRINT'

/** One part of a message's sentence, in reading order. */
export type MessageSegment =
  | { type: 'STATIC'; text: string }
  | { type: 'USER'; text: string; userId: string }
  | { type: 'MEMBER_INVITE' | 'MEMBER_APPLY_JOIN'; memberInvitationId: string }
  | { type: 'NOTIFY'; text: string; instanceId: string; nodeId: string; processTodoId: string }
  | { type: 'APPROVAL' | 'WRITE'; instanceId: string; nodeId: string; processTodoId: string }
  | { type: 'INSTANCE_ERROR'; defineId: string; instanceId: string; applicationId: string }
  | { type: 'URL'; path: string; text: string; expired: boolean }

export interface MessageRecord {
  id: string
  /** A `MessageEvent`; values that the client doesn't know are allowed. */
  event: string
  createdAt: string
  readFlag: boolean
  data: MessageSegment[]
  /** The whole message as text, for some events as HTML. */
  detail: string
}
