import { t } from '@/locales'
import type { MessageContent } from './messageContent'

/** A message's sentence. */
export interface MessageWords {
  /** Who it is about. */
  person?: string
  text: string
  /** Something else that is named, behind the text. */
  subject?: string
  /** What the user can do about it. */
  link?: string
}

type Words = {
  [Kind in MessageContent['messageType']]: (
    content: Extract<MessageContent, { messageType: Kind }>,
  ) => MessageWords | undefined
}

const words: Words = {
  STATIC: ({ desc }) => ({ text: desc }),
  MEMBER_JOIN_NOTICE: ({ userName, desc }) => ({ person: userName, text: desc }),
  MEMBER_INVITE: ({ userName }) => ({
    person: userName,
    text: t('e.dashboard.memberInviteDesc'),
    link: t('e.dashboard.joinNow'),
  }),
  MEMBER_APPLY_JOIN: ({ userName, desc }) => ({
    person: userName,
    text: t('uniApp.memberApplyJoin'),
    subject: desc,
    link: t('e.dashboard.GO_WORKFLOW_APPROVAL'),
  }),
  NOTIFY: ({ desc, instanceId }) => ({ text: desc, link: instanceId && t('e.dashboard.detail') }),
  APPROVAL: ({ desc }) => ({ text: desc, link: t('e.dashboard.GO_WORKFLOW_APPROVAL') }),
  WRITE: ({ desc }) => ({ text: desc, link: t('e.dashboard.GO_WORKFLOW_WRITE') }),
  // Its log is to be read at a desk: here it is only named.
  INSTANCE_ERROR: ({ desc }) => ({
    text: `${desc} ${t('e.dashboard.clickTitle')}`,
    subject: t('e.workflow.check'),
  }),
  URL: () => undefined,
}

export function describeMessage(content: MessageContent): MessageWords | undefined {
  return words[content.messageType](content as never)
}
