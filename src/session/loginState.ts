import { cloneDeep } from 'es-toolkit'
import type { Session, TokenRecord } from '@/api/client/session'
import type { TokenAnswer } from '@/api/types/users'
import {
  hasTyping,
  openPage,
  openPages,
  quitApp,
  relaunch,
  storage,
  topPage,
  windowStorage,
} from '@/platform'
import { useConfigStore } from '@/stores/config'
import { useOwnersStore } from '@/stores/owners'
import { useTenantStore } from '@/stores/tenant'
import { getClientConfig } from '../config/clientConfig'
import { signInAddress } from '../config/addresses'
import { awaitPage } from './awaitedPage'

/**
 * Takes the answer of the token endpoint, or the record that a host app kept of one. A host app may open each window for another
 * user, so the window keeps its own token beside the one that all windows share.
 */
export function saveToken(
  answer: TokenAnswer | TokenRecord,
  hostToken = useConfigStore().hostToken,
): TokenRecord {
  const token =
    'accessToken' in answer
      ? answer
      : { accessToken: answer.access_token, refreshToken: answer.refresh_token }
  useConfigStore().hostToken = hostToken
  useConfigStore().setToken(token)
  if (hostToken) windowStorage.set(ownTokenKey(hostToken), JSON.stringify(token))
  return token
}

const ownTokenKey = (hostToken: string) => `token ${hostToken}`

/** What has become of the token that a host app has started this window with. */
export function ownToken(hostToken: string): TokenRecord | null {
  return parseToken(windowStorage.get(ownTokenKey(hostToken)) || 'null')
}

export function getTokenFromStorage(): TokenRecord | null {
  const { tokenRes } = useConfigStore()
  const token = typeof tokenRes === 'string' ? parseToken(tokenRes) : tokenRes
  return token?.accessToken ? token : null
}

export function isLoggedIn(): boolean {
  return getTokenFromStorage() !== null
}

export function clearToken() {
  storage.remove('token')
  useConfigStore().setToken(null)
  // A store that was read anew a moment ago doesn't notice the change.
  useConfigStore().$persist()
}

/** Leads back to the sign-in page, or out of the app inside a host app. A new sign-in goes on where the user was. */
export function logout(openSignIn: (address: typeof signInAddress) => unknown = relaunch) {
  clearToken()
  if (getClientConfig('VITE_APP_MP') === 'YES') quitApp()
  // Refusals that arrive late must not wipe what the user types there.
  else if (!topPage.value?.route.path.startsWith('pages/auth/login/')) {
    if (topPage.value) awaitPage(topPage.value.address)
    openSignIn(signInAddress)
  }
}

export function getTenantId(): string {
  return useTenantStore().tenantId || storage.get('tenantId')
}

/** What requests name: while an application is open, the organization that owns it, also under its editors and choices. */
function organizationOnScreen(): string {
  const appId = openPages.findLast(({ query }) => query.appId)?.query.appId ?? ''
  return useOwnersStore().teamIds[appId] || getTenantId()
}

export const loginState: Session = {
  token: getTokenFromStorage,
  latestToken() {
    const config = useConfigStore()
    const own = cloneDeep(config.$state)
    config.$hydrate()
    // What another user of the host app has left there is none of this window's business.
    if (config.hostToken !== own.hostToken) config.$state = own
    return getTokenFromStorage()
  },
  saveToken,
  tenantId: organizationOnScreen,
  // Nobody loses what they were typing because their session has ended: it waits below the sign-in page.
  logout: () => logout(hasTyping() ? openPage : relaunch),
}

/** The text holds the token, so the log doesn't show it. */
function parseToken(text: string): TokenRecord | null {
  try {
    return JSON.parse(text) as TokenRecord | null
  } catch {
    console.error('getTokenFromStorage err')
    return null
  }
}
