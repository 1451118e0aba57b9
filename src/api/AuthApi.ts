import { authRequest } from './client/authRequest'
import type { RequestOptions } from './client/requestClient'
import { asForm, onceFor, Service } from './service'
import type { TokenForm, VerificationForm } from './types/auth'
import type { TokenAnswer } from './types/users'

const tokenRequest = { ...asForm, url: '/oauth2/v1/token', method: 'POST' } as const

/** Signing in, and what a person without a sign-in may do. The token endpoint answers without the usual envelope. */
export class AuthApi extends Service {
  login = (form: TokenForm, key = '') =>
    authRequest.request<TokenAnswer>({
      ...tokenRequest,
      header: { ...asForm.header, ...(key && onceFor(key).header) },
      data: form,
    })
  loginWeChat = this.login
  /** What a refused renewal means to the user is for the caller to say. */
  refreshToken = (form: TokenForm) =>
    authRequest.request<TokenAnswer>({ ...tokenRequest, data: form, ownWords: [400, 401] })
  optLogin = (form: object) => authRequest.post('/api/auth/login/otp', form, asForm)

  register = (body: object, key: string) => authRequest.post('/api/auth/register', body, onceFor(key))
  resetPassword = (body: object, key: string) =>
    authRequest.post('/api/auth/reset_password', body, onceFor(key))

  applyVerificationCode = (body: VerificationForm, options?: RequestOptions) =>
    authRequest.post('/api/auth/otp/apply', body, options)
  /** True when the code is right. */
  checkVerificationCode = (body: VerificationForm, key: string) =>
    authRequest.post<boolean>('/api/auth/otp/verify', body, onceFor(key))
}
