/*
 * Answers a POST that copies one worksheet of the caller within the same application. The
 * worksheet and its row worksheets are looked up first, then everything is written inside
 * createOnce, whose result is the new worksheet's id. The map from copyWorksheets drives the later
 * steps, so it has to come first.
 */
import { Hono } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import { createOnce } from '../access/once.ts'
import { readJson } from '../base/fields.ts'
import { languageOf } from '../base/language.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { newNames } from '../worksheets/names.ts'
import { findPlace } from '../worksheets/place.ts'
import { findRowWorksheets } from '../worksheets/rowWorksheets.ts'
import { copyRecords } from './records.ts'
import { limitCopies } from './roles.ts'
import { copyWorksheets } from './worksheets.ts'

/** Copies a worksheet beside itself, with its records when the caller wishes. */
export function worksheetCopyRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.post('/worksheets/:id/copy', async (c) => {
    const catalogue = new Catalogue(db, c.var.userId)
    const worksheet = catalogue.openOwn(c.req.param('id'))
    const fields = await readJson(c)
    const { applicationId } = worksheet
    const name = newNames[languageOf(c)].copyOf(worksheet.name)
    const rowWorksheets = findRowWorksheets(worksheet, (id) => catalogue.find(id))
    const id = createOnce(c, db, () => {
      const place = findPlace(db, applicationId, fields.text('sectionId') || (worksheet.sectionId ?? ''))
      // Only the worksheet asked for takes the chosen place and the new name. Its row worksheets
      // keep their names and belong to no section.
      const newIds = copyWorksheets(db, [worksheet, ...rowWorksheets], (original) =>
        original === worksheet
          ? { applicationId, ...place, name }
          : { applicationId, sectionId: null, position: 0, name: original.name },
      )
      // Roles of this application know only the original's id, so their limits are repeated under
      // the new ids.
      limitCopies(db, applicationId, newIds)
      if (fields.flag('copyRecordFlag')) copyRecords(db, worksheet, rowWorksheets, newIds)
      return newIds.get(worksheet.id)!
    })
    return reply(c, { id, applicationId, type: 'WORKSHEET' })
  })

  return routes
}
