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
import { queueOf } from './queue.ts'
import { findRecord } from './reading.ts'
import { submitDraft } from './saving/save.ts'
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
      for (const record of ids.map((id) => findRecord(desk, id))) {
        await submitDraft(desk, draftRecord(desk, worksheet, copyOf(desk, worksheet, record.fields)))
      }
      return done(c)
    })
  })

  return routes
}

/** What only one record may hold stays with the old one. */
function copyOf({ db, catalogue }: RecordDesk, worksheet: StoredWorksheet, fields: FieldValues): FieldValues {
  const copied = catalogue.fieldsOf(worksheet).filter(({ readable, unique }) => readable && !unique)
  return Object.fromEntries(
    copied.map(({ id = '', type, referenceWorksheetId = '' }) => {
      if (type !== 'SUBFORM') return [id, fields[id]]
      const rows = findLinked(db, referenceWorksheetId, fields[id])
      return [id, rows.map((row) => ({ ...row.fields, rowId: `copy-${row.rowId}`, operateType: 'CREATE' }))]
    }),
  )
}
