import { explainByMessage } from './failures'
import { languageHeader } from './languageHeader'
import { refreshAccessToken } from './refreshToken'
import { RequestClient } from './requestClient'
import { session } from './session'

/** For the signed-in user's own account. */
export const accountRequest = new RequestClient({
  endpoint: 'endpoint.auth',
  header: () => ({ ...languageHeader(), 'x-tenant-id': session.tenantId() }),
  explain: explainByMessage,
  renewToken: refreshAccessToken,
})
