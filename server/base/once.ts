import type { Context } from 'hono'
import type { SignedIn } from '../access/caller.ts'
import type { Database } from './database.ts'

/**
 * Makes something new and gives its id. A client that got no answer asks again with the same `idempotency-key`: it gets
 * what its first request made.
 */
export function createOnce(c: Context<SignedIn>, db: Database, create: () => string): string {
  const creationKey = c.req.header('idempotency-key')
  if (!creationKey) return db.transaction(create)
  const { userId } = c.var
  return db.transaction(() => {
    const known = db.get<{ createdId: string }>(
      'SELECT createdId FROM creations WHERE userId = ? AND path = ? AND creationKey = ?',
      [userId, c.req.path, creationKey],
    )
    if (known) return known.createdId
    const createdId = create()
    db.insert('creations', { userId, path: c.req.path, creationKey, createdId })
    return createdId
  })
}
