import { Hono } from 'hono'
import type { Section, SectionItem } from '../../src/api/types/worksheets.ts'
import type { SignedIn } from '../access/caller.ts'
import { findApplication } from '../applications/visible.ts'
import { readPaging, takePage } from '../base/paging.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from './catalogue.ts'

type ItemRow = Pick<SectionItem, 'id' | 'applicationId' | 'name' | 'icon'> & {
  sectionId: string
  hide: number
}

const items =
  'SELECT id, applicationId, sectionId, name, icon, hide FROM worksheets WHERE sectionId IS NOT NULL'

/** What an application holds, as its page lists it. */
export function contentRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/applications/:id/sections', (c) => {
    const { id, applicationPermission } = findApplication(db, c.var.userId, c.req.param('id'))
    const hidden = applicationPermission.adminFlag ? '' : 'AND hideFlag = 0'
    const sections = db.all<Omit<Section, 'worksheets'>>(
      `SELECT id, name, defaultFlag, hideFlag FROM sections WHERE applicationId = ? ${hidden} ORDER BY position`,
      [id],
    )
    const entries = listItems(c.var.userId, 'applicationId = ?', [id])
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
    const isInSight = app.applicationPermission.adminFlag
      ? ''
      : 'AND sectionId IN (SELECT id FROM sections WHERE hideFlag = 0)'
    const search = c.req.query('search')?.trim().toLowerCase() ?? ''
    const filter = `applicationId = ? AND instr(lower(name), ?) ${isInSight}`
    const { records, total } = takePage(listItems(c.var.userId, filter, [app.id, search]), readPaging(c))
    return reply(c, { records: records.map(toItem), total })
  })

  function listItems(userId: string, filter: string, values: string[]): ItemRow[] {
    const catalogue = new Catalogue(db, userId)
    return db
      .all<ItemRow>(`${items} AND ${filter} ORDER BY position, rowid`, values)
      .filter((item) => catalogue.rightsIn(item))
  }

  return routes
}

function toItem({ id, applicationId, name, icon, hide }: ItemRow): SectionItem {
  return { id, applicationId, name, icon, type: 'WORKSHEET', hide: Boolean(hide), hideFlag: Boolean(hide) }
}
