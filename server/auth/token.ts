/*
 * Answers sign-in and renewal at one token endpoint. The form's `grant_type` picks a grant, which
 * proves the user by password, one-time code or host app code and then opens a session. A grant
 * that fails throws a `Refusal`, while a failed renewal and an unknown grant type answer with
 * their own JSON errors.
 */
import { Hono, type Context } from 'hono'
import type { TokenAnswer } from '../../src/api/types/users.ts'
import { openSession, refreshSession } from '../access/sessions.ts'
import { readForm, type Fields } from '../base/fields.ts'
import { languageOf } from '../base/language.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { createUser, findUserByAddress, findUserByPhone } from '../users/accounts.ts'
import { takeHostAppCode } from './hostApp.ts'
import { markOfRequest, takeOneTimeCode } from './oneTimeCodes.ts'
import { isPassword } from '../users/passwords.ts'
import { plainPhone, splitPhone } from './phones.ts'
import { triesOf } from './tries.ts'

type Grant = (platform: Platform, form: Fields, c: Context) => TokenAnswer

const grants: Record<string, Grant> = {
  password(platform, form) {
    const name = form.text('username')
    // A name of digits only is taken for a phone number and gets its plain form, so that the tries
    // and the lookup use one spelling.
    const address = /^\d+$/.test(name) ? plainPhone(name) : name
    const tries = triesOf(platform, 'password', address)
    tries.allowNext()
    const user = findUserByAddress(platform.db, address)
    // An unknown name and a wrong password are counted and refused alike.
    if (!user || !isPassword(form.text('password'), user.password)) {
      tries.failed()
      throw new Refusal(401, 'wrongPassword')
    }
    tries.succeeded()
    return openSession(platform, user.id)
  },

  /** A phone number that nobody has used yet gets its account here. */
  otp(platform, form, c) {
    const phone = plainPhone(form.text('username'))
    // Throws on a wrong code, before an account is made. A repeat with the same key gets past it
    // and finds the account from the first time.
    takeOneTimeCode(platform, phone, 'LOGIN', form.text('password'), markOfRequest(c))
    const known = findUserByPhone(platform.db, phone)
    const newUser = { ...splitPhone(phone), language: languageOf(c) }
    return openSession(platform, known?.id ?? createUser(platform, newUser))
  },

  social_code(platform, form) {
    const userId = takeHostAppCode(platform, form.text('code'))
    if (!userId) throw new Refusal(401, 'wrongCode')
    return openSession(platform, userId)
  },
}

/** The one endpoint that answers without the envelope: it speaks OAuth. */
export function tokenRoutes(platform: Platform) {
  const routes = new Hono()

  routes.post('/oauth2/v1/token', async (c) => {
    const form = await readForm(c)
    const grantType = form.text('grant_type')
    if (grantType === 'refresh_token') return refresh(c, platform, form)
    // Own keys only: a `grant_type` such as `constructor` would otherwise find a function that
    // objects inherit.
    const grant = Object.hasOwn(grants, grantType) ? grants[grantType] : undefined
    if (!grant) return c.json({ error: 'unsupported_grant_type' }, 400)
    return c.json(grant(platform, form, c))
  })

  return routes
}

function refresh(c: Context, platform: Platform, form: Fields) {
  const outcome = refreshSession(platform, form.text('refresh_token'))
  if (typeof outcome !== 'string') return c.json(outcome)
  return c.json({ error: 'invalid_grant', error_description: outcome }, 401)
}
