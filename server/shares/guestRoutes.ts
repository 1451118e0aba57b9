import { Hono, type Context } from 'hono'
import type { LinkAnswer } from '../../src/api/types/shares.ts'
import { parseConditions } from '../../src/core/conditions/index.ts'
import { triesOf } from '../auth/tries.ts'
import { readPaging, takePage } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import type { RecordDesk } from '../records/desk.ts'
import { findLinked, type StoredRecord } from '../records/table.ts'
import { findChoice, listChoices } from './choices.ts'
import { describeForGuests, findHidden, showPageToGuests, showToGuests } from './guests.ts'
import { describeLookups, lookUp } from './lookups.ts'
import { findOpenShare, type Share } from './store.ts'
import { enter, enterShare, type Visit } from './visits.ts'

/** What somebody sees who came by a link, with or without an account. */
export function guestRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono().basePath('/worksheet/api/v1/public')

  /** Takes the code of a link, too. Without it, a link tells nothing but a name. */
  routes.get('/record_shares/:id', (c) => {
    const share = findOpenShare(platform, c.req.param('id'))
    const isOpen = !share.password || acceptsCode(c, share)
    const { desk, alias } = enterShare(c, platform, share)
    const { viewId, recordId } = share
    const worksheetId = alias || share.worksheetId
    if (!isOpen) return reply<LinkAnswer>(c, { passwordRequired: true, name: desk.worksheet.name })
    return reply<LinkAnswer>(c, {
      ...describeForGuests(desk, viewId),
      id: worksheetId,
      worksheetId,
      viewId,
      recordId,
      passwordRequired: false,
    })
  })

  /** Who guesses gets no further than a few dozen codes a day. */
  function acceptsCode(c: Context, { id, password }: Share): boolean {
    const code = c.req.query('password')
    if (!code) return false
    const tries = triesOf(platform, 'link', id)
    tries.allowNext()
    if (code === password) {
      tries.succeeded()
      return true
    }
    tries.failed()
    throw new Refusal(400, 'wrongLinkCode')
  }

  /** The worksheet of a link, or one that holds the rows of its sub-forms. */
  routes.get('/worksheets/:id', (c) => {
    const visit = enter(c, platform)
    const { desk, described = desk, viewId, isForm } = visit
    const id = findWorksheetId(visit, c.req.param('id'))
    const shown = isForm ? describeLookups(c, platform, desk, id) : described.turnTo(id)
    return reply(c, describeForGuests(shown, viewId))
  })

  /** What the default values of a form look up. */
  routes.get('/worksheets/:id/records', (c) => {
    const { desk, isForm } = enter(c, platform)
    const conditions = parseConditions(c.req.query('filters'))
    const found = isForm && conditions && lookUp(c, platform, desk, c.req.param('id'), conditions)
    if (!found) throw new Refusal(404, 'notFound')
    return replyPage(c, found.desk, found.records)
  })

  routes.get('/records', (c) => {
    const { desk, viewId, list } = enter(c, platform)
    if (c.req.query('viewId') !== viewId) throw new Refusal(404, 'notFound')
    return replyPage(c, desk, list(c.req.query('keywords')))
  })

  /** In a form, a record whose code was scanned for one of its fields. */
  routes.get('/records/:id', (c) => {
    const { desk, isForm, find } = enter(c, platform)
    const id = c.req.param('id')
    if (!isForm) return reply(c, showPageToGuests(desk, find(id)))
    const { linked, record } = findChoice(desk, c.req.query('worksheetId') ?? '', id)
    return reply(c, showToGuests(linked, record))
  })

  /** What a field of a shared record links to; in a form, what it could link to. */
  routes.get('/worksheets/:id/components/:componentId/get_reference_records', (c) => {
    const visit = enter(c, platform)
    const { desk, isForm, find } = visit
    const { componentId } = c.req.param()
    const id = findWorksheetId(visit, c.req.param('id'))
    const holder = desk.turnTo(id)
    const field = holder.findField(componentId)
    if (isForm && field.type === 'SUBFORM') throw new Refusal(404, 'notFound')

    const linked = desk.follow(field)
    if (isForm) return replyPage(c, linked, listChoices(holder, field, c.req.query()))
    const record = find(c.req.query('recordId') ?? '', id)
    const { fields, columns } = findHidden(holder, record)
    const links = fields.includes(componentId) ? [] : record.fields[componentId]
    return replyPage(c, linked, findLinked(db, linked.worksheet.id, links), columns[componentId])
  })

  return routes
}

const findWorksheetId = ({ desk, alias }: Visit, named: string) =>
  named === alias ? desk.worksheet.id : named

function replyPage(c: Context, desk: RecordDesk, found: readonly StoredRecord[], hidden?: string[]) {
  const { records, total } = takePage(found, readPaging(c))
  return reply(c, { records: records.map((record) => showToGuests(desk, record, hidden)), total })
}
