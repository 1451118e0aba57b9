/*
 * Sends and checks one-time codes, and lets people register or reset a password with one. Before a
 * code is sent, a captcha is demanded and the condition for its purpose must hold. Registering and
 * resetting take the code before they touch an account, and the same request may be repeated with
 * it. Refusals are thrown, so a failed step ends the request.
 */
import { Hono, type Context } from 'hono'
import type { VerificationCodeType } from '../../src/api/types/auth.ts'
import { formats } from '../../src/core/validation/formats.ts'
import { findCaller } from '../access/caller.ts'
import { closeSessions } from '../access/sessions.ts'
import { readJson, type Fields } from '../base/fields.ts'
import { languageOf } from '../base/language.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { demandCaptcha } from '../site/captcha.ts'
import {
  createUser,
  findUser,
  findUserByEmail,
  findUserByPhone,
  isEmailTaken,
  isPhoneTaken,
  phoneOf,
  setPassword,
  type User,
} from '../users/accounts.ts'
import { checkOneTimeCode, markOfRequest, sendOneTimeCode, takeOneTimeCode } from './oneTimeCodes.ts'
import { isPassword, isStrongPassword } from '../users/passwords.ts'
import { isPhoneNumber, plainPhone } from './phones.ts'

const emailRegistered = 40007
const phoneRegistered = 40006

interface CodeRequest {
  /** Where the code goes. */
  address: string
  isPhone: boolean
  signedIn: User | undefined
}

/** What has to be true before a code is sent. */
const conditions: Record<VerificationCodeType, (platform: Platform, request: CodeRequest) => void> = {
  LOGIN(platform, { address }) {
    demandPhone(address)
    // An unknown number may ask too, as signing in makes its account. It must be free, though,
    // which a recently cancelled one isn't.
    if (!findUserByPhone(platform.db, address)) demandFreePhone(platform, address)
  },
  REGISTER: (platform, { address }) => demandFreeEmail(platform, address),
  CHANGE_EMAIL: (platform, { address }) => demandFreeEmail(platform, address),
  CHANGE_PHONE(platform, { address }) {
    demandPhone(address)
    demandFreePhone(platform, address)
  },
  RESET_PASSWORD({ db }, { address, isPhone }) {
    if (!(isPhone ? findUserByPhone : findUserByEmail)(db, address)) throw new Refusal(400, 'noSuchAccount')
  },
  CANCELLATION: demandOwnAddress,
  CHANGE_PASSWORD: demandOwnAddress,
}

function demandPhone(phone: string) {
  if (!isPhoneNumber(phone)) throw new Refusal(400, 'invalidPhone', { field: 'phone' })
}

export function demandFreePhone(platform: Platform, phone: string) {
  if (!isPhoneTaken(platform, phone)) return
  // A number can count as taken although no user is found by it. That case is told apart here, and
  // only a number with an account gets the code 40006.
  if (!findUserByPhone(platform.db, phone)) throw new Refusal(400, 'recentlyCancelled')
  throw new Refusal(400, 'phoneTaken', { code: phoneRegistered })
}

export function demandFreeEmail(platform: Platform, email: string) {
  if (!formats.email.test(email)) throw new Refusal(400, 'invalidEmail', { field: 'email' })
  if (!isEmailTaken(platform, email)) return
  if (!findUserByEmail(platform.db, email)) throw new Refusal(400, 'recentlyCancelled')
  throw new Refusal(400, 'emailTaken', { code: emailRegistered })
}

function demandOwnAddress(_: Platform, { address, signedIn }: CodeRequest) {
  if (!signedIn) throw new Refusal(401, 'signInFirst')
  // Even a typed address has to be the caller's own phone or email.
  if (![phoneOf(signedIn), signedIn.email].includes(address)) throw new Refusal(403, 'notAllowed')
}

