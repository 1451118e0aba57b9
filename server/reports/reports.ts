/*
 * Gives signed-in members the charts of a worksheet and the computed data of a single chart. The
 * list comes straight from the stored rows, after the catalogue has opened the worksheet for the
 * caller. Data takes a longer way: the chart is read, checked against its custom page if it has
 * one, and computed through a desk opened for the caller.
 */
import { Hono, type Context } from 'hono'
import type { ReportModel } from '../../src/core/charts/reportModel.ts'
import type { SignedIn } from '../access/caller.ts'
import { Refusal } from '../base/refusal.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { openDesk } from '../records/desk.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { openCustomPage } from './customPages.ts'
import { computeReportData } from './reportData.ts'
import { listReports, readReport } from './stored.ts'

export function reportRoutes(platform: Platform) {
  const { db } = platform
  const routes = new Hono<SignedIn>()

  /** The charts on a worksheet's statistics page. */
  routes.get('/worksheets/:id/reports', (c) => {
    const { id } = new Catalogue(db, c.var.userId).open(c.req.param('id'))
    const records = listReports(db, id)
    return reply(c, { records, total: records.length })
  })

  routes.post('/reports/:id/get_data', (c) => {
    const report = readReport(db, c.req.param('id'))
    if (!report) throw new Refusal(404, 'notFound')
    // The page's blocks decide whether a chart belongs to it: a row whose id is in none of them
    // gets the same 404 as an unknown id.
    if (report.customPageId) {
      const { blocks } = openCustomPage(db, c.var.userId, report.customPageId)
      if (!blocks.some(({ reportId }) => reportId === report.id)) throw new Refusal(404, 'notFound')
    }
    const desk = openReportDesk(c, report)
    return reply(c, desk ? computeReportData(desk, report) : { map: null, valueMap: null, report })
  })

  /** On a custom page, a chart whose worksheet is out of reach doesn't keep its neighbours from being shown. */
  function openReportDesk(c: Context<SignedIn>, { worksheetId, customPageId }: ReportModel) {
    const catalogue = new Catalogue(db, c.var.userId)
    const worksheet = catalogue.find(worksheetId)
    const isOutOfReach = !worksheet || !catalogue.sees(worksheet)
    // Undefined comes back only for a chart with a customPageId, and the route then answers with
    // null maps.
    return customPageId && isOutOfReach ? undefined : openDesk(c, platform, worksheetId, catalogue)
  }

  return routes
}
