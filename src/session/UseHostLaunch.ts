import { AuthApi } from '@/api/AuthApi'
import { quietly } from '@/api/client/requestFailure'
import type { TokenRecord } from '@/api/client/session'
import type { Organization } from '@/api/types/organizations'
import type { TokenAnswer } from '@/api/types/users'
import { launchAddress, signInAddress } from '@/config/addresses'
import { getClientConfig } from '@/config/clientConfig'
import { setRuntimeConfig } from '@/config/siteConfiguration'
import {
  hostLaunch,
  onHostEvent,
  relaunch,
  sendToHost,
  setPhoneTheme,
  storage,
  topPage,
  windowStorage,
  type HostLaunch,
  type PageAddress,
} from '@/platform'
import { useConfigStore } from '@/stores/config'
import { useTenantStore } from '@/stores/tenant'
import { forgetPerson, forgetStores } from './formerPerson'
import { clearToken, getTokenFromStorage, ownToken, saveToken } from './loginState'

/** Milliseconds that a host app has to name its user before the app asks for a sign-in itself. */
const patience = 10_000

/** The two ways in which a host app takes the place of the sign-in pages. */
export function UseHostLaunch() {
  /** Asks the host app for a code that stands for its user. Each code that it sends signs that user in. */
  function onLaunchTavlyMP() {
    // The host app may have another user by now.
    forgetUser()
    onHostEvent((event, data) => {
      storage.set('uniMP', 'Tavly')
      const { code } = (data ?? {}) as { code?: string }
      if (event === 'get_auth_code' && code) void signIn(code)
    })
    sendToHost('get_auth_code', { app_id: getClientConfig('VITE_HOST_APP_ID') }).catch(startAsGuest)
    setTimeout(startAsGuest, patience)
  }

  /** Takes over what the host app knows already. Throws when it names no site or no page of the app. */
  function onLaunchKtMP({ config, token, tenant, theme, callback }: HostLaunch) {
    const hostToken = JSON.stringify(token)
    // Another window of the same user may have renewed it since.
    const latest = useConfigStore().hostToken === hostToken ? getTokenFromStorage() : null
    // After a reload it is the same user, who may have been typing. Somebody else may have come in another window.
    const own = ownToken(hostToken)
    if (!own) windowStorage.clear()
    // Also where the token is this user's, the stores may hold what somebody else has loaded.
    if (latest) forgetStores()
    else forgetUser(true)
    setRuntimeConfig(config)
    saveToken(latest ?? own ?? (token as TokenAnswer | TokenRecord), hostToken)
    useTenantStore().setTenantInfo(tenant as Organization)
    if (theme) setPhoneTheme(theme)
    relaunch(callback as PageAddress)
  }

  return { onLaunchTavlyMP, onLaunchKtMP }
}

/** True when the host app has handed over a user in an organization, and the app has started with them. */
export function startWithHostData(): boolean {
  const launch = hostLaunch()
  if (!launch?.token || !launch.tenant) return false
  try {
    UseHostLaunch().onLaunchKtMP(launch)
    return true
  } catch {
    // The data holds a token, so the log doesn't show it.
    console.error('The launch data of the host app cannot be used')
    return false
  }
}

async function signIn(code: string) {
  const form = {
    registration_id: 'Tavly',
    client_id: getClientConfig('VITE_CLIENT_ID'),
    grant_type: 'social_code',
    code,
  } as const
  const token = await quietly(AuthApi.getInstance().login(form))
  if (!token) return startAsGuest()
  forgetUser()
  saveToken(token, JSON.stringify(token))
  relaunch(launchAddress)
}

/** A host app doesn't say whether its user is the same as before. */
function forgetUser(isBack = false) {
  clearToken()
  forgetStores()
  forgetPerson(isBack)
}

/** Without the host app's help there is still the app's own sign-in page. */
function startAsGuest() {
  if (!topPage.value) relaunch(signInAddress)
}
