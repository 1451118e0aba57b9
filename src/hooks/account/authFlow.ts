import { omit } from 'es-toolkit'
import type { VerificationCodeType, VerificationForm } from '@/api/types/auth'
import type { PublicFormSubmission } from '@/api/types/worksheets'
import { pageAddress, type PageAddress } from '@/platform'

/** What signed-in people do with their own account. */
export type AccountAction = 'changePSW' | 'setPSW' | 'changePhone' | 'bindPhone' | 'bindEmail' | 'editEmail'

/**
 * The record that the pages of one account action hand on to each other: from the one that starts it, through captcha and
 * code, to the one that ends it. Their routes are confidential, so none of it stands in the browser's address or history:
 * the window keeps it while such a page is on top.
 */
export interface AuthFlowParams extends Partial<VerificationForm> {
  type: VerificationCodeType
  comeFrom?: AccountAction
  /** Names the action to the server: after a lost answer it can be sent again. */
  key?: string
  /** When the code may be asked for again. Without it, none was sent. */
  nextCodeAt?: number
}

/** A public form that waits for its captcha. */
export interface PendingForm {
  type: 'SHAREFORM'
  form: PublicFormSubmission
  /** Names this answer, however often it is sent. */
  key: string
}

type FlowPath =
  | '/pages/auth/captcha/index'
  | '/pages/auth/verificaontion-code/index'
  | '/pages/auth/reset-password/index'
  | '/pages/auth/set-password/index'
  | '/pages/auth/validate-password/index'
  | '/pages/settings/general/bind-email'
  | '/pages/settings/general/update'

export const flowAddress = <Path extends FlowPath>(path: Path, flow: AuthFlowParams | PendingForm) =>
  pageAddress<FlowPath>(path, { params: JSON.stringify(flow) }) as PageAddress<Path>

export function readFlow<Flow = AuthFlowParams>(params = '{}'): Flow {
  return JSON.parse(params) as Flow
}

/** What the server takes of an account action. It names one address: that is where the code goes. */
export function toVerificationForm(flow: AuthFlowParams): VerificationForm {
  const isByPhone = flow.accountType === 'PHONE'
  return {
    sendType: null,
    captchaToken: '',
    captchaAuthenticate: '',
    code: '',
    comeFrom: '',
    ...omit(flow, ['key', 'nextCodeAt']),
    phone: isByPhone ? phoneOf(flow) : '',
    email: isByPhone ? '' : (flow.email ?? ''),
  }
}

/** What changes one of an account's addresses names both. */
export const toAddressForm = (flow: AuthFlowParams): VerificationForm => ({
  ...toVerificationForm(flow),
  phone: phoneOf(flow),
  email: flow.email ?? '',
})

const phoneOf = ({ mobilePrefix = '', mobile = '' }: AuthFlowParams) => mobilePrefix + mobile
