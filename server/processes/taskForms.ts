import { Hono, type Context } from 'hono'
import { createMiddleware } from 'hono/factory'
import type { SignedIn } from '../access/caller.ts'
import type { Platform } from '../platform.ts'
import { Catalogue } from '../worksheets/catalogue.ts'
import { findPartIn } from './part.ts'
import { reachOf } from './record.ts'

/**
 * The form of a task asks for its worksheet and for its record's rows as any form does. It gets them, also where a role or
 * the application's list keeps the worksheet back.
 */
export function taskFormRoutes({ db }: Platform) {
  const grant = (find: (c: Context<SignedIn>) => { recordId?: string } | undefined) =>
    createMiddleware<SignedIn>(async (c, next) => {
      const [id, asked] = [c.req.param('id') ?? '', find(c)]
      const own = Catalogue.toRead(db, c.var.userId)
      const part = asked && !own.opens(id) && findPartIn(db, c.var.userId, id, asked.recordId)
      if (part) c.set('granted', reachOf(own, part))
      await next()
    })

  return new Hono<SignedIn>()
    .get(
      '/worksheets/:id',
      grant(() => ({})),
    )
    .get(
      '/worksheets/:id/components/:componentId/get_reference_records',
      grant(({ req }) => {
        const { recordId, relatedRecordFlag } = req.query()
        return recordId && relatedRecordFlag === 'true' ? { recordId } : undefined
      }),
    )
}
