/*
 * Serves a custom page as its reader may see it. `openCustomPage` decides whether the page is
 * there for them and takes out hidden blocks, then the route marks the lists of records whose
 * worksheet or view is out of their reach. A page that is missing and one that is kept from the
 * reader are refused with the same 404.
 */
import { Hono } from 'hono'
import type { CustomPage, CustomPageBlock } from '../../src/api/types/reports.ts'
import type { SignedIn } from '../access/caller.ts'
import { findApplication } from '../applications/visible.ts'
import type { Database } from '../base/database.ts'
import { Refusal } from '../base/refusal.ts'
import { reply } from '../base/reply.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { findView } from '../worksheets/views.ts'

/**
 * A page joined with its section: `hide` is its own, `hideFlag` comes from the section.
 * `components` holds the blocks as JSON.
 */
interface Row {
  id: string
  applicationId: string
  name: string
  hide: number
  hideFlag: number
  components: string
}

export function customPageRoutes({ db }: Platform) {
  const routes = new Hono<SignedIn>()

  routes.get('/custom_pages/:id', (c) => {
    const { userId } = c.var
    const { name, blocks } = openCustomPage(db, userId, c.req.param('id'))
    const catalogue = new Catalogue(db, userId)
    return reply(c, {
      name,
      entityName: name,
      components: blocks.map((block) => (block.type === 'VIEW' ? { ...block, ...findGaps(block) } : block)),
    } satisfies CustomPage)

    /** What the reader can't see is as good as deleted. */
    function findGaps({ worksheetId, viewId }: CustomPageBlock) {
      // A worksheet out of reach sets both flags, and its views aren't looked up at all.
      const worksheet = catalogue.find(worksheetId)
      const isInReach = worksheet && catalogue.sees(worksheet)
      return {
        worksheetDeletedFlag: !isInReach,
        viewDeletedFlag: !isInReach || !findView(db, worksheet, viewId),
      }
    }
  })

  return routes
}

/** A page that the caller names, with the blocks that it shows. Hidden pages are there for administrators only. */
export function openCustomPage(db: Database, userId: string, id: string) {
  // The join needs the section, so a page whose section is gone isn't found either.
  const page = db.get<Row>(
    `SELECT customPages.*, hideFlag FROM customPages JOIN sections ON sections.id = sectionId
     WHERE customPages.id = ?`,
    [id],
  )
  if (!page) throw new Refusal(404, 'notFound')
  const { applicationPermission } = findApplication(db, userId, page.applicationId)
  // Either one is enough: a page with `hide` 0 in a section with `hideFlag` 1 is hidden.
  const isHidden = page.hide || page.hideFlag
  const isInSight = !isHidden || applicationPermission.adminFlag
  // Administrators get past the hiding, but the catalogue has to let them see the page too.
  if (!isInSight || !new Catalogue(db, userId).sees(page)) throw new Refusal(404, 'notFound')
  const blocks: CustomPageBlock[] = JSON.parse(page.components)
  // Hidden blocks are left out for administrators as well.
  return { id, name: page.name, blocks: blocks.filter(({ hideFlag }) => !hideFlag) }
}
