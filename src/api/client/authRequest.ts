import { explainByMessage } from './failures'
import { readerHeader } from './readerHeader'
import { RequestClient } from './requestClient'

/** For signing in and the steps before it. */
export const authRequest = new RequestClient({
  endpoint: 'endpoint.auth',
  header: readerHeader,
  explain: explainByMessage,
})
