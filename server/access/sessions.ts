import type { TokenAnswer } from '../../src/api/types/users.ts'
import { digest, newId, newSecret } from '../base/ids.ts'
import type { Platform } from '../platform.ts'

const minute = 60 * 1000
const accessLifetime = 2 * 60 * minute
/** Whoever doesn't open the app for so long signs in again. */
const refreshLifetime = 30 * 24 * 60 * minute
/** A renewal can be asked for again: its answer may be lost, and two windows may ask at once. */
const secondChance = minute

export interface Session {
  id: string
  userId: string
}

export type RefreshFailure = 'Offline user session not found' | 'Invalid refresh token'

/** A sign-in on one device. */
export function openSession(platform: Platform, userId: string): TokenAnswer {
  const id = newId()
  platform.db.insert('sessions', { id, userId })
  return issueTokens(platform, id)
}

/** Each renewal gives two new tokens in place of the old ones. */
export function refreshSession(platform: Platform, refreshToken: string): TokenAnswer | RefreshFailure {
  const { db, now } = platform
  const time = now().getTime()
  const id = refreshToken.split('.')[0] ?? ''
  if (!db.count('SELECT id FROM sessions WHERE id = ?', [id])) return 'Offline user session not found'

  const isValid = db.run(
    `UPDATE sessionTokens SET accessExpiresAt = 0, refreshExpiresAt = MIN(refreshExpiresAt, ?)
     WHERE sessionId = ? AND refreshToken = ? AND refreshExpiresAt > ?`,
    [time + secondChance, id, digest(refreshToken), time],
  )
  if (!isValid) return 'Invalid refresh token'
  db.run('DELETE FROM sessionTokens WHERE sessionId = ? AND refreshExpiresAt <= ?', [id, time])
  return issueTokens(platform, id)
}

/** Signs a user out everywhere, except where they are right now. */
export function closeSessions({ db }: Platform, userId: string, current = ''): void {
  db.run('DELETE FROM sessions WHERE userId = ? AND id <> ?', [userId, current])
}

/** Leaves a session just enough time for what its device has begun. */
export function endSessionSoon({ db, now }: Platform, id: string): void {
  const end = now().getTime() + minute
  db.run('UPDATE sessionTokens SET accessExpiresAt = ?, refreshExpiresAt = 0 WHERE sessionId = ?', [end, id])
}

/** What an access token stands for, as long as it lives. */
export function findSession({ db, now }: Platform, accessToken: string): Session | undefined {
  return db.get<Session>(
    `SELECT id, userId FROM sessions JOIN sessionTokens ON sessionId = id
     WHERE accessToken = ? AND accessExpiresAt > ?`,
    [digest(accessToken), now().getTime()],
  )
}

function issueTokens({ db, now }: Platform, sessionId: string): TokenAnswer {
  const accessToken = newSecret()
  const refreshToken = `${sessionId}.${newSecret()}`
  const time = now().getTime()
  db.insert('sessionTokens', {
    sessionId,
    accessToken: digest(accessToken),
    accessExpiresAt: time + accessLifetime,
    refreshToken: digest(refreshToken),
    refreshExpiresAt: time + refreshLifetime,
  })
  return {
    access_token: accessToken,
    refresh_token: refreshToken,
    token_type: 'Bearer',
    expires_in: accessLifetime / 1000,
    scope: 'openid offline_access',
  }
}
