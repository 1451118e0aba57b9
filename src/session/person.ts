import { isEqual } from 'es-toolkit'
import { AuthApi } from '@/api/AuthApi'
import { RequestFailure } from '@/api/client/requestFailure'
import type { TokenForm } from '@/api/types/auth'
import type { TokenAnswer, UserProfile } from '@/api/types/users'
import { UserApi } from '@/api/UserApi'
import { launchAddress } from '@/config/addresses'
import { siteStorageKeys } from '@/config/siteConfiguration'
import { downloads, relaunch, restartApp, storage, windowStorage } from '@/platform'
import { useConfigStore } from '@/stores/config'
import { useMessageStore } from '@/stores/message'
import { useOwnersStore } from '@/stores/owners'
import { useTenantStore } from '@/stores/tenant'
import { useUserStore } from '@/stores/user'
import { useWorkbenchStore } from '@/stores/workbench'
import { useWorksheetsStore } from '@/stores/worksheets'
import { clearToken, saveToken } from './loginState'
import { resumeTyping } from './awaitedPage'
import { checkLoginAndRoute } from './start'

const personalStores = [
  useMessageStore,
  useOwnersStore,
  useTenantStore,
  useWorkbenchStore,
  useWorksheetsStore,
]

/** A code works once: who has got a token for it goes on from there when the line breaks before they are in. */
let received: { form: TokenForm; token: TokenAnswer } | undefined

/**
 * Lets a person in and shows them where they start. `name` is what they call themselves by, `key` lets a one-time code be
 * sent again.
 */
export async function signIn(form: TokenForm, name: string, key?: string): Promise<void> {
  const user = useUserStore()
  const former = user.userInfo.id
  if (!isEqual(received?.form, form)) received = { form, token: await AuthApi.getInstance().login(form, key) }
  saveToken(received!.token)
  const profile = await findOutWho()
  received = undefined

  if (former && former !== profile?.id) {
    forgetPerson()
    useConfigStore().$persist()
    remember(profile, name)
    return restartApp()
  }
  // Another window may have kept something at the last moment.
  if (!former) for (const useStore of personalStores) useStore().$reset()
  remember(profile, name)
  const [isPlaced] = await Promise.all([
    resumeTyping() || checkLoginAndRoute(),
    profile && user.welcome(profile),
  ])
  if (!isPlaced) relaunch(launchAddress)
}

/** Other windows start anew when somebody else is here now, not when the same person calls themselves otherwise. */
function remember(profile: UserProfile | undefined, name: string) {
  storage.set('userId', profile?.id ?? name)
  storage.set('loginType', name)
}

/** Leaves nothing of the person on the phone, and by starting anew nothing in memory. */
export function signOut() {
  clearToken()
  forgetPerson()
  restartApp()
}

const refused = [400, 403, 404]

/** The platform may tell that only inside an organization. Then it turns out once one is chosen. */
async function findOutWho(): Promise<UserProfile | undefined> {
  try {
    return (await UserApi.getInstance().get({ ownWords: refused })).data
  } catch (failure) {
    if (failure instanceof RequestFailure && refused.includes(failure.status)) return undefined
    clearToken()
    const isLost = failure instanceof RequestFailure && failure.status >= 500
    if (!isLost) received = undefined
    throw failure
  }
}

/** Site, theme and language belong to the phone. */
function forgetPerson() {
  const kept = [...siteStorageKeys, 'store.theme', 'locale'].map((key) => [key, storage.get(key)] as const)
  // By name, for the other windows to hear of it.
  storage.remove('userId')
  storage.clear()
  windowStorage.clear()
  void downloads.clear()
  for (const [key, value] of kept) if (value) storage.set(key, value)
}
