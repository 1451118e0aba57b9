/*
 * Finishes an account action after its code was accepted, by the type of the flow. Some endings
 * send the last request themselves, others hand the flow on to a page that asks for a password.
 * Changed addresses and a closed account end the session, but only after the server has agreed: a
 * failed request rejects first and leaves the person signed in.
 */
import { AccountApi } from '@/api/AccountApi'
import { quietly } from '@/api/client/requestFailure'
import { LegacyAccountApi } from '@/api/LegacyAccountApi'
import type { VerificationCodeType } from '@/api/types/auth'
import { UserApi } from '@/api/UserApi'
import { clientConfig } from '@/config/clientConfig'
import { t } from '@/locales'
import { redirectTo, toast } from '@/platform'
import { logout } from '@/session/loginState'
import { signIn, signOut } from '@/session/person'
import { flowAddress, toAddressForm, toVerificationForm, type AuthFlowParams } from './authFlow'

/**
 * The key is optional in a flow but required here, so whoever calls an ending must have named the
 * action before.
 */
type Ending = (flow: AuthFlowParams & { key: string }) => void | Promise<void>

/** What becomes of an account action once its code is accepted. */
export const flowEndings: Record<VerificationCodeType, Ending> = {
  // The accepted code serves as the password. The phone is filled in only for a flow whose
  // accountType is PHONE, as dial code and number joined: "852" and "61234501" give "85261234501".
  LOGIN(flow) {
    const { phone: username, code: password } = toVerificationForm(flow)
    const form = { login_method: 'phone', grant_type: 'otp', username, password } as const
    return signIn({ ...form, client_id: clientConfig.VITE_CLIENT_ID }, flow.mobile ?? username, flow.key)
  },

  REGISTER: choosePassword,
  RESET_PASSWORD: choosePassword,
  CHANGE_PASSWORD: (flow) => redirectTo(flowAddress('/pages/auth/set-password/index', flow)),

  // This form names phone and email together, whereas toVerificationForm would blank one of them.
  async CHANGE_PHONE(flow) {
    await LegacyAccountApi.getInstance().changePhone(toAddressForm(flow), flow.key)
    askToSignInAgain()
  },

  async CHANGE_EMAIL(flow) {
    await LegacyAccountApi.getInstance().changeEmail(toAddressForm(flow), flow.key)
    askToSignInAgain()
  },

  /** The account is gone after the first call, whatever comes of the second. */
  async CANCELLATION(flow) {
    // Not quiet, unlike the second call: if this one fails, nothing below it runs.
    await AccountApi.getInstance().cancellation(toVerificationForm(flow), flow.key)
    await quietly(UserApi.getInstance().cancellation())
    signOut()
  },
}

/**
 * A function declaration, so the table above can name it before this line.
 */
function choosePassword(flow: AuthFlowParams) {
  redirectTo(flowAddress('/pages/auth/reset-password/index', flow))
}

/** A new address or password is tried out by signing in with it. */
export function askToSignInAgain() {
  toast(t('e.user.settingSuccessful'), { icon: 'success' })
  logout()
}
