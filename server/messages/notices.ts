import type { MessageCategory, MessageEvent, MessageSegment } from '../../src/api/types/messages.ts'
import { newId } from '../base/ids.ts'
import type { AppLocale } from '../../src/core/context.ts'
import type { Platform } from '../platform.ts'
import { nicknameOf, readerLanguage } from '../users/accounts.ts'

export interface Message {
  to: string
  /** Without one, the message is shown in every organization. */
  organizationId?: string
  type: MessageCategory
  event: MessageEvent
  data: MessageSegment[]
  /** The whole message in one text. */
  detail: string
}

export function sendMessage({ db, now }: Platform, { to, organizationId, data, ...message }: Message): void {
  db.insert('messages', {
    id: newId(),
    userId: to,
    organizationId: organizationId ?? null,
    ...message,
    data: JSON.stringify(data),
    createdAt: now().toISOString(),
  })
}

const texts = {
  invited: {
    'en-us': 'invited you to join',
    id: 'mengundang Anda bergabung dengan',
    'zh-hk': '邀請你加入',
    'zh-cn': '邀请你加入',
  },
  joined: {
    'en-us': 'has joined',
    id: 'telah bergabung dengan',
    'zh-hk': '已加入',
    'zh-cn': '已加入',
  },
} satisfies Record<string, Record<AppLocale, string>>

interface Notice {
  to: string
  /** Who did it. */
  person: string
  organizationId: string
}

export function tellOfInvitation(platform: Platform, notice: Notice & { invitationId: string }): void {
  const { to } = notice
  const { data, detail } = sentence(platform, notice, 'invited')
  data.push({ type: 'MEMBER_INVITE', memberInvitationId: notice.invitationId })
  // The invited person doesn't belong to that organization yet: the message reaches them wherever they are.
  sendMessage(platform, { to, type: 'NOTIFY', event: 'MEMBER_INVITE', data, detail })
}

export function tellOfJoining(platform: Platform, notice: Notice): void {
  const { to, organizationId } = notice
  const words = sentence(platform, notice, 'joined')
  sendMessage(platform, { to, organizationId, type: 'NOTIFY', event: 'MEMBER_JOIN_NOTICE', ...words })
}

/** Every administrator learns of it. */
export function tellOfRequestToJoin(
  platform: Platform,
  { person, organizationId }: Omit<Notice, 'to'>,
): void {
  const administrators = platform.db.all<{ userId: string }>(
    `SELECT userId FROM memberships WHERE organizationId = ? AND privilege IN ('OWNER', 'MANAGER')`,
    [organizationId],
  )
  for (const { userId: to } of administrators) {
    const { data } = sentence(platform, { to, person, organizationId })
    data.push({ type: 'MEMBER_APPLY_JOIN', memberInvitationId: person })
    sendMessage(platform, {
      to,
      organizationId,
      type: 'NOTIFY',
      event: 'ORGANIZATION_APPLY_JOIN',
      data,
      // The client has the words for it.
      detail: '',
    })
  }
}

/** "Grace Chan has joined Harbour Trading", in the reader's language; without a text only the two names. */
function sentence({ db }: Platform, { to, person, organizationId }: Notice, text?: keyof typeof texts) {
  const name = nicknameOf(db, person)
  const organization = db.get<{ name: string }>('SELECT name FROM organizations WHERE id = ?', [
    organizationId,
  ])?.name
  const language = readerLanguage(db, to)
  const words = text ? `${texts[text][language]} ${organization}` : (organization ?? '')
  const data: MessageSegment[] = [
    { type: 'USER', text: name, userId: person },
    { type: 'STATIC', text: words },
  ]
  return { data, detail: `${name} ${words}` }
}
