import type { Context } from 'hono'
import { createMiddleware } from 'hono/factory'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { findMembership, isGranted, type Membership } from './memberships.ts'
import { findSession, type Session } from './sessions.ts'

/** What is known of the caller of a route that asks for a sign-in. */
export interface SignedIn {
  Variables: {
    userId: string
    sessionId: string
    /** Absent while no organization is chosen, and when the caller doesn't belong to the chosen one. */
    membership: Membership | undefined
  }
}

export function findCaller({ req }: Context, platform: Platform): Session | undefined {
  const token = req.header('authorization')?.match(/^Bearer (.+)$/i)?.[1]
  return token ? findSession(platform, token) : undefined
}

/** Lets only signed-in callers pass and finds out in which organization they act. */
export function signedIn(platform: Platform) {
  return createMiddleware<SignedIn>(async (c, next) => {
    const session = findCaller(c, platform)
    if (!session) throw new Refusal(401, 'signInFirst')
    const { id, userId } = session
    c.set('sessionId', id)
    c.set('userId', userId)
    c.set('membership', findMembership(platform.db, userId, c.req.header('x-tenant-id') ?? ''))
    await next()
  })
}

/** The caller as a member of the current organization, external collaborators included. */
export function callerAsMember(c: Context<SignedIn>): Membership {
  const { membership } = c.var
  if (!membership) throw new Refusal(403, 'notAllowed')
  return membership
}

/** The caller as somebody of the staff with one of the operation codes. */
export function callerWith(c: Context<SignedIn>, codes: string[]): Membership {
  return demandRight(c.var.membership, codes)
}

/** Refuses a membership that isn't of the staff, or has none of the operation codes. */
export function demandRight(member: Membership | undefined, codes: string[]): Membership {
  if (member?.memberType !== 'PERMANENT' || !isGranted(member.privilege, codes)) {
    throw new Refusal(403, 'notAllowed')
  }
  return member
}
