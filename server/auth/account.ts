/*
 * Lets signed-in users see whether they have a password, change their password, phone number or
 * e-mail address, and cancel their account. Each change asks for proof before it writes: the old
 * password or a one-time code. The mark from markOfRequest goes along with the proof, so that the
 * same request, sent again after a lost answer, is told apart from a new try. A new password and a
 * cancellation also close the user's other sessions.
 */
import { Hono } from 'hono'
import type { Account } from '../../src/api/types/users.ts'
import type { SignedIn } from '../access/caller.ts'
import { closeSessions, endSessionSoon } from '../access/sessions.ts'
import { readJson } from '../base/fields.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { findUser, openAccount, phoneOf, setPassword, type User } from '../users/accounts.ts'
import { countOwnTeams, leaveOrganizations } from '../users/cancellation.ts'
import { isFormerPassword, keepFormerPassword } from './formerPasswords.ts'
import { markOfRequest, takeOneTimeCode, takeVerifiedCode } from './oneTimeCodes.ts'
import { isPassword } from '../users/passwords.ts'
import { splitPhone } from './phones.ts'
import { triesOf } from './tries.ts'
import { demandFreeEmail, demandFreePhone, readNewPassword } from './verification.ts'

/** What signed-in people change about their own account. */
export function accountRoutes(platform: Platform) {
  const { db, now } = platform
  const routes = new Hono<SignedIn>()

  routes.get('/account', (c) =>
    reply<Account>(c, { hasPassword: openAccount(db, c.var.userId).password !== null }),
  )

  /** The old password, or a code shown just before, proves that it isn't a stranger at an open phone. */
  routes.post('/account/password', async (c) => {
    const fields = await readJson(c)
    const user = openAccount(db, c.var.userId)
    const request = markOfRequest(c)
    // When both spellings come, the one with the capital W is read.
    const name = fields.has('newPassWord') ? 'newPassWord' : 'newPassword'
    const password = readNewPassword(fields, name)
    if (password !== fields.text('confirmPassword')) throw new Refusal(400, 'passwordsDiffer')
    if (fields.has('password')) {
      demandPassword(platform, user, fields.text('password'), request)
      // By the time of a repeat, setPassword has replaced the old password. Kept under the
      // request's mark, it still passes demandPassword.
      keepFormerPassword(platform, user, request)
    } else if (!takeVerifiedCode(platform, [phoneOf(user), user.email], 'CHANGE_PASSWORD', request)) {
      throw new Refusal(403, 'notAllowed')
    }
    setPassword(db, user.id, password)
    // The caller's session id goes along so that this sign-in outlives the others.
    closeSessions(platform, user.id, c.var.sessionId)
    return done(c)
  })

  routes.post('/account/phone', async (c) => {
    const fields = await readJson(c)
    // '+852' and '91234567' are joined to '85291234567' and split anew, so splitPhone decides
    // where the prefix ends and not the client. The code is looked up under the number in this
    // form.
    const number = splitPhone(
      fields.required('mobilePrefix', 4).replace('+', '') + fields.required('mobile', 20),
    )
    const phone = phoneOf(number)
    // Before the check for a free number: someone else may have taken it since the code was sent,
    // so that is looked at again here.
    takeOneTimeCode(platform, phone, 'CHANGE_PHONE', fields.text('code'), markOfRequest(c))
    // Asked for again, it is the caller's own.
    if (phone !== phoneOf(openAccount(db, c.var.userId))) demandFreePhone(platform, phone)
    db.update('users', c.var.userId, number)
    platform.onReachable(platform, c.var.userId)
    return done(c)
  })

  routes.post('/account/email', async (c) => {
    const fields = await readJson(c)
    const email = fields.required('email')
    takeOneTimeCode(platform, email, 'CHANGE_EMAIL', fields.text('code'), markOfRequest(c))
    if (email !== openAccount(db, c.var.userId).email) demandFreeEmail(platform, email)
    db.update('users', c.var.userId, { email })
    platform.onReachable(platform, c.var.userId)
    return done(c)
  })

  /** Ends everything at once. The caller has a moment left for the tenant side's own call, which follows. */
  routes.post('/account/cancellation', async (c) => {
    const fields = await readJson(c)
    const user = findUser(db, c.var.userId)
    // Asked for again, it has happened.
    if (!user) return done(c)
    // The address comes from the stored account and not from the request, so only a code sent to
    // the user's own address counts. Whatever isn't 'EMAIL' means the phone.
    const address = fields.text('sendType') === 'EMAIL' ? user.email : phoneOf(user)
    // Looked at before the code is taken, so this refusal doesn't use the code up.
    if (countOwnTeams(db, user.id)) throw new Refusal(400, 'stillOwner')
    takeOneTimeCode(platform, address, 'CANCELLATION', fields.text('code'), markOfRequest(c))
    // In one transaction, so that a failure halfway doesn't leave a cancelled user with
    // memberships or open sessions.
    db.transaction(() => {
      db.update('users', user.id, { cancelledAt: now().toISOString(), password: null })
      leaveOrganizations(platform, user.id)
      closeSessions(platform, user.id, c.var.sessionId)
      endSessionSoon(platform, c.var.sessionId)
    })
    return done(c)
  })

  return routes
}

function demandPassword(platform: Platform, user: User, password: string, request: string) {
  // Counted per account and not per session, so signing in again gives no new tries.
  const tries = triesOf(platform, 'password', user.email || phoneOf(user))
  // Comes before the comparison: a guess during the wait mustn't learn whether it was right.
  tries.allowNext()
  if (isPassword(password, user.password) || isFormerPassword(platform, user, password, request)) {
    return tries.succeeded()
  }
  tries.failed()
  throw new Refusal(400, 'wrongOldPassword')
}
