/*
 * Answers the HTTP requests that read, create, change, move and delete worksheets. A handler first
 * finds the worksheet through a Catalogue made for the caller, or the application through
 * findOwnApplication, and only then touches the database: reads go through open, changes to an
 * existing worksheet through openOwn. Reading and changing a worksheet both end in describe, so
 * that they answer in the same form. Creation goes through createOnce, which lets a client send
 * the same request again.
 */
import { Hono } from 'hono'
import type { Worksheet } from '../../src/api/types/worksheets.ts'
import type { AppLocale } from '../../src/core/context.ts'
import type { SignedIn } from '../access/caller.ts'
import { findOwnApplication } from '../applications/visible.ts'
import { readJson } from '../base/fields.ts'
import { newId } from '../base/ids.ts'
import { languageOf } from '../base/language.ts'
import { iconForm } from '../base/look.ts'
import { createOnce } from '../access/once.ts'
import { done, reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from './catalogue.ts'
import { newNames } from './names.ts'
import { findPlace } from './place.ts'
import { findRowWorksheets } from './rowWorksheets.ts'
import type { StoredWorksheet } from './stored.ts'
import { systemColumns } from './systemColumns.ts'
import { addView, listViews } from './views.ts'

/**
 * Creation and renaming share this limit, so that a name which passes one isn't too long for the
 * other.
 */
const longestName = 50

export function worksheetRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/worksheets/:id', (c) => {
    const catalogue = Catalogue.ofCaller(c, db)
    return reply(c, describe(catalogue, catalogue.open(c.req.param('id')), languageOf(c)))
  })

  // Joins the stored row with what depends on the caller: the fields shown to them, their rights
  // and the system columns in their language, which follow the worksheet's own fields.
  // subWorksheetFlag comes from the section alone: null gives true, a section id such as "s1"
  // gives false.
  function describe(catalogue: Catalogue, worksheet: StoredWorksheet, language: AppLocale): Worksheet {
    const { id, applicationId, sectionId, name, icon, businessRules, switches } = worksheet
    return {
      id,
      applicationId,
      name,
      type: 'WORKSHEET',
      icon,
      components: [...catalogue.shownFieldsOf(worksheet), ...systemColumns(language)],
      views: listViews(db, worksheet),
      businessRules,
      worksheetPermission: catalogue.describeRightsIn(worksheet),
      functionSettings: { worksheetSwitchConfigs: switches },
      subWorksheetFlag: sectionId === null,
    }
  }

  routes.get('/worksheets/:id/function_switchs', (c) => {
    // The answer has the form of a list, yet it holds the one worksheet that was opened, hence the
    // fixed total of 1.
    const { id, switches } = new Catalogue(db, c.var.userId).open(c.req.param('id'))
    return reply(c, { records: [{ id, worksheetSwitchConfigs: switches }], total: 1 })
  })

  /** A new worksheet can be used at once: it has a field for the record's name and a view. */
  routes.post('/worksheets', async (c) => {
    const fields = await readJson(c)
    const { id: applicationId } = findOwnApplication(db, c.var.userId, fields.required('applicationId'))
    const names = newNames[languageOf(c)]
    // Read ahead of createOnce because the insert and the update after it both need them. The
    // fields aren't among them, so a second try leaves `components` as it is.
    const settings = {
      ...findPlace(db, applicationId, fields.text('sectionId')),
      name: fields.required('name', longestName),
      icon: fields.matching('icon', iconForm),
    }
    const id = createOnce(c, db, () => {
      const id = newId()
      db.insert('worksheets', {
        id,
        applicationId,
        ...settings,
        components: JSON.stringify([{ id: newId(), type: 'TEXT', name: names.title, titleFlag: true }]),
      })
      addView(db, id, { name: names.view })
      return id
    })
    // A second try after a lost answer may bring other settings.
    db.update('worksheets', id, settings)
    return done(c)
  })

  routes.put('/worksheets/:id', async (c) => {
    const { id } = new Catalogue(db, c.var.userId).openOwn(c.req.param('id'))
    const fields = await readJson(c)
    // The body replaces all three. One without `hide` stores false, so a hidden worksheet that is
    // sent back with just its name and icon is shown again.
    db.update('worksheets', id, {
      name: fields.required('name', longestName),
      icon: fields.matching('icon', iconForm),
      hide: fields.flag('hide') ?? false,
    })
    // Opened anew after the update, so that the answer holds the stored values and not those from
    // before.
    const catalogue = new Catalogue(db, c.var.userId)
    return reply(c, describe(catalogue, catalogue.open(id), languageOf(c)))
  })

  routes.post('/worksheets/:id/move', async (c) => {
    const worksheet = new Catalogue(db, c.var.userId).openOwn(c.req.param('id'))
    const sectionId = (await readJson(c)).text('sectionId')
    // It keeps its place in the section that it already stands in.
    if (sectionId !== worksheet.sectionId) {
      // The application is the worksheet's own and not one from the body, so the place is looked
      // for only there.
      db.update('worksheets', worksheet.id, findPlace(db, worksheet.applicationId, sectionId))
    }
    return done(c)
  })

  routes.delete('/worksheets/:id', (c) => {
    const catalogue = new Catalogue(db, c.var.userId)
    const worksheet = catalogue.openOwn(c.req.param('id'))
    // The worksheet and its row worksheets go together or not at all.
    db.transaction(() => {
      // The spread collects the whole list before the first DELETE runs, so catalogue.find still
      // meets every row that it looks up.
      for (const { id } of [worksheet, ...findRowWorksheets(worksheet, (id) => catalogue.find(id))]) {
        db.run('DELETE FROM worksheets WHERE id = ?', [id])
      }
    })
    return done(c)
  })

  return routes
}
