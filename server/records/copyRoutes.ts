import { Hono } from 'hono'
import type { FieldValues } from '../../src/core/fields/types.ts'
import type { SignedIn } from '../access/caller.ts'
import { readJson } from '../base/fields.ts'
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
export function copyRoutes(platform: Platform) {
  const routes = new Hono<SignedIn>()
  const inTurn = queueOf(platform.db)

  routes.post('/worksheets/:id/records/batch_copy', async (c) => {
    const ids = (await readJson(c)).texts('recordIds')
    return inTurn(async () => {
      const desk = openDesk(c, platform, c.req.param('id'))
      const { worksheet, rights, catalogue } = desk
      const mayCopy = rights.create !== false && isSwitchedOn('RECORD_COPY', worksheet, catalogue)
      if (!mayCopy) throw new Refusal(403, 'notAllowed')
      await submitEach(desk, ids, (id) => {
        const values = copyOf(desk, worksheet, findRecord(desk, id).fields)
        return draftRecord(desk, worksheet, values, undefined, { isCopy: true })
      })
      return done(c)
    })
  })

  return routes
}

/** What only one record may hold stays with the old one: a unique value, and links to records that have room for one. */
function copyOf(desk: RecordDesk, worksheet: StoredWorksheet, fields: FieldValues): FieldValues {
  const { db, catalogue } = desk
  const taken = sharedLinks(desk, worksheet.id)
    .filter(([, other]) => hasRoomForOne(other))
    .map(([own]) => own.field.id)
  const copied = catalogue
    .fieldsOf(worksheet)
    .filter(({ id, readable, unique }) => readable && !unique && !taken.includes(id))
  return Object.fromEntries(
    copied.map(({ id = '', type, referenceWorksheetId = '' }) => {
      const rowWorksheet = type === 'SUBFORM' && catalogue.find(referenceWorksheetId)
      if (!rowWorksheet) return [id, fields[id]]
      const rows = findLinked(db, referenceWorksheetId, fields[id])
      return [
        id,
        rows.map((row) => ({
          ...copyOf(desk, rowWorksheet, row.fields),
          rowId: `copy-${row.rowId}`,
          operateType: 'CREATE',
        })),
      ]
    }),
  )
}
