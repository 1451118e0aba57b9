import { AuthApi } from '@/api/AuthApi'
import type { TokenForm } from '@/api/types/auth'
import { UserApi } from '@/api/UserApi'
import { siteStorageKeys } from '@/config/siteConfiguration'
import { downloads, restartApp, storage, windowStorage } from '@/platform'
import { useConfigStore } from '@/stores/config'
import { useMessageStore } from '@/stores/message'
import { useTenantStore } from '@/stores/tenant'
import { useUserStore } from '@/stores/user'
import { useWorkbenchStore } from '@/stores/workbench'
import { useWorksheetsStore } from '@/stores/worksheets'
import { clearToken, saveToken } from './loginState'
import { checkLoginAndRoute } from './start'

const personalStores = [useMessageStore, useTenantStore, useWorkbenchStore, useWorksheetsStore]

/**
 * Lets a person in and shows them where they start. `name` is what they call themselves by; other windows learn from it
 * that somebody else is here now.
 */
export async function signIn(form: TokenForm, name: string): Promise<void> {
  const user = useUserStore()
  const former = user.userInfo.id
  saveToken(await AuthApi.getInstance().login(form))
  const profile = await findOutWho()

  if (former && former !== profile.id) {
    forgetPerson()
    useConfigStore().$persist()
    storage.set('loginType', name)
    return restartApp()
  }
  // Another window may have kept something at the last moment.
  if (!former) for (const useStore of personalStores) useStore().$reset()
  storage.set('loginType', name)
  await Promise.all([user.welcome(profile), checkLoginAndRoute()])
}

/** Leaves nothing of the person on the phone, and by starting anew nothing in memory. */
export function signOut() {
  clearToken()
  forgetPerson()
  restartApp()
}

async function findOutWho() {
  try {
    return (await UserApi.getInstance().get()).data
  } catch (failure) {
    clearToken()
    throw failure
  }
}

/** Site and theme belong to the phone. */
function forgetPerson() {
  const kept = [...siteStorageKeys, 'store.theme'].map((key) => [key, storage.get(key)] as const)
  // By name, for the other windows to hear of it.
  storage.remove('loginType')
  storage.clear()
  windowStorage.clear()
  void downloads.clear()
  for (const [key, value] of kept) if (value) storage.set(key, value)
}
