/*
 * Sends the requests about the signed-in person's own account: reading it, its password, codes,
 * phone and mail address, and bound logins. Each method sends one request and hands back its
 * promise. The captcha pair and changePhone go through apiRequest, the others through
 * accountRequest.
 */
import { accountRequest } from './client/accountRequest'
import { apiRequest } from './client/apiRequest'
import type { RequestOptions } from './client/requestClient'
import { account, onceFor, Service } from './service'
import type { VerificationForm } from './types/auth'
import type { Account } from './types/users'

/** The signed-in person's account. */
export class AccountApi extends Service {
  getUser = () => accountRequest.get<Account>(account`/account`)
  changePassWord = (body: object, key: string) =>
    accountRequest.post(account`/account/password`, body, onceFor(key))
  cancellation = (body: VerificationForm, key: string) =>
    accountRequest.post(account`/account/cancellation`, body, onceFor(key))

  /** As in AuthApi, for the user's own address: an expired token, which would make them a stranger, is renewed. */
  applyVerificationCode = (body: VerificationForm, options?: RequestOptions) =>
    accountRequest.post('/api/auth/otp/apply', body, options)
  checkVerificationCode = (body: VerificationForm, key: string) =>
    accountRequest.post<boolean>('/api/auth/otp/verify', body, onceFor(key))

  /**
   * Not interchangeable with applyVerificationCode, although the path reads the same: this one
   * passes through the `account` tag and the other client, and takes no options.
   */
  captchaApply = (body: object) => apiRequest.post(account`/api/auth/otp/apply`, body)
  captchaVerify = (body: object) => apiRequest.post(account`/api/auth/otp/verify`, body)
  changePhone = (body: object) => apiRequest.post(account`/account/phone`, body)
  changeEmail = (body: object) => accountRequest.post(account`/account/email`, body)
  accountBind = (body: object) => accountRequest.post(account`/account/bind`, body)
  /**
   * Shares its path with accountBind. Only PUT instead of POST tells the two apart.
   */
  bindAccount = (body: object) => accountRequest.put(account`/account/bind`, body)
  unbindAccount = (body: object) => accountRequest.put(account`/accounts/unbind`, body)
}
