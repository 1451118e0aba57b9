import dayjs from 'dayjs'
import { difference } from 'es-toolkit'
import { Hono, type Context } from 'hono'
import type { Component } from '../../src/core/fields/types.ts'
import { parseDate, toMoment } from '../../src/core/time/index.ts'
import { linkCodeForm } from '../../src/core/shares.ts'
import type { RecordShareLink } from '../../src/api/types/worksheets.ts'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { newId, newSecret } from '../base/ids.ts'
import { Refusal } from '../base/refusal.ts'
import { done, reply } from '../base/reply.ts'
import { timeZoneOf } from '../base/timeZone.ts'
import type { Platform } from '../platform.ts'
import { openDesk } from '../records/desk.ts'
import { findRecord } from '../records/reading.ts'
import { siteAddress } from '../site/siteAddress.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { onlyReadable } from '../worksheets/readable.ts'
import { isSwitchedOn } from '../worksheets/switches.ts'
import { findView } from '../worksheets/views.ts'
import { hasRunOut, readShare, shareOf, type Share, type ShareTarget } from './store.ts'
import { enterShare } from './visits.ts'

const pages = { RECORD: 'record', VIEW: 'view' }
const switches = { RECORD: 'RECORD_SHARE_CREATE', VIEW: 'VIEW_RECORD_SHARE' }

/** Members open what they see to others, by a link. */
export function shareLinkRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()

  routes.get('/record_shares/getShareUrl', (c) => {
    const { type, worksheetId = '', viewId = '', recordId = '' } = c.req.query()
    const place: ShareTarget = {
      type: type === 'VIEW' ? 'VIEW' : 'RECORD',
      worksheetId,
      viewId,
      recordId: type === 'VIEW' ? '' : recordId,
    }
    demandRight(c, place)
    const share = asItLeads(shareOf(db, place, c.var.userId))
    demandSight(c, share)
    return reply(c, describe(c, share))
  })

  routes.put('/record_shares/:id', async (c) => {
    const stored = readShare(db, c.req.param('id'))
    if (!stored) throw new Refusal(404, 'notFound')
    demandRight(c, stored)
    const share = asItLeads(stored)
    demandSight(c, share)
    const fields = await readJson(c)
    // What isn't named stays: no link loses its code or its end by the way.
    const [code, until] = [fields.value('password'), fields.value('validTime')]
    const newCode = code ? fields.matching('password', linkCodeForm) : ''
    const password = code === undefined ? share.password : newCode
    const clock = { timeZone: timeZoneOf(c) }
    const end = parseDate(fields.text('validTime'), clock)
    if (until && !end) throw new Refusal(400, 'invalidValue', { field: 'validTime' })
    const named = end && toMoment(end, clock)
    // The phone sends back the end that it was given, without the seconds.
    const isSame = named && share.validTime && dayjs(share.validTime).isSame(named, 'minute')
    const validTime = isSame || until === undefined ? share.validTime : (named?.toISOString() ?? null)
    const enableFlag = fields.flag('enableFlag') ?? share.enableFlag
    // Who opens a colleague's closed link becomes its sharer. If it then shows more than before, it gets a new address.
    const isTakenOver = enableFlag && !share.enableFlag && share.sharedBy !== c.var.userId
    const id = isTakenOver && mayShowMore(c, share) ? newId() : share.id
    db.update('recordShares', share.id, {
      id,
      enableFlag,
      password,
      validTime,
      ...(isTakenOver && { sharedBy: c.var.userId }),
      ...(password !== share.password && { alias: newSecret() }),
    })
    return done(c)
  })

  /** A link that has run out is closed, and so is one whose sharer no longer sees the worksheet. */
  function asItLeads(share: Share): Share {
    const { enableFlag, sharedBy, worksheetId, validTime } = share
    const isOver = hasRunOut(share, platform.now())
    const leadsThere = enableFlag && !isOver && new Catalogue(db, sharedBy).opens(worksheetId)
    return { ...share, enableFlag: leadsThere, validTime: isOver ? null : validTime }
  }

  /** Who can't see something can't show it to others. */
  function demandRight(c: Context<SignedIn>, { type, worksheetId, viewId, recordId }: ShareTarget) {
    const desk = openDesk(c, platform, worksheetId)
    if (!isSwitchedOn(switches[type], desk.worksheet, desk.catalogue)) throw new Refusal(403, 'notAllowed')
    if (!findView(db, desk.worksheet, viewId)) throw new Refusal(404, 'notFound')
    if (type === 'RECORD') findRecord(desk, recordId)
  }

  /** Nobody reads by somebody else's link what their own role keeps from them, also of the records that are linked there. */
  function demandSight(c: Context<SignedIn>, share: Share) {
    if (share.enableFlag && showsMoreBy(share.sharedBy, c.var.userId, c, share))
      throw new Refusal(403, 'notAllowed')
  }

  /** A view with filters may hold other records for each sharer. */
  function mayShowMore(c: Context<SignedIn>, share: Share): boolean {
    const { sharedBy, worksheetId, viewId, type } = share
    const former = new Catalogue(db, sharedBy)
    if (!former.opens(worksheetId)) return true
    const isFiltered = type === 'VIEW' && findView(db, former.open(worksheetId), viewId)?.filters?.length
    return Boolean(isFiltered) || showsMoreBy(c.var.userId, sharedBy, c, share)
  }

  /** Whether a link shows fields by the one sharer that it doesn't show by the other. */
  function showsMoreBy(one: string, other: string, c: Context, share: Share): boolean {
    const shownBy = (sharedBy: string) => {
      const { catalogue, worksheet } = enterShare(c, platform, { ...share, sharedBy }).desk
      return waysTo(onlyReadable(catalogue.fieldsOf(worksheet)))
    }
    return difference(shownBy(one), shownBy(other)).length > 0
  }

  return routes
}

/** Fields and the columns behind them, each by the ids that lead there. */
const waysTo = (fields: readonly Component[], way = ''): string[] =>
  fields.flatMap(({ id = '', referenceWorksheetComponents = [] }) => [
    way + id,
    ...waysTo(referenceWorksheetComponents ?? [], `${way}${id}/`),
  ])

function describe(c: Context, { id, type, enableFlag, password, validTime }: Share): RecordShareLink {
  const url = `${siteAddress(c).origin}/m/pages/share/public/${pages[type]}/index?shareId=${id}&action=redirect`
  return { id, url, enableFlag, password, validTime }
}
