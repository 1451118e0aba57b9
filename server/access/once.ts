import type { Context } from 'hono'
import type { SignedIn } from './caller.ts'
import type { Database } from '../base/database.ts'

/**
 * Makes something new and gives its id. A client that got no answer asks again with the same `idempotency-key`: it gets
 * what its first request made.
 */
export function createOnce(c: Context<SignedIn>, db: Database, create: () => string): string {
  return db.transaction(() => {
    const known = findMade(c, db)
    if (known !== undefined) return known
    const createdId = create()
    keepMade(c, db, createdId)
    return createdId
  })
}

/** What an earlier request with the same key made. For work that waits for something, between these two. */
export function findMade(c: Context<SignedIn>, db: Database): string | undefined {
  const creationKey = c.req.header('idempotency-key')
  if (!creationKey) return undefined
  return db.get<{ createdId: string }>(
    'SELECT createdId FROM creations WHERE userId = ? AND path = ? AND creationKey = ?',
    [c.var.userId, c.req.path, creationKey],
  )?.createdId
}

export function keepMade(c: Context<SignedIn>, db: Database, createdId: string): void {
  const creationKey = c.req.header('idempotency-key')
  if (creationKey) db.insert('creations', { userId: c.var.userId, path: c.req.path, creationKey, createdId })
}
