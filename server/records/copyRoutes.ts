/*
 * Copies chosen records of a worksheet within one turn of the database's queue. Each record is
 * read through the caller's desk, turned into plain values by `copyOf`, and drafted as a new
 * record for `submitEach` to save. `copyOf` and `copyRows` call each other, so the rows of a
 * subform are copied by the same rules as the record that holds them.
 */
import { Hono } from 'hono'
import type { Component, FieldValue, FieldValues, SubFormRow } from '../../src/core/fields/types.ts'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
import { findMade, keepMade } from '../access/once.ts'
import { Refusal } from '../base/refusal.ts'
import { done } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import { isSwitchedOn } from '../worksheets/switches.ts'
import { openDesk, type RecordDesk } from './desk.ts'
import { draftRecord } from './saving/draft.ts'
import { hasRoomForOne, sharedLinks } from './saving/links.ts'
import { queueOf } from './queue.ts'
import { findRecord } from './reading.ts'
import { submitEach } from './saving/save.ts'
import { findLinked } from './table.ts'

/** Makes new records out of old ones, with rows of their own. */
export function recordCopyRoutes(platform: Platform) {
  const routes = new Hono<SignedIn>()
  const inTurn = queueOf(platform.db)

  routes.post('/worksheets/:id/records/batch_copy', async (c) => {
    const ids = (await readJson(c)).texts('recordIds')
    return inTurn(async () => {
      const desk = openDesk(c, platform, c.req.param('id'))
      const { worksheet, catalogue } = desk
      const mayCopy = catalogue.mayAddTo(worksheet) && isSwitchedOn('RECORD_COPY', worksheet, catalogue)
      if (!mayCopy) throw new Refusal(403, 'notAllowed')
      // Asked within the turn, so that a repeated request that waited behind the first finds its
      // mark and copies nothing. The mark is set after saving: if that throws, the request can be
      // tried again.
      if (findMade(c, platform.db) !== undefined) return done(c)
      await submitEach(desk, ids, (id) => {
        // The undefined stands where a change would pass the existing record, so the draft is a
        // new one.
        const values = copyOf(desk, worksheet, findRecord(desk, id).fields)
        return draftRecord(desk, worksheet, values, undefined, { isCopy: true })
      })
      keepMade(c, platform.db, '')
      return done(c)
    })
  })

  return routes
}

/**
 * What the copier sees. What only one record may hold stays with the old one: a unique value, and links to records that
 * have room for one.
 */
function copyOf(desk: RecordDesk, worksheet: StoredWorksheet, fields: FieldValues): FieldValues {
  // Each pair holds this worksheet's side of a link and the other side. Where the other has room
  // for one, the own field is emptied in the copy.
  const taken = sharedLinks(desk, worksheet.id)
    .filter(([, other]) => hasRoomForOne(other))
    .map(([own]) => own.field.id)
  // A field that the copier can't read is missing from the result altogether, whereas a unique one
  // is present with null.
  const copied = desk.catalogue.fieldsOf(worksheet).filter(({ readable }) => readable)
  return Object.fromEntries(
    copied.map((field) => {
      const { id = '', type, unique } = field
      // Sent as empty, it doesn't get its default value either: that may be the old one.
      if (unique || taken.includes(id)) return [id, null]
      // A subform's value names its existing rows. Passed on as it is, it would point the copy at
      // the rows of the old record.
      return [id, type === 'SUBFORM' ? copyRows(desk, field, fields[id]) : fields[id]]
    }),
  )
}

/**
 * Only an explicit false forbids creating rows; an undefined right allows it. Without the right,
 * or without the worksheet, the record is still copied, but with no rows.
 */
function copyRows(desk: RecordDesk, field: Component, rowIds: FieldValue): SubFormRow[] {
  const { db, catalogue } = desk
  const worksheet = catalogue.find(field.referenceWorksheetId)
  if (!worksheet || catalogue.rightsIn(worksheet).create === false) return []
  // `rowId` and `operateType` come after the spread, so no copied field can replace them. Row `r7`
  // becomes `copy-r7`, to be created, and isn't mistaken for the old row.
  return findLinked(db, worksheet.id, rowIds).map(({ rowId, fields }) => ({
    ...copyOf(desk, worksheet, fields),
    rowId: `copy-${rowId}`,
    operateType: 'CREATE',
  }))
}
