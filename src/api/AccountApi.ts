import { accountRequest } from './client/accountRequest'
import { apiRequest } from './client/apiRequest'
import { account, Service } from './service'
import type { VerificationForm } from './types/auth'
import type { Account } from './types/users'

/** The signed-in person's account. */
export class AccountApi extends Service {
  getUser = () => accountRequest.get<Account>(account`/account`)
  changePassWord = (body: object) => accountRequest.post(account`/account/password`, body)
  cancellation = (body: VerificationForm) => accountRequest.post(account`/account/cancellation`, body)

  captchaApply = (body: object) => apiRequest.post(account`/api/auth/otp/apply`, body)
  captchaVerify = (body: object) => apiRequest.post(account`/api/auth/otp/verify`, body)
  changePhone = (body: object) => apiRequest.post(account`/account/phone`, body)
  changeEmail = (body: object) => accountRequest.post(account`/account/email`, body)
  accountBind = (body: object) => accountRequest.post(account`/account/bind`, body)
  bindAccount = (body: object) => accountRequest.put(account`/account/bind`, body)
  unbindAccount = (body: object) => accountRequest.put(account`/accounts/unbind`, body)
}
