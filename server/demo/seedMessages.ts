/*
 * Leaves two invitations open and fills grace's inbox. Joining and invitation messages go through
 * the helpers of notices.ts, while two others are written out by hand for sendMessage. One of
 * these names no organization, the other belongs to 'harbour'.
 */
import { sendMessage, tellOfInvitation, tellOfJoining } from '../messages/notices.ts'
import type { Platform } from '../platform.ts'
import { emailOf } from './people.ts'

/** Invitations that wait, and a few messages to read. */
export function seedMessages(platform: Platform): void {
  invite(platform, 'ivy', 'harbour', 'grace')
  invite(platform, 'budi', 'bakery', 'priya')

  for (const person of ['xiaoming', 'chikeung', 'priya']) {
    tellOfJoining(platform, { to: 'grace', person, organizationId: 'harbour' })
  }
  const detail = 'The platform will be updated on Sunday between 02:00 and 03:00.'
  sendMessage(platform, {
    to: 'grace',
    type: 'NOTIFY',
    event: 'WORKFLOW_NOTIFY',
    data: [{ type: 'STATIC', text: detail }],
    detail,
  })
  sendMessage(platform, {
    to: 'grace',
    organizationId: 'harbour',
    type: 'NOTIFY',
    event: 'ROLE_UPDATE',
    data: [{ type: 'STATIC', text: 'Your role has changed' }],
    detail: '<p><b>Budi Santoso</b> has made you an administrator of <b>Meeting rooms</b>.</p>',
  })
}

/**
 * The id is made from the person alone, so one person can have one seeded invitation; a second
 * would repeat the id. The row is inserted before the message that refers to it.
 */
function invite(platform: Platform, person: string, organizationId: string, inviterId: string) {
  const id = `invitation-${person}`
  platform.db.insert('invitations', {
    id,
    organizationId,
    inviterId,
    email: emailOf(person),
    createdAt: platform.now().toISOString(),
  })
  tellOfInvitation(platform, { to: person, person: inviterId, organizationId, invitationId: id })
}
