import type { Context } from 'hono'
import type { Department } from '../../src/api/types/organizations.ts'
import type { AppLocale } from '../../src/core/context.ts'
import type { SignedIn } from '../access/caller.ts'
import type { Database } from '../base/database.ts'
import { languageOf } from '../base/language.ts'
import { departmentTree } from '../organizations/departments.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import type { WorksheetRights } from '../worksheets/rights.ts'
import type { StoredWorksheet } from '../worksheets/stored.ts'
import { RecordPresenter } from './presenter.ts'

/** What lies ready for the work on one worksheet's records in one request. */
export interface RecordDesk {
  platform: Platform
  db: Database
  catalogue: Catalogue
  worksheet: StoredWorksheet
  rights: WorksheetRights
  presenter: RecordPresenter
  locale: AppLocale
  departments(): Department
  /** The same for another worksheet. */
  turnTo(worksheet: StoredWorksheet): RecordDesk
  /** The same without the caller's limits, for what the platform calculates by itself. */
  withoutLimits(): RecordDesk
}

export function openDesk(c: Context<SignedIn>, platform: Platform, worksheetId: string): RecordDesk {
  const catalogue = new Catalogue(platform.db, c.var.userId)
  const worksheet = catalogue.open(worksheetId)
  return layOut(c, platform, catalogue, worksheet, catalogue.organizationOf(worksheet))
}

function layOut(
  c: Context,
  platform: Platform,
  catalogue: Catalogue,
  worksheet: StoredWorksheet,
  organizationId: string,
): RecordDesk {
  const { db } = platform
  return {
    platform,
    db,
    catalogue,
    worksheet,
    rights: catalogue.rightsIn(worksheet) ?? {},
    presenter: new RecordPresenter(c, db, catalogue, organizationId),
    locale: languageOf(c).toLowerCase() as AppLocale,
    departments: () => departmentTree(db, organizationId),
    turnTo: (other) => layOut(c, platform, catalogue, other, organizationId),
    withoutLimits: () => layOut(c, platform, catalogue.withoutLimits(), worksheet, organizationId),
  }
}
