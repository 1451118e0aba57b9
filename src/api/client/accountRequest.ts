import { explainByMessage } from './failures'
import { refreshAccessToken } from './refreshToken'
import { RequestClient } from './requestClient'
import { session } from './session'

/** For the signed-in user's own account. */
export const accountRequest = new RequestClient({
  endpoint: 'endpoint.auth',
  header: () => ({ 'accept-language': 'zh-CN,zh;q=0.9,ar;q=0.8', 'x-tenant-id': session.tenantId() }),
  explain: explainByMessage,
  renewToken: refreshAccessToken,
})
