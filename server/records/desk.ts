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
}

export function openDesk(c: Context<SignedIn>, platform: Platform, worksheetId: string): RecordDesk {
  const { db } = platform
  const catalogue = new Catalogue(db, c.var.userId)
  const worksheet = catalogue.open(worksheetId)
  const organizationId = catalogue.organizationOf(worksheet)
  return {
    platform,
    db,
    catalogue,
    worksheet,
    rights: catalogue.rightsIn(worksheet) ?? {},
    presenter: new RecordPresenter(c, db, catalogue, organizationId),
    locale: languageOf(c).toLowerCase() as AppLocale,
    departments: () => departmentTree(db, organizationId),
  }
}
