/*
 * Answers two read requests about an application's worksheets and custom pages: one groups them by
 * section, the other gives a flat list with search and paging. Both look up the application for
 * the caller first, then share one listing that merges the two tables in SQL and drops what the
 * caller's rights don't let them see.
 */
import { Hono } from 'hono'
import type { Application } from '../../src/api/types/applications.ts'
import type { Section, SectionItem } from '../../src/api/types/worksheets.ts'
import type { SignedIn } from '../access/caller.ts'
import { findApplication } from '../applications/visible.ts'
import { readPaging, takePage } from '../base/paging.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from './catalogue.ts'

type ItemRow = Pick<SectionItem, 'id' | 'applicationId' | 'name' | 'icon'> & {
  sectionId: string
  type: SectionItem['type']
  hide: number
}

/**
 * Both halves of the union need the same columns in the same order. The rowid gets a name here
 * because the outer query can't reach it otherwise.
 */
const columns = 'id, applicationId, sectionId, name, icon, hide, position, rowid AS age'

const items = `SELECT * FROM (
  SELECT 'WORKSHEET' AS type, ${columns} FROM worksheets WHERE sectionId IS NOT NULL
  UNION ALL SELECT 'PAGE' AS type, ${columns} FROM customPages
)`

/** What an application holds, as its page lists it. */
export function contentRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/applications/:id/sections', (c) => {
    const app = findApplication(db, c.var.userId, c.req.param('id'))
    const hidden = app.applicationPermission.adminFlag ? '' : 'AND hideFlag = 0'
    const sections = db.all<Omit<Section, 'worksheets'>>(
      `SELECT id, name, defaultFlag, hideFlag FROM sections WHERE applicationId = ? ${hidden} ORDER BY position`,
      [app.id],
    )
    // Read once for all sections. An item whose section was left out above appears nowhere, and a
    // section without items keeps an empty list.
    const entries = listItems(c.var.userId, app)
    const records = sections.map((section) => ({
      ...section,
      defaultFlag: Boolean(section.defaultFlag),
      hideFlag: Boolean(section.hideFlag),
      worksheets: entries.filter(({ sectionId }) => sectionId === section.id).map(toItem),
    }))
    return reply(c, { records, total: records.length })
  })

  routes.get('/worksheets', (c) => {
    const app = findApplication(db, c.var.userId, c.req.query('applicationId') ?? '')
    const found = listItems(c.var.userId, app, c.req.query('search'))
    // Pages are cut after the rights are applied, so the total counts only what the caller may
    // see.
    const { records, total } = takePage(found, readPaging(c))
    return reply(c, { records: records.map(toItem), total })
  })

  function listItems(userId: string, app: Application, search = ''): ItemRow[] {
    const catalogue = new Catalogue(db, userId)
    const isInSight = app.applicationPermission.adminFlag
      ? ''
      : 'AND hide = 0 AND sectionId IN (SELECT id FROM sections WHERE hideFlag = 0)'
    // At equal positions, 'WORKSHEET' sorts before 'PAGE', then the lower rowid comes first.
    return db
      .all<ItemRow>(
        `${items} WHERE applicationId = ? AND instr(fold(name), fold(?)) ${isInSight}
         ORDER BY position, type DESC, age`,
        [app.id, search],
      )
      .filter((item) => catalogue.sees(item))
  }

  return routes
}

function toItem({ id, applicationId, name, icon, type, hide }: ItemRow): SectionItem {
  return { id, applicationId, name, icon, type, hide: Boolean(hide), hideFlag: Boolean(hide) }
}
