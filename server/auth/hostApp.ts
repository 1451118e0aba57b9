import { newSecret } from '../base/ids.ts'
import type { Platform } from '../platform.ts'

const lifetime = 60 * 1000
const type = 'HOST_APP'

/** What the host app gets for its signed-in user and hands to our client, which signs in with it. */
export function issueHostAppCode({ db, now }: Platform, userId: string): string {
  const code = newSecret()
  db.run('DELETE FROM oneTimeCodes WHERE address = ? AND type = ?', [userId, type])
  db.insert('oneTimeCodes', { address: userId, type, code, expiresAt: now().getTime() + lifetime })
  return code
}

/** Whose code it is. It works once. */
export function takeHostAppCode({ db, now }: Platform, code: string): string | undefined {
  return db.get<{ userId: string }>(
    'DELETE FROM oneTimeCodes WHERE type = ? AND code = ? AND expiresAt > ? RETURNING address AS userId',
    [type, code, now().getTime()],
  )?.userId
}
