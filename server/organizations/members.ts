/*
 * Lists the members of an organization, the outside helpers of an application and the jobs of a
 * team, invites new members, and registers clients for push messages. Both lists of people select
 * the same columns and pass through toMember, after contacts have been blanked for callers who
 * aren't permanent members. An invitation is checked for usable contacts, for people already known
 * and for foreign ids before it is stored; then accounts that match it are told at once through
 * tellOfInvitations.
 */
import { omit } from 'es-toolkit'
import { Hono, type Context } from 'hono'
import type { Job, Member } from '../../src/api/types/organizations.ts'
import { formats } from '../../src/core/validation/formats.ts'
import { operationCodes } from '../../src/core/operationCodes.ts'
import { callerAsMember, callerWith, type SignedIn } from '../access/caller.ts'
import { findMembership } from '../access/memberships.ts'
import { readApplication } from '../applications/visible.ts'
import { isPhoneNumber, plainPhone } from '../auth/phones.ts'
import { readJson, type Fields } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { readPaging } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { pictureSizes } from '../site/attachments.ts'
import { findUserByEmail, findUserByPhone } from '../users/accounts.ts'
import { tellOfInvitations } from './joining.ts'

/**
 * A person as the database returns it: phone is the prefix and number joined together, and
 * departments is a JSON array as text that toMember parses.
 */
interface Row {
  id: string
  nickname: string
  avatar: string | null
  email: string
  phone: string
  departments: string
}

/**
 * Fits only queries that join both users and memberships, because the inner SELECT refers to the
 * two. It keeps to departments of the membership's organization, since a person may belong to
 * several teams. Without departments the result is '[]', which still parses.
 */
const columns = `
  id, nickname, avatar, email, mobilePrefix || mobile AS phone,
  (SELECT json_group_array(json_object('id', departments.id, 'name', departments.name))
   FROM departmentMembers JOIN departments ON departments.id = departmentId
   WHERE departmentMembers.userId = users.id AND departments.organizationId = memberships.organizationId) AS departments`

/** The department itself or one below it. */
const inDepartment = `departmentId IN (
  WITH RECURSIVE branch (id) AS (
    SELECT id FROM departments WHERE id = ? AND organizationId = ?
    UNION SELECT departments.id FROM departments JOIN branch ON parentId = branch.id
  ) SELECT id FROM branch)`

