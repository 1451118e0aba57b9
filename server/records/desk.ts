import type { Context } from 'hono'
import type { AppLocale, CoreContext } from '../../src/core/context.ts'
import type { Component } from '../../src/core/fields/types.ts'
import { decimalSignOf } from '../../src/core/numbers.ts'
import type { SignedIn } from '../access/caller.ts'
import type { Database } from '../base/database.ts'
import { languageOf } from '../base/language.ts'
import { timeZoneOf } from '../base/timeZone.ts'
import { Refusal } from '../base/refusal.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import type { WorksheetRights } from '../worksheets/rights.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import { RecordPresenter } from './finding/presenter.ts'
import { translateFor } from './translate.ts'

/** What lies ready for the work on one worksheet's records in one request. */
export interface RecordDesk {
  platform: Platform
  db: Database
  catalogue: Catalogue
  worksheet: StoredWorksheet
  /** Whose people and departments the records name. */
  organizationId: string
  rights: WorksheetRights
  presenter: RecordPresenter
  locale: AppLocale
  /** What the calculation that server and phone share asks for. */
  context: CoreContext
  /** The desk of another worksheet within reach. */
  turnTo(worksheetId: string | undefined): RecordDesk
  /** A field that the caller names, if they may read it. */
  findField(id: string | undefined): Component
  /** What a field leads to, as far as it is shown there. */
  follow(field: Component): RecordDesk
  /** This desk as the caller's role opens it, without what a task grants. Visitors have none. */
  byRole(): RecordDesk
  /** This desk without the caller's limits, for what the platform calculates by itself. */
  withoutLimits(): RecordDesk
}

export function openDesk(
  c: Context<SignedIn>,
  platform: Platform,
  worksheetId: string,
  ownCatalogue = new Catalogue(platform.db, c.var.userId),
): RecordDesk {
  const { db } = platform
  const ownWorksheet = ownCatalogue.open(worksheetId)
  const organizationId = ownCatalogue.organizationOf(ownWorksheet)
  const locale = languageOf(c)

  const context: CoreContext = {
    locale,
    translate: translateFor(locale),
    decimalSign: decimalSignOf(locale),
    now: () => platform.now(),
    timeZone: timeZoneOf(c),
  }

  const layOut = (catalogue: Catalogue, worksheet: StoredWorksheet): RecordDesk => ({
    platform,
    db,
    catalogue,
    worksheet,
    organizationId,
    rights: catalogue.rightsIn(worksheet),
    presenter: new RecordPresenter(c, db, catalogue, organizationId, context),
    locale,
    context,
    turnTo: (id = '') => layOut(catalogue, catalogue.follow(id)),
    findField(id) {
      const field = catalogue.fieldsOf(worksheet).find((own) => own.readable && own.id === id)
      if (!field) throw new Refusal(404, 'notFound')
      return field
    },
    follow(field) {
      const behind = catalogue.behind(field)
      return layOut(behind, behind.follow(field.referenceWorksheetId ?? ''))
    },
    byRole: () => layOut(catalogue.author ? new Catalogue(db, catalogue.userId) : catalogue, worksheet),
    withoutLimits: () => layOut(catalogue.withoutLimits(), worksheet),
  })
  return layOut(ownCatalogue, ownWorksheet)
}
