import type { TokenAnswer } from '../types/users'

export interface TokenRecord {
  accessToken: string
  refreshToken: string
}

/** What requests need to know of the signed-in user. */
export interface Session {
  token(): TokenRecord | null
  /** Reads the token anew, for another window of the app may have replaced it. */
  latestToken(): TokenRecord | null
  saveToken(answer: TokenAnswer): TokenRecord
  /** The organization that a request is about; empty when none is known. */
  tenantId(): string
  logout(): void
}

export const session: Session = {
  token: () => null,
  latestToken: () => null,
  saveToken: ({ access_token, refresh_token }) => ({
    accessToken: access_token,
    refreshToken: refresh_token,
  }),
  tenantId: () => '',
  logout() {},
}

/** The login state lies above the request clients, so it hands itself down when the app starts. */
export function provideSession(own: Session) {
  Object.assign(session, own)
}
