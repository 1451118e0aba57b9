import { authRequest } from './client/authRequest'
import { asForm, Service } from './service'
import type { TokenForm, VerificationForm } from './types/auth'
import type { TokenAnswer } from './types/users'

/** Signing in, and what a person without a sign-in may do. The token endpoint answers without the usual envelope. */
export class AuthApi extends Service {
  login = (form: TokenForm) =>
    authRequest.request<TokenAnswer>({ ...asForm, url: '/oauth2/v1/token', data: form, method: 'POST' })
  loginWeChat = this.login
  refreshToken = this.login
  optLogin = (form: object) => authRequest.post('/api/auth/login/otp', form, asForm)

  register = (body: object) => authRequest.post('/api/auth/register', body)
  resetPassword = (body: object) => authRequest.post('/api/auth/reset_password', body)

  applyVerificationCode = (body: VerificationForm) => authRequest.post('/api/auth/otp/apply', body)
  /** True when the code is right. */
  checkVerificationCode = (body: VerificationForm) => authRequest.post<boolean>('/api/auth/otp/verify', body)
}
