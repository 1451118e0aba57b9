/*
 * Lists, opens, creates, changes and recycles applications. The rights depend on the route: lists
 * ask for a member or an external collaborator, creating asks for an operation code, and changing
 * or recycling goes through findOwnApplication. Creating and changing check the body with the same
 * helpers and then read the application anew, so their answers have the same form as opening it.
 */
import { Hono, type Context } from 'hono'
import { operationCodes } from '../../src/core/operationCodes.ts'
import { callerAsMember, callerWith, type SignedIn } from '../access/caller.ts'
import { findMembership, organizationsAtHand } from '../access/memberships.ts'
import { readJson, type Fields } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { languageOf } from '../base/language.ts'
import { colourForm, iconForm } from '../base/look.ts'
import { createOnce } from '../access/once.ts'
import { readPaging } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import { industriesIn } from './industries.ts'
import type { Platform } from '../platform.ts'
import { findApplication, findOwnApplication, listApplications } from './visible.ts'

export function applicationRoutes({ db, now }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/industries', (c) => reply(c, industriesIn(languageOf(c))))

  routes.get('/applications', (c) => {
    const search = c.req.query('search') ?? ''
    // Conditions and order in one piece, with its two placeholders filled by the teams and the
    // search. The teams travel as one JSON array, so a single placeholder takes any number of
    // them. An empty search lets all names through, as `instr` finds an empty text at position 1.
    const filter = `teamId IN (SELECT value FROM json_each(?)) AND instr(fold(applications.name), fold(?))
      ORDER BY applications.rowid`
    return reply(c, listApplications(db, c.var.userId, filter, [readTeams(c), search], readPaging(c)))
  })

  /** The organizations to look in: one for a plain list, all at hand with a `search`, even an empty one. */
  function readTeams(c: Context<SignedIn>): string {
    const { teamId, search } = c.req.query()
    // Naming the current organization counts as naming none: `?teamId=harbour&search=a` from
    // within harbour looks in all organizations at hand. Any other `teamId` is searched alone.
    if (!teamId || teamId === c.var.membership?.organizationId) {
      const { userId, organizationId } = callerAsMember(c)
      const isList = search === undefined
      return JSON.stringify(isList ? [organizationId] : organizationsAtHand(db, userId, organizationId))
    }
    // Another organization's applications are for its external collaborators only.
    if (findMembership(db, c.var.userId, teamId)?.memberType !== 'OUTSOURCING')
      throw new Refusal(403, 'notAllowed')
    return JSON.stringify([teamId])
  }

  routes.get('/applications/get_recently_accessed', (c) => {
    const { userId, organizationId } = callerAsMember(c)
    // Two applications opened in the same millisecond are told apart by `rowid`: opening replaces
    // the row, and the later one gets the higher number.
    const filter = `teamId IN (SELECT value FROM json_each(?)) AND openedAt IS NOT NULL
      ORDER BY openedAt DESC, opened.rowid DESC`
    const teams = JSON.stringify(organizationsAtHand(db, userId, organizationId))
    return reply(c, listApplications(db, userId, filter, [teams], readPaging(c)).records)
  })

  routes.get('/applications/:id', (c) => {
    const { userId } = c.var
    // Comes before the note that it was opened: an application that the caller can't see leaves no
    // trace, and the first answer can still show it as new.
    const application = findApplication(db, userId, c.req.param('id'))
    db.run('INSERT OR REPLACE INTO openedApplications (userId, applicationId, openedAt) VALUES (?, ?, ?)', [
      userId,
      application.id,
      now().getTime(),
    ])
    return reply(c, application)
  })

  routes.post('/applications', async (c) => {
    const { userId, organizationId } = callerWith(c, operationCodes.createApplication)
    const fields = await readJson(c)
    const look = readLook(fields)
    const groupId = readGroup(fields, organizationId)
    // The body has been read and checked by now, because the function given to createOnce must
    // return its id without waiting. It runs inside the transaction, so an application is never
    // stored without its default section. For a repeated key it doesn't run at all, and the id of
    // the first request is used.
    const id = createOnce(c, db, () => {
      const id = newId()
      db.insert('applications', {
        id,
        teamId: organizationId,
        groupId,
        ...look,
        ownerBy: userId,
        lastModifiedBy: userId,
        lastModifiedAt: now().toISOString(),
      })
      db.insert('sections', { id: newId(), applicationId: id, name: '', defaultFlag: true, position: 0 })
      return id
    })
    return reply(c, findApplication(db, userId, id))
  })

  routes.put('/applications/:id', async (c) => {
    const { userId } = c.var
    // The group is checked against the organization of the application, which needn't be the one
    // that the caller is signed in to.
    const { id, teamId } = findOwnApplication(db, userId, c.req.param('id'))
    const fields = await readJson(c)
    db.update('applications', id, {
      ...readLook(fields),
      groupId: readGroup(fields, teamId),
      lastModifiedBy: userId,
      lastModifiedAt: now().toISOString(),
    })
    return reply(c, findApplication(db, userId, id))
  })

  routes.put('/applications/:id/recycle', (c) => {
    const { id } = findOwnApplication(db, c.var.userId, c.req.param('id'))
    // The row stays and only gets a time.
    db.update('applications', id, { recycledAt: now().toISOString() })
    return done(c)
  })

  function readGroup(fields: Fields, organizationId: string): string | null {
    const groupId = fields.text('groupId')
    if (!groupId) return null
    // A group of another organization is refused just like one that doesn't exist.
    if (
      !db.count('SELECT id FROM applicationGroups WHERE id = ? AND organizationId = ?', [
        groupId,
        organizationId,
      ])
    ) {
      throw new Refusal(400, 'invalidValue', { field: 'groupId' })
    }
    return groupId
  }

  return routes
}

/**
 * The names of these keys are also column names, since the result is spread straight into the row.
 */
const readLook = (fields: Fields) => ({
  name: fields.required('name', 50),
  description: fields.text('description', 100_000),
  icon: fields.matching('icon', iconForm),
  iconColor: fields.matching('iconColor', colourForm),
})
