/*
 * Serves records for reading: a page of a worksheet, a single record, and the records behind a
 * reference field. Each route opens a desk for the caller, lets selectRecords or findRecord fetch
 * the stored records, and has the desk's presenter shape them before they leave. findRecord and
 * leadTo are there for other code as well, and work on stored records, not on shown ones.
 */
import { Hono, type Context } from 'hono'
import { settingsOf } from '../../src/core/fields/isType.ts'
import type { SignedIn } from '../access/caller.ts'
import { readPaging, takePage } from '../base/paging.ts'
import { Refusal } from '../base/refusal.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { findView } from '../worksheets/views.ts'
import { openDesk, type RecordDesk } from './desk.ts'
import { readConditions, selectRecords } from './finding/list.ts'
import { findLinked, openTable, type StoredRecord } from './table.ts'

export function recordReadingRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()
  const open = (c: Context<SignedIn>) =>
    openDesk(c, platform, c.req.param('id') ?? '', Catalogue.ofCaller(c, db))

  routes.get('/worksheets/:id/records', (c) => {
    const desk = open(c)
    const viewId = c.req.query('viewId')
    // The whole worksheet would say more than the view did.
    if (viewId && !findView(db, desk.worksheet, viewId)) throw new Refusal(404, 'viewGone')
    // readConditions refuses filters on fields that the caller may not read, so it stands between
    // the query text and the selection.
    const found = selectRecords(desk, {
      viewId,
      keywords: c.req.query('keywords'),
      conditions: readConditions(desk, c.req.query('filters')),
    })
    return replyPage(c, desk, found)
  })

  routes.get('/worksheets/:id/records/:recordId', (c) => {
    const desk = open(c)
    const { catalogue, worksheet, rights } = desk
    const shown = desk.presenter.showOnPage(worksheet, findRecord(desk, c.req.param('recordId')))
    // A record that the caller may not edit is described as if they had no right to edit in the
    // worksheet, so that its fields don't appear as editable.
    const permission = catalogue.describeRightsIn(
      worksheet,
      shown.editFlag ? rights : { ...rights, edit: 'NONE' },
    )
    return reply(c, { ...shown, componentPermissions: permission.componentPermissions })
  })

  /** With `relatedRecordFlag` the rows or records that a field of a record holds, otherwise those that it could hold. */
  routes.get('/worksheets/:id/components/:componentId/get_reference_records', (c) => {
    const desk = open(c)
    const component = desk.findField(c.req.param('componentId'))
    // From here on the desk of the linked worksheet counts: its view, its fields and its rights,
    // not those of the worksheet that has the reference field.
    const linked = desk.follow(component)
    const isRelated = c.req.query('relatedRecordFlag') === 'true'
    const recordId = c.req.query('recordId')
    const record = isRelated && recordId ? findRecord(desk, recordId) : undefined
    // Held records are shown whatever view the field is set to, since a link may point to a record
    // outside of it. For those that could be held, the view in the query comes before the one in
    // the field's settings.
    const found = selectRecords(linked, {
      viewId: isRelated
        ? undefined
        : (c.req.query('viewId') ?? settingsOf(component, 'REFERENCE_RECORD')?.viewId ?? undefined),
      keywords: c.req.query('keyword'),
      conditions: readConditions(linked, c.req.query('filters'), component),
      among: isRelated ? findLinked(db, linked.worksheet.id, record?.fields[component.id ?? '']) : undefined,
    })
    return replyPage(c, linked, found)
  })

  return routes
}

/** A record that the caller names. Printed codes name it by its row. */
export function findRecord({ db, worksheet }: RecordDesk, id: string): StoredRecord {
  // The record's own id is tried first, and the row id only when that finds nothing.
  const { byId, byRowId } = openTable(db, worksheet.id)
  const record = byId.get(id) ?? byRowId.get(id)
  if (!record) throw new Refusal(404, 'notFound')
  return record
}

/** Whether one of some records has another one as a row or a link, in a field that the reader may follow. */
export function leadTo(
  { catalogue, worksheet }: Pick<RecordDesk, 'catalogue' | 'worksheet'>,
  records: readonly StoredRecord[],
  { rowId }: StoredRecord,
): boolean {
  const open = catalogue.fieldsOf(worksheet).filter(({ readable }) => readable)
  // A field may hold one id or a list; wrapping and flattening makes both a list. An empty field
  // gives a list without any id, which matches no row.
  return records.some(({ fields }) => open.some(({ id = '' }) => [fields[id]].flat().includes(rowId)))
}

function replyPage(c: Context, { presenter, worksheet }: RecordDesk, found: StoredRecord[]) {
  // The page is taken first, so only its records go through the presenter, however many were
  // found.
  const { records, total } = takePage(found, readPaging(c))
  return reply(c, { records: records.map((record) => presenter.showInList(worksheet, record)), total })
}
