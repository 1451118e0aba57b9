import { explainByFields } from './failures'
import { languageHeader } from './languageHeader'
import { refreshAccessToken } from './refreshToken'
import { RequestClient } from './requestClient'
import { session } from './session'

/** For everything that belongs to an organization. */
export const apiRequest = new RequestClient({
  endpoint: 'endpoint.default',
  header: () => ({ ...languageHeader(), 'x-tenant-id': session.tenantId() }),
  explain: explainByFields,
  renewToken: refreshAccessToken,
})
