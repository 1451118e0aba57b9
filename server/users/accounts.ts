/*
 * Finds, creates and checks the rows of the users table. The finders go through one query that
 * leaves out cancelled accounts, whereas nicknameOf and the checks for taken addresses also look
 * at those. Phone numbers are compared as prefix and number joined, and e-mail addresses without
 * regard to case. Passwords are hashed before they are stored. createUser checks no address
 * itself, so its callers have to do that beforehand.
 */
import type { LanguageType } from '../../src/api/types/users.ts'
import type { AppLocale } from '../../src/core/context.ts'
import { hashPassword } from './passwords.ts'
import type { Database } from '../base/database.ts'
import { newId } from '../base/ids.ts'
import { toLanguage } from '../base/language.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'

export interface User {
  id: string
  nickname: string
  avatar: string | null
  languageType: LanguageType
  mobilePrefix: string
  mobile: string
  email: string
  /**
   * A hash, or null for an account without a password, which isPassword then refuses.
   */
  password: string | null
}

export interface NewUser {
  language: AppLocale
  mobilePrefix?: string
  mobile?: string
  email?: string
  password?: string
}

/** For so long after a cancellation nobody can register its phone number or e-mail address. */
const reservedFor = 90 * 24 * 60 * 60 * 1000

/**
 * Ends inside the WHERE clause, so that the finders can append their own condition with AND.
 */
const living = 'SELECT * FROM users WHERE cancelledAt IS NULL'

export const findUser = (db: Database, id: string) => db.get<User>(`${living} AND id = ?`, [id])

/** Also of somebody whose account is cancelled. */
export const nicknameOf = (db: Database, id: string) =>
  db.get<Pick<User, 'nickname'>>('SELECT nickname FROM users WHERE id = ?', [id])?.nickname ?? ''

/** The caller's own account. It may have been cancelled a moment ago. */
export function openAccount(db: Database, id: string): User {
  const user = findUser(db, id)
  if (!user) throw new Refusal(404, 'notFound')
  return user
}

/** The language in which somebody reads what others set going. */
export const readerLanguage = (db: Database, id: string): AppLocale =>
  toLanguage(findUser(db, id)?.languageType ?? '') ?? 'en-us'

/** By prefix and number run together. */
export const findUserByPhone = (db: Database, phone: string) =>
  phone ? db.get<User>(`${living} AND mobilePrefix || mobile = ?`, [phone]) : undefined

/**
 * The check for an empty address is needed: accounts without one store an empty string and would
 * match.
 */
export const findUserByEmail = (db: Database, email: string) =>
  email ? db.get<User>(`${living} AND email = ? COLLATE NOCASE`, [email]) : undefined

/** By e-mail address or phone number. */
export const findUserByAddress = (db: Database, address: string) =>
  findUserByEmail(db, address) ?? findUserByPhone(db, address)

export function setPassword(db: Database, userId: string, password: string): void {
  db.update('users', userId, { password: hashPassword(password) })
}

/**
 * Turns "en-us" into "EN-US", the spelling in which accounts store it.
 */
export const toLanguageType = (language: AppLocale) => language.toUpperCase() as LanguageType

export const phoneOf = ({ mobilePrefix, mobile }: Pick<User, 'mobilePrefix' | 'mobile'>) =>
  mobilePrefix + mobile

/**
 * Unlike findUserByPhone this doesn't rule out an empty number, which would match accounts without
 * a phone.
 */
export const isPhoneTaken = (platform: Platform, phone: string) =>
  isTaken(platform, 'mobilePrefix || mobile = ?', phone)

export const isEmailTaken = (platform: Platform, email: string) =>
  isTaken(platform, 'email = ? COLLATE NOCASE', email)

/**
 * The condition becomes part of the SQL, so it has to be fixed text as in the two callers above;
 * the address is bound as a parameter.
 */
function isTaken({ db, now }: Platform, condition: string, address: string): boolean {
  // ISO times sort as text in the order of time. An account cancelled 89 days ago still holds its
  // address, one cancelled 91 days ago no longer does.
  const since = new Date(now().getTime() - reservedFor).toISOString()
  return (
    db.count(`SELECT id FROM users WHERE ${condition} AND (cancelledAt IS NULL OR cancelledAt > ?)`, [
      address,
      since,
    ]) > 0
  )
}

/** What people are called until somebody gives them a name. */
const automaticNames = ({ email, mobile }: Pick<User, 'email' | 'mobile'>) =>
  [email.split('@')[0]!, mobile].filter(Boolean)

/**
 * Also true of somebody who chose that very name, since only the text is compared.
 */
export const hasAutomaticName = (user: User) => automaticNames(user).includes(user.nickname)

export function createUser(platform: Platform, user: NewUser): string {
  const { db, now } = platform
  const id = newId()
  const { mobilePrefix = '', mobile = '', email = '', password } = user
  db.insert('users', {
    id,
    nickname: automaticNames({ email, mobile })[0] ?? '',
    languageType: toLanguageType(user.language),
    mobilePrefix,
    mobile,
    email,
    password: password ? hashPassword(password) : null,
    createdAt: now().toISOString(),
  })
  // Called once the row is there, so that whatever it sets off can find the account.
  platform.onReachable(platform, id)
  return id
}