export function memberRoutes(platform: Platform) {
  const { db, now } = platform
  const routes = new Hono<SignedIn>()

  routes.get('/users', (c) => {
    const { organizationId, memberType } = callerAsMember(c)
    const { departmentId, userIds } = c.req.query()
    // The department filter brings two placeholders, the department and its organization, and
    // includes the departments below. Its recursion uses UNION, which drops ids already found, so
    // it ends even if parents formed a loop.
    const conditions = [
      ...(departmentId ? [`users.id IN (SELECT userId FROM departmentMembers WHERE ${inDepartment})`] : []),
      ...(userIds ? ['users.id IN (SELECT value FROM json_each(?))'] : []),
    ]
    // The parameters must keep the order of the placeholders: the organization, then the pair for
    // the department filter, then the user ids. Those go in as a single JSON value, so 'a,b'
    // becomes '["a","b"]' and json_each turns it into rows, however many there are.
    const { records, total } = db.page<Row>(
      `SELECT ${columns} FROM memberships JOIN users ON users.id = userId
       WHERE organizationId = ? AND memberType = 'PERMANENT' AND memberStatus = 'ACTIVE'
       ${conditions.map((condition) => `AND ${condition}`).join(' ')} ORDER BY lastModifiedAt DESC, nickname`,
      [
        organizationId,
        ...(departmentId ? [departmentId, organizationId] : []),
        ...(userIds ? [JSON.stringify(userIds.split(','))] : []),
      ],
      readPaging(c),
    )
    // Blanking happens after the page has been read, so the order and the total are the same for
    // both kinds of caller.
    const shown = memberType === 'PERMANENT' ? records : records.map(withoutContacts)
    return reply(c, { records: shown.map((row) => toMember(c, row)), total })
  })

  routes.get('/external_collaborators/get_application_user', (c) => {
    const application = readApplication(db, c.var.userId, c.req.query('applicationId') ?? '')
    // The handler of a task may not see its application, and isn't told who else helps from outside.
    if (!application) return reply(c, { records: [], total: 0 })
    // Being a collaborator isn't enough: the person must also have an OUTSOURCING membership in
    // the team that owns the application. A collaborator who is a permanent member of that team
    // doesn't appear here.
    const { records, total } = db.page<Row>(
      `SELECT ${columns} FROM collaborations
       JOIN users ON users.id = collaborations.userId
       JOIN memberships ON memberships.userId = users.id AND organizationId = ? AND memberType = 'OUTSOURCING'
       WHERE applicationId = ? ORDER BY nickname`,
      [application.teamId, application.id],
      readPaging(c),
    )
    // What counts is the caller's membership in the application's team, which may differ from the
    // organization the caller is working in.
    const isStaff = findMembership(db, c.var.userId, application.teamId)?.memberType === 'PERMANENT'
    const shown = isStaff ? records : records.map(withoutContacts)
    return reply(c, { records: shown.map((row) => toHelper(c, row)), total })
  })

  routes.post('/members/invitation', async (c) => {
    const { organizationId, userId: inviterId } = callerWith(c, operationCodes.inviteMember)
    const fields = await readJson(c)
    const { phone, email } = readContacts(fields)
    if (isKnown(organizationId, phone, email)) throw new Refusal(400, 'alreadyInvited')
    // The calls to ownIds run while this object is being built, so an unknown job or department
    // refuses the request before anything is written.
    db.insert('invitations', {
      id: newId(),
      organizationId,
      inviterId,
      nickname: fields.required('nickname', 30),
      phone,
      email,
      jobNumber: fields.text('jobNumber', 20),
      jobIds: ownIds('jobs', organizationId, fields.texts('jobIds')),
      departmentIds: ownIds('departments', organizationId, fields.texts('departmentIds')),
      createdAt: now().toISOString(),
    })
    // The number and the address may belong to one account or to two. If it is one, the second
    // call finds the invitation already told. Without an account nobody is told now, but the
    // stored contacts will match once one exists.
    for (const invited of [findUserByPhone(db, phone), findUserByEmail(db, email)]) {
      if (invited) tellOfInvitations(platform, invited.id)
    }
    return done(c)
  })

  routes.get('/jobs', (c) => {
    const { organizationId } = callerAsMember(c)
    return reply(
      c,
      db.page<Job>(
        'SELECT id, name FROM jobs WHERE organizationId = ? ORDER BY rowid',
        [organizationId],
        readPaging(c),
      ),
    )
  })

  /** Where push messages for the caller go. Nobody registers a phone for somebody else. */
  routes.post('/users/:userId/:clientId', (c) => {
    const { userId, clientId } = c.req.param()
    // The user id in the path must be the caller's own; it is compared, not taken on trust.
    if (userId !== c.var.userId) throw new Refusal(403, 'notAllowed')
    // Registering the same pair again is no error.
    db.run('INSERT OR IGNORE INTO pushClients (userId, clientId) VALUES (?, ?)', [userId, clientId])
    return done(c)
  })

  /** Members, and people with an open invitation. Who has only asked to join can still be invited. */
  function isKnown(organizationId: string, phone: string, email: string): boolean {
    // The checks for empty text matter because either contact may be missing. Without them, an
    // invitation by e-mail alone would match anybody stored without a phone number.
    const matches = `((phone <> '' AND phone = ?) OR (email <> '' AND email = ? COLLATE NOCASE))`
    // The pattern appears in both halves of the union, hence the contacts are passed twice, each
    // time after the organization. One match in either half is enough.
    return (
      db.count(
        `SELECT email, mobilePrefix || mobile AS phone FROM memberships JOIN users ON users.id = userId
         WHERE organizationId = ? AND memberType = 'PERMANENT' AND memberStatus = 'ACTIVE' AND ${matches}
         UNION ALL
         SELECT email, phone FROM invitations WHERE organizationId = ? AND accepted = 0 AND ${matches}`,
        [organizationId, phone, email, organizationId, phone, email],
      ) > 0
    )
  }

  /** Somebody else may have deleted one since it was chosen. */
  function ownIds(table: 'jobs' | 'departments', organizationId: string, ids: string[]): string {
    // The table name goes straight into the SQL, which the parameter's type limits to two fixed
    // words. An empty list passes and is stored as '[]'; a single foreign id refuses the whole
    // list.
    const own = db.all<{ id: string }>(`SELECT id FROM ${table} WHERE organizationId = ?`, [organizationId])
    if (!ids.every((id) => own.some((row) => row.id === id))) throw new Refusal(400, 'notFound')
    return JSON.stringify(ids)
  }

  return routes
}

/** A phone number or an e-mail address: one is enough to reach the person. */
function readContacts(fields: Fields): { phone: string; email: string } {
  const mobile = fields.text('mobilePhone', 20).trim()
  const email = fields.text('email', 100).trim()
  if (!mobile && !email) throw new Refusal(400, 'fillIn', { field: 'mobilePhone' })
  // Without a mobile number the prefix is ignored and phone stays empty. With '+44' and '20' the
  // text to be checked is '+4420'.
  const phone = mobile && fields.text('mobilePrefix', 4) + mobile
  if (phone && !isPhoneNumber(phone)) throw new Refusal(400, 'invalidPhone', { field: 'mobilePhone' })
  if (email && !formats.email.test(email)) throw new Refusal(400, 'invalidEmail', { field: 'email' })
  // The number is stored in its plain form, which isKnown and pendingInvitations compare by
  // equality.
  return { phone: phone && plainPhone(phone), email }
}

/** People from outside choose colleagues by name, picture and department. */
const withoutContacts = (row: Row): Row => ({ ...row, email: '', phone: '' })

/**
 * Helpers are shown like members but without departments, and with a thirdUuid that is always
 * empty.
 */
const toHelper = (c: Context, row: Row) => ({ ...omit(toMember(c, row), ['departments']), thirdUuid: '' })

/**
 * Takes avatar and departments out of the row, so that neither the stored picture value nor the
 * JSON text reaches the answer.
 */
const toMember = (c: Context, { avatar, departments, ...row }: Row): Member => ({
  ...row,
  avatars: pictureSizes(c, avatar),
  departments: JSON.parse(departments),
})
