/*
 * Lists the caller's organizations, creates and edits them, and checks a switch to another one.
 * Reading starts from the caller's memberships, so an organization always comes with that person's
 * own role in it, and toOrganization derives the flags from that role. Creating one writes the
 * organization and its owner's membership together, then reads the result back through the same
 * query as the list.
 */
import { Hono, type Context } from 'hono'
import { organizationScales, type Organization, type Privilege } from '../../src/api/types/organizations.ts'
import type { SignedIn } from '../access/caller.ts'
import { findMembership, isAdministrator, toPrivilege } from '../access/memberships.ts'
import { readJson, type Fields } from '../base/fields.ts'
import { newId, newTeamCode } from '../base/ids.ts'
import { createOnce } from '../access/once.ts'
import { readPaging } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { pictureSizes, readOwnPicture } from '../site/attachments.ts'
import { openAccount } from '../users/accounts.ts'
import { isIndustry } from '../applications/industries.ts'

/**
 * Here privilege is just the type and operationCodes the stored text; toPrivilege combines the two
 * into the object that callers get.
 */
type Row = Omit<Organization, 'privilege' | 'url' | 'ownerFlag' | 'adminFlag'> & {
  logo: string | null
  privilege: Privilege['type']
  operationCodes: string
}

/**
 * Ends in an open WHERE clause, so users of it append further conditions with AND. In the
 * subquery, memberStatus and memberType belong to the inner table: someone whose own request is
 * pending still gets the number of active permanent members.
 */
const ownMemberships = `
  SELECT id, name, code, logo, industry, scale, location, companyName, job,
    memberType, memberStatus, privilege, operationCodes,
    (SELECT COUNT(*) FROM memberships AS others
     WHERE others.organizationId = id AND memberStatus = 'ACTIVE' AND memberType = 'PERMANENT') AS memberCount
  FROM memberships JOIN organizations ON id = organizationId
  WHERE userId = ?`

export function organizationRoutes(platform: Platform) {
  const { db, now } = platform
  const routes = new Hono<SignedIn>()

  routes.get('/organizations', (c) => {
    const states = readStates(c)
    // One placeholder is made for each state, so two states give 'IN (?, ?)' and the values
    // themselves stay parameters.
    const { records, total } = db.page<Row>(
      `${ownMemberships} AND memberStatus IN (${states.map(() => '?').join(', ')})
       ORDER BY organizations.createdAt, organizations.id`,
      [c.var.userId, ...states],
      readPaging(c),
    )
    return reply(c, { records: records.map((row) => toOrganization(c, row)), total })
  })

  routes.post('/organizations', async (c) => {
    const fields = await readJson(c)
    const { id: userId } = openAccount(db, c.var.userId)
    const createdAt = now().toISOString()
    const nickName = fields.text('nickName', 50).trim()
    // The fields are read before createOnce, so an invalid one is refused before anything is
    // written.
    const given = readDetails(fields)
    // The membership is as necessary as the organization: findOwn below goes through memberships
    // and would answer notFound without it. A blank nickName leaves the user's name alone.
    const id = createOnce(c, db, () => {
      const id = newId()
      db.insert('organizations', { ...given, id, code: newTeamCode(), createdAt })
      db.insert('memberships', { organizationId: id, userId, privilege: 'OWNER', lastModifiedAt: createdAt })
      if (nickName) db.update('users', userId, { nickname: nickName })
      return id
    })
    return reply(c, findOwn(c, id))
  })

  /** The current organization travels with every call; here it is only checked. */
  routes.post('/organizations/switch', async (c) => {
    const organizationId = (await readJson(c)).required('organizationId')
    if (!findMembership(db, c.var.userId, organizationId)) throw new Refusal(403, 'notAllowed')
    return done(c)
  })

  routes.put('/organizations/:id', async (c) => {
    const id = c.req.param('id')
    // The role is looked up in the organization named in the path, which needn't be the caller's
    // current one.
    const membership = findMembership(db, c.var.userId, id)
    if (!membership || !isAdministrator(membership.privilege)) throw new Refusal(403, 'notAllowed')
    const fields = await readJson(c)
    // Without url in the request this is false, and spreading false adds nothing, so the logo
    // stays. The details, in contrast, are all written on each call.
    const logo = fields.has('url') && { logo: readOwnPicture(db, c.var.userId, fields, 'url') }
    db.update('organizations', id, { ...readDetails(fields), ...logo })
    return done(c)
  })

  function findOwn(c: Context<SignedIn>, id: string): Organization {
    const row = db.get<Row>(`${ownMemberships} AND id = ?`, [c.var.userId, id])
    if (!row) throw new Refusal(404, 'notFound')
    return toOrganization(c, row)
  }

  return routes
}

/** Requests to join are listed only for callers that ask for them. */
function readStates({ req }: Context): string[] {
  // Repeating the parameter asks for several states; the default applies when it is absent.
  return req.queries('memberStatus') ?? ['ACTIVE']
}

/**
 * An empty value passes, since these fields are optional; anything else must be known.
 */
function readOneOf(fields: Fields, name: string, isKnown: (value: string) => boolean): string {
  const value = fields.text(name)
  if (value && !isKnown(value)) throw new Refusal(400, 'invalidValue', { field: name })
  return value
}

/**
 * Creating and editing share these rules, and name is the one field that must be filled in.
 */
const readDetails = (fields: Fields) => ({
  name: fields.required('name', 100),
  industry: readOneOf(fields, 'industry', isIndustry),
  scale: readOneOf(fields, 'scale', (scale) => (organizationScales as readonly string[]).includes(scale)),
  location: fields.text('location'),
  companyName: fields.text('companyName'),
  job: fields.text('job'),
})

/**
 * The order matters: privilege comes after the spread row and replaces the bare type with the full
 * object. The raw logo and operationCodes are taken out first and don't reach the answer in that
 * form.
 */
function toOrganization(c: Context, { logo, operationCodes, ...row }: Row): Organization {
  const privilege = toPrivilege(row.privilege, operationCodes)
  return {
    ...row,
    url: pictureSizes(c, logo),
    ownerFlag: privilege.type === 'OWNER',
    adminFlag: isAdministrator(privilege),
    privilege,
  }
}
