/*
 * Lets people read and change their own account, which is always the one of the signed-in user and
 * never an id from the request. Both routes start with openAccount, so a cancelled account gets a
 * 404. Changes may be partial, and language codes are brought into their stored spelling first.
 */
import { Hono } from 'hono'
import type { LanguageType, UserProfile } from '../../src/api/types/users.ts'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { toLanguage } from '../base/language.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import { departmentsOf } from '../access/departments.ts'
import { isMember } from '../access/memberships.ts'
import type { Platform } from '../platform.ts'
import { pictureSizes, readOwnPicture } from '../site/attachments.ts'
import { openAccount, phoneOf, toLanguageType } from './accounts.ts'

export function profileRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  /** Members of organizations have to name one of them with the request. */
  routes.get('/users/me', (c) => {
    const user = openAccount(db, c.var.userId)
    if (!c.var.membership && isMember(db, user.id)) throw new Refusal(403, 'notAllowed')
    const { id, nickname, avatar, languageType, mobilePrefix, mobile, email } = user
    // The table keeps empty strings for a missing phone or e-mail address; the client gets null
    // instead.
    return reply<UserProfile>(c, {
      id,
      nickname,
      avatars: pictureSizes(c, avatar),
      languageType,
      mobilePrefix: mobilePrefix || null,
      mobile: mobile || null,
      phone: phoneOf(user) || null,
      email: email || null,
      departments: departmentsOf(db, id, c.var.membership?.organizationId ?? ''),
    })
  })

  routes.put('/users/me', async (c) => {
    const fields = await readJson(c)
    const { id } = openAccount(db, c.var.userId)
    // A field that wasn't sent spreads as false and adds nothing, so its column stays untouched.
    // The values are read before the update runs, so an unknown language leaves the other columns
    // unchanged too.
    db.update('users', id, {
      ...(fields.has('nickname') && { nickname: fields.required('nickname', 50) }),
      ...(fields.has('avatar') && { avatar: readOwnPicture(db, id, fields, 'avatar') }),
      ...(fields.has('languageType') && { languageType: readLanguage(fields.text('languageType')) }),
    })
    return done(c)
  })

  return routes
}

/**
 * An unknown code is refused here rather than stored; readerLanguage would otherwise fall back to
 * English for it.
 */
function readLanguage(code: string): LanguageType {
  const language = toLanguage(code)
  if (!language) throw new Refusal(400, 'invalidValue', { field: 'languageType' })
  return toLanguageType(language)
}
