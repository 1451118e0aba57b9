import type { TokenAnswer } from '../../src/api/types/users.ts'
import { digest, newId, newSecret } from '../base/ids.ts'
import type { Platform } from '../platform.ts'

const accessLifetime = 2 * 60 * 60 * 1000

export interface Session {
  id: string
  userId: string
  refreshToken: string
}

export type RefreshFailure = 'Offline user session not found' | 'Invalid refresh token'

/** A sign-in on one device. Each refresh replaces both of its tokens. */
export function openSession(platform: Platform, userId: string): TokenAnswer {
  const id = newId()
  const { row, answer } = newTokens(platform, id)
  platform.db.insert('sessions', { id, userId, ...row })
  return answer
}

export function refreshSession(platform: Platform, refreshToken: string): TokenAnswer | RefreshFailure {
  const id = refreshToken.split('.')[0] ?? ''
  const session = platform.db.get<Session>('SELECT * FROM sessions WHERE id = ?', [id])
  if (!session) return 'Offline user session not found'
  if (session.refreshToken !== digest(refreshToken)) return 'Invalid refresh token'
  const { row, answer } = newTokens(platform, id)
  platform.db.run('UPDATE sessions SET accessToken = ?, accessExpiresAt = ?, refreshToken = ? WHERE id = ?', [
    row.accessToken,
    row.accessExpiresAt,
    row.refreshToken,
    id,
  ])
  return answer
}

/** Signs a user out everywhere, except where they are right now. */
export function closeSessions({ db }: Platform, userId: string, current = ''): void {
  db.run('DELETE FROM sessions WHERE userId = ? AND id <> ?', [userId, current])
}

/** What an access token stands for, as long as it lives. */
export function findSession({ db, now }: Platform, accessToken: string): Session | undefined {
  return db.get<Session>('SELECT * FROM sessions WHERE accessToken = ? AND accessExpiresAt > ?', [
    digest(accessToken),
    now().getTime(),
  ])
}

function newTokens({ now }: Platform, sessionId: string) {
  const accessToken = newSecret()
  const refreshToken = `${sessionId}.${newSecret()}`
  return {
    row: {
      accessToken: digest(accessToken),
      accessExpiresAt: now().getTime() + accessLifetime,
      refreshToken: digest(refreshToken),
    },
    answer: {
      access_token: accessToken,
      refresh_token: refreshToken,
      token_type: 'Bearer',
      expires_in: accessLifetime / 1000,
      scope: 'openid offline_access',
    },
  }
}
