/*
 * Sets up a client for the default server that explains refusals by field errors first.
 */
import { explainByFields } from './failures'
import { readerHeader } from './readerHeader'
import { refreshAccessToken } from './refreshToken'
import { RequestClient } from './requestClient'
import { session } from './session'

/** For everything that belongs to an organization. */
export const apiRequest = new RequestClient({
  endpoint: 'endpoint.default',
  // Runs only for our own servers, so foreign ones get no tenant id.
  header: () => ({ ...readerHeader(), 'x-tenant-id': session.tenantId() }),
  explain: explainByFields,
  renewToken: refreshAccessToken,
})
