import { explainByFields } from './failures'
import { readerHeader } from './readerHeader'
import { RequestClient } from './requestClient'

/** For what everybody who has a link may see and fill in. */
export const publicRequest = new RequestClient({
  endpoint: 'endpoint.default',
  header: readerHeader,
  isAnonymous: true,
  explain: explainByFields,
})
