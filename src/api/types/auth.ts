/** What the token endpoint takes, by kind of sign-in. Every form carries the `client_id`. */
export type TokenForm = { client_id: string } & (
  | { grant_type: 'password'; login_method: 'username'; username: string; password: string }
  | { grant_type: 'otp'; login_method: 'phone'; username: string; password: string }
  | { grant_type: 'social_code'; registration_id: string; code: string }
  | { grant_type: 'refresh_token'; scope: string; refresh_token: string }
)

export type AccountType = 'PHONE' | 'EMAIL'

/** What a one-time code confirms. */
export type VerificationCodeType =
  | 'LOGIN'
  | 'REGISTER'
  | 'RESET_PASSWORD'
  | 'CANCELLATION'
  | 'CHANGE_EMAIL'
  | 'CHANGE_PHONE'
  | 'CHANGE_PASSWORD'

/** What the captcha service gives for a solved task; `ret` is 0 then. */
export interface CaptchaResult {
  ret: number
  ticket: string
  randstr: string
}

/** Asks for a one-time code, and with the `code` filled in, for its check. */
export interface VerificationForm {
  type: VerificationCodeType | ''
  accountType?: AccountType
  /** Dial prefix and number run together. */
  phone: string
  mobilePrefix?: string
  mobile?: string
  email: string
  /** Where a signed-in user's own code goes. */
  sendType: AccountType | null
  captchaToken: string
  captchaAuthenticate: string
  code: string
  comeFrom: string
}
