import { Hono } from 'hono'
import { createMiddleware } from 'hono/factory'
import { callerAsMember, type SignedIn } from '../access/caller.ts'
import { Fields, readJson } from '../base/fields.ts'
import type { Platform } from '../platform.ts'
import { leadTo } from '../records/reading.ts'
import { openTable } from '../records/table.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { mayWriteField } from '../worksheets/rights.ts'
import { listPartIds } from './list.ts'
import { findPart, type Part } from './part.ts'
import { withPart } from './record.ts'

type Question = (asked: Fields, place: Place, part: Part, shown: Catalogue) => boolean

/** The worksheet and the field that the address names. */
interface Place {
  id: string
  componentId: string
}

/**
 * The form of a task asks for its worksheets, its rows and its choices as any form does, and names the task. It gets what the
 * step shows, also where a role or the application's list keeps it back.
 */
export function taskFormRoutes(platform: Platform) {
  const { db } = platform

  const showAsTask = (isAboutTask: Question) =>
    createMiddleware<SignedIn>(async (c, next) => {
      const asked = c.req.method === 'GET' ? new Fields(c.req.query()) : await readJson(c)
      const approvalId = asked.text('approvalId')
      const place = { id: c.req.param('id') ?? '', componentId: c.req.param('componentId') ?? '' }
      // Worked out when it is needed: while a request waits for its turn to write, the task may be closed.
      const findGranted = () => {
        const part = findPart(c, platform, approvalId)
        const shown = withPart(new Catalogue(db, c.var.userId), part)
        return isAboutTask(asked, place, part, shown) ? shown : undefined
      }
      if (approvalId) c.set('findGranted', findGranted)
      await next()
    })

  const ofRecord: Question = (asked, { id }, { run }) =>
    id === run.worksheetId && asked.text('recordId') === run.recordId

  /** Rows have fields of their own, as have the records that it links to. */
  const ofNamedRecord: Question = (asked, { id }, { run }, catalogue) => {
    const worksheet = catalogue.find(run.worksheetId)
    const record = openTable(db, run.worksheetId).byId.get(run.recordId)
    const named = openTable(db, id).byId.get(asked.text('recordId'))
    return Boolean(worksheet && record && named && leadTo({ catalogue, worksheet }, [record], named))
  }

  const ofShownRecord: Question = (...asked) => ofRecord(...asked) || ofNamedRecord(...asked)

  /** A field that may be filled in shows what there is to choose from. */
  const ofChoices: Question = (_, { id, componentId }, __, shown) => {
    const worksheet = shown.find(id)
    const rights = worksheet && shown.rightsIn(worksheet)
    return rights !== undefined && rights.edit !== 'NONE' && mayWriteField(rights, componentId, 'edit')
  }

  const ofLinks: Question = (asked, ...others) =>
    (asked.text('relatedRecordFlag') === 'true' ? ofShownRecord : ofChoices)(asked, ...others)

  /** Downloads don't name a task. Any task of the caller that shows the record will do. */
  const showToHandlers = createMiddleware<SignedIn>(async (c, next) => {
    const place = { id: c.req.param('id') ?? '', componentId: '' }
    const asked = new Fields({ recordId: c.req.param('recordId') ?? '' })
    const own = new Catalogue(db, c.var.userId)
    c.set('findGranted', () => {
      if (own.opens(place.id)) return undefined
      for (const id of listPartIds(db, callerAsMember(c))) {
        const part = findPart(c, platform, id)
        const shown = own.find(part.run.worksheetId) && withPart(own, part)
        if (shown && ofShownRecord(asked, place, part, shown)) return shown
      }
      return undefined
    })
    await next()
  })

  const field = '/worksheets/:id/components/:componentId'
  return new Hono<SignedIn>()
    .get(
      '/worksheets/:id',
      showAsTask(() => true),
    )
    .post(
      '/worksheets/:id/records/check_field_unique',
      showAsTask(() => true),
    )
    .post('/worksheets/:id/records/:recordId/logs', showToHandlers)
    .get(`${field}/get_reference_records`, showAsTask(ofLinks))
    .post(`${field}/update_reference_records`, showAsTask(ofRecord))
}
