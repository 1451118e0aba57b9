import { explainByFields } from './failures'
import { languageHeader } from './languageHeader'
import { RequestClient } from './requestClient'

/** For what everybody who has a link may see and fill in. */
export const publicRequest = new RequestClient({
  endpoint: 'endpoint.default',
  header: languageHeader,
  isAnonymous: true,
  explain: explainByFields,
})