/** One-time codes, and what a person without a sign-in does with them. */
export function verificationRoutes(platform: Platform) {
  const routes = new Hono()

  routes.post('/api/auth/otp/apply', async (c) => {
    const fields = await readJson(c)
    const purpose = readPurpose(fields)
    const request = readRequest(c, platform, fields)
    // Names purpose and address together, and comes before the conditions, whose refusals tell
    // whether an account exists.
    demandCaptcha(platform, fields, 'account', `${purpose} ${request.address}`)
    conditions[purpose](platform, request)
    // Comes last because sending counts as a failed try: a request refused above adds no wait.
    sendOneTimeCode(platform, request.address, purpose)
    return done(c)
  })

  routes.post('/api/auth/otp/verify', async (c) => {
    const fields = await readJson(c)
    const { address } = readRequest(c, platform, fields)
    const purpose = readPurpose(fields)
    return reply(c, checkOneTimeCode(platform, address, purpose, fields.text('code'), markOfRequest(c)))
  })

  routes.post('/api/auth/register', async (c) => {
    const fields = await readJson(c)
    const email = fields.required('email')
    // Read before the code is taken, so that a weak password doesn't use the code up.
    const password = readNewPassword(fields, 'password')
    takeOneTimeCode(platform, email, 'REGISTER', fields.text('code'), markOfRequest(c))
    // Asked for again, the account is there.
    if (isPassword(password, findUserByEmail(platform.db, email)?.password ?? null)) return done(c)
    // Has to follow the check for a repeat, which would be refused as taken here. The address may
    // also have been registered since the code was sent.
    demandFreeEmail(platform, email)
    createUser(platform, { email, password, language: languageOf(c) })
    return done(c)
  })

  routes.post('/api/auth/reset_password', async (c) => {
    const fields = await readJson(c)
    const password = readNewPassword(fields, 'password')
    const { address, isPhone } = readRequest(c, platform, fields)
    takeOneTimeCode(platform, address, 'RESET_PASSWORD', fields.text('code'), markOfRequest(c))
    const user = (isPhone ? findUserByPhone : findUserByEmail)(platform.db, address)
    if (!user) throw new Refusal(400, 'noSuchAccount')
    setPassword(platform.db, user.id, password)
    closeSessions(platform, user.id)
    return done(c)
  })

  return routes
}

export function readNewPassword(fields: Fields, name: string): string {
  const password = fields.text(name)
  if (!isStrongPassword(password)) throw new Refusal(400, 'weakPassword')
  return password
}

function readPurpose(fields: Fields): VerificationCodeType {
  const type = fields.text('type')
  // The keys of `conditions` are exactly the known types, which makes the cast below hold.
  if (!Object.hasOwn(conditions, type)) throw new Refusal(400, 'invalidValue', { field: 'type' })
  return type as VerificationCodeType
}

/** The code goes where the request says. A signed-in caller may leave the address out: then it goes to their own. */
function readRequest(c: Context, platform: Platform, fields: Fields): CodeRequest {
  const session = findCaller(c, platform)
  const signedIn = session && findUser(platform.db, session.userId)
  // A filled phone field decides by itself. Otherwise `accountType` goes before `sendType`: EMAIL
  // in the first and PHONE in the second means email.
  const isPhone =
    fields.text('phone') !== '' || (fields.text('accountType') || fields.text('sendType')) === 'PHONE'
  const own = signedIn && (isPhone ? phoneOf(signedIn) : signedIn.email)
  const name = isPhone ? 'phone' : 'email'
  const typed = fields.text(name).trim()
  // A typed number gets its plain form, so that sending and checking a code meet at one address.
  // An empty field falls back to the caller's own.
  const address = (isPhone && typed ? plainPhone(typed) : typed) || own
  // Without a sign-in there is nothing to fall back on. A signed-in caller gets to the next
  // refusal when their account lacks this kind of address.
  if (!address && !signedIn) throw new Refusal(401, 'signInFirst')
  if (!address) throw new Refusal(400, 'fillIn', { field: name })
  return { address, isPhone, signedIn }
}
