import { Hono, type Context } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import { readPaging } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { openDesk, type RecordDesk } from './desk.ts'
import { readConditions, selectRecords } from './list.ts'
import { openTable, type StoredRecord } from './table.ts'

export function recordReadingRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()

  routes.get('/worksheets/:id/records', (c) => {
    const desk = openDesk(c, platform, c.req.param('id'))
    const found = selectRecords(desk, {
      viewId: c.req.query('viewId'),
      keywords: c.req.query('keywords'),
      conditions: readConditions(desk, c.req.query('filters')),
    })
    return replyPage(c, desk, found)
  })

  routes.get('/worksheets/:id/records/:recordId', (c) => {
    const desk = openDesk(c, platform, c.req.param('id'))
    const { catalogue, worksheet, rights } = desk
    const shown = desk.presenter.showOnPage(worksheet, findRecord(desk, c.req.param('recordId')))
    const permission = catalogue.describeRightsIn(
      worksheet,
      shown.editFlag ? rights : { ...rights, edit: 'NONE' },
    )
    return reply(c, { ...shown, componentPermissions: permission?.componentPermissions })
  })

  /** With `relatedRecordFlag` the rows or records that a field of a record holds, otherwise those that it could hold. */
  routes.get('/worksheets/:id/components/:componentId/get_reference_records', (c) => {
    const desk = openDesk(c, platform, c.req.param('id'))
    const component = desk.catalogue
      .fieldsOf(desk.worksheet)
      .find(({ id, readable }) => readable && id === c.req.param('componentId'))
    if (!component?.referenceWorksheetId) throw new Refusal(404, 'notFound')

    const linked = openDesk(c, platform, component.referenceWorksheetId)
    const isRelated = c.req.query('relatedRecordFlag') === 'true'
    const found = selectRecords(linked, {
      viewId: isRelated ? undefined : (c.req.query('viewId') ?? component.extra?.viewId),
      keywords: c.req.query('keyword'),
      conditions: readConditions(linked, c.req.query('filters')),
      among: isRelated ? findLinked(desk, linked, component.id ?? '', c.req.query('recordId')) : undefined,
    })
    return replyPage(c, linked, found)
  })

  function findLinked(desk: RecordDesk, linked: RecordDesk, componentId: string, recordId = '') {
    if (!recordId) return []
    const rowIds = (findRecord(desk, recordId).fields[componentId] ?? []) as string[]
    const { byRowId } = openTable(db, linked.worksheet.id)
    return rowIds.flatMap((rowId) => byRowId.get(rowId) ?? [])
  }

  return routes
}

/** A record that the caller may see. */
export function findRecord(desk: RecordDesk, id: string): StoredRecord {
  const record = openTable(desk.db, desk.worksheet.id).byId.get(id)
  const [found] = record ? selectRecords(desk, { among: [record] }) : []
  if (!found) throw new Refusal(404, 'notFound')
  return found
}

function replyPage(c: Context, { presenter, worksheet }: RecordDesk, found: StoredRecord[]) {
  const { page, size } = readPaging(c)
  const records = found.slice((page - 1) * size, page * size)
  return reply(c, {
    records: records.map((record) => presenter.showInList(worksheet, record)),
    total: found.length,
  })
}
