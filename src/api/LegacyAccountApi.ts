import { accountRequest } from './client/accountRequest'
import { account, asForm, onceFor, pathsUnder, Service } from './service'

const root = pathsUnder('')

/** An older account service. The app still changes phone numbers and e-mail addresses through it. */
export class LegacyAccountApi extends Service {
  changePhone = (body: object, key: string) =>
    accountRequest.post(account`/account/phone`, body, onceFor(key))
  changeEmail = (body: object, key: string) =>
    accountRequest.post(account`/account/email`, body, onceFor(key))

  login = (body: object) => accountRequest.post('/auth/token', body)
  mockLogin = (fields: object) => accountRequest.post('/token', fields, asForm)
  captchaApply = (body: object) => accountRequest.post('/captcha/apply', body)
  captchaVerify = (body: object) => accountRequest.post('/captcha/verify', body)
  userRegisters = (body: object) => accountRequest.post('/accounts/register', body)
  verifyRegister = (query: object) => accountRequest.get('/accounts/verify_register', query)
  forgotPassWord = (body: object) => accountRequest.post('/accounts/forgot_password', body)
  changePassWord = (body: object) => accountRequest.post(account`/accounts/password`, body)
  getUser = () => accountRequest.get('/accounts')
  changeUser = (body: object) => accountRequest.put('/accounts', body)
  bindAccount = (body: object) => accountRequest.put(account`/account/bind`, body)
  unbindAccount = (body: object) => accountRequest.put(account`/accounts/unbind`, body)
  bindThirdUser = (body: object) => accountRequest.put('/accounts/bind', body)
  unBindThirdUser = (body: object) => accountRequest.put('/accounts/unbind', body)
  refresh_token = (body: object) => accountRequest.put(account`/auth/refresh_token`, body)
  oauthRender = (source: string) => accountRequest.put(root`/oauth/render/${source}`)
}
