/*
 * Keeps the password a user has at the time of a request for ten minutes, in the table of one-time
 * codes and tied to that request. A repeat of the request can then still be proved with it, though
 * the account may hold a new one by then.
 */
import type { Platform } from '../platform.ts'
import type { User } from '../users/accounts.ts'
import { codeLifetime } from './oneTimeCodes.ts'
import { isPassword } from '../users/passwords.ts'

const type = 'FORMER_PASSWORD'

/** A password that is changed by its owner still proves them to the server, should the same request come again. */
export function keepFormerPassword({ db, now }: Platform, { id, password }: User, request: string): void {
  const time = now().getTime()
  db.run('DELETE FROM oneTimeCodes WHERE address = ? AND type = ? AND (usedBy <> ? OR expiresAt <= ?)', [
    id,
    type,
    request,
    time,
  ])
  // A row that is left belongs to the same request. It stays, since on a repeat the user may
  // already hold the new password.
  if (db.count('SELECT code FROM oneTimeCodes WHERE address = ? AND type = ?', [id, type])) return
  db.insert('oneTimeCodes', {
    address: id,
    type,
    code: password,
    usedBy: request,
    expiresAt: time + codeLifetime,
  })
}

export function isFormerPassword(
  { db, now }: Platform,
  { id }: User,
  password: string,
  request: string,
): boolean {
  const former = db.get<{ code: string }>(
    'SELECT code FROM oneTimeCodes WHERE address = ? AND type = ? AND usedBy = ? AND expiresAt > ?',
    [id, type, request, now().getTime()],
  )
  return isPassword(password, former?.code ?? null)
}
