/*
 * Checks how a message's list of segments becomes one content object, or undefined where the list
 * makes no message. Each row names segments by key, and the test looks them up and parses them
 * with the same detail text.
 */
import { expect, it } from 'vitest'
import type { MessageSegment } from '@/api/types/messages'
import { parseMessageContent } from './messageContent'

const place = { instanceId: 'run', nodeId: 'node', processTodoId: 'todo' }
const segments = {
  static: { type: 'STATIC', text: 'has joined' },
  user: { type: 'USER', text: 'Ivy', userId: 'ivy' },
  otherUser: { type: 'USER', text: 'Noah', userId: 'noah' },
  invite: { type: 'MEMBER_INVITE', memberInvitationId: 'invitation' },
  notify: { type: 'NOTIFY', text: 'Leave', ...place },
  approval: { type: 'APPROVAL', ...place, processTodoId: 'first' },
  write: { type: 'WRITE', ...place },
  error: { type: 'INSTANCE_ERROR', defineId: 'd', instanceId: 'run', applicationId: 'a' },
  url: { type: 'URL', path: '/files/1', text: 'Download', expired: false },
} satisfies Record<string, MessageSegment>

// Order counts: static before notify gives a NOTIFY, the reverse gives undefined. Of two users,
// the later one, Noah, is named.
it.each<[parts: (keyof typeof segments)[], expected: object | undefined]>([
  [['static', 'static'], { messageType: 'STATIC', desc: 'Whole。Rest' }],
  [['user', 'static'], { messageType: 'MEMBER_JOIN_NOTICE', userName: 'Ivy', desc: 'has joined' }],
  [['notify', 'static'], undefined],
  [['user', 'otherUser', 'static', 'invite'], { userName: 'Noah', memberInvitationId: 'invitation' }],
  [['static', 'invite'], { messageType: 'MEMBER_INVITE', userName: '', desc: 'has joined' }],
  [['static', 'notify'], { messageType: 'NOTIFY', instanceId: 'run', processTodoId: 'todo' }],
  [['static', 'approval', 'write'], { messageType: 'WRITE', processTodoId: 'todo' }],
  [['static', 'error'], { messageType: 'INSTANCE_ERROR', desc: 'Whole' }],
  [['url'], { messageType: 'URL', path: '/files/1' }],
  [['approval'], undefined],
  [['static', 'user'], undefined],
  [[], undefined],
])('%j says %j', (parts, expected) => {
  const content = parseMessageContent({ data: parts.map((part) => segments[part]), detail: 'Whole。Rest' })
  // Compares just the properties that a row lists; others may differ unnoticed.
  if (expected) expect(content).toMatchObject(expected)
  else expect(content).toBeUndefined()
})
