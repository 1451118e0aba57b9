import { explainByMessage } from './failures'
import { languageHeader } from './languageHeader'
import { RequestClient } from './requestClient'

/** For signing in and the steps before it. */
export const authRequest = new RequestClient({
  endpoint: 'endpoint.auth',
  header: languageHeader,
  explain: explainByMessage,
})
