/*
 * Sets up a client for the auth server that shares its token renewal with apiRequest.
 */
import { explainByMessage } from './failures'
import { readerHeader } from './readerHeader'
import { refreshAccessToken } from './refreshToken'
import { RequestClient } from './requestClient'
import { session } from './session'

/** For the signed-in user's own account. */
export const accountRequest = new RequestClient({
  endpoint: 'endpoint.auth',
  // A function, so each request reads language and tenant anew.
  header: () => ({ ...readerHeader(), 'x-tenant-id': session.tenantId() }),
  explain: explainByMessage,
  renewToken: refreshAccessToken,
})
