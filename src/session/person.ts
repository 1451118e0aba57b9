import { isEqual } from 'es-toolkit'
import { AuthApi } from '@/api/AuthApi'
import { quietly, RequestFailure } from '@/api/client/requestFailure'
import type { TokenForm } from '@/api/types/auth'
import type { TokenAnswer, UserProfile } from '@/api/types/users'
import { outsideRefusals, UserApi } from '@/api/UserApi'
import { launchAddress } from '@/config/addresses'
import { relaunch, restartApp, storage } from '@/platform'
import { useConfigStore } from '@/stores/config'
import { useUserStore } from '@/stores/user'
import { resumeTyping } from './awaitedPage'
import { forgetPerson, forgetStores } from './formerPerson'
import { clearToken, saveToken } from './loginState'
import { checkLoginAndRoute } from './start'

/** A code works once: who has got a token for it goes on from there when the line breaks before they are in. */
let received: { form: TokenForm; token: TokenAnswer } | undefined

/**
 * Lets a person in and shows them where they start. `name` is what they call themselves by, `key` lets a one-time code be
 * sent again.
 */
export async function signIn(form: TokenForm, name: string, key?: string): Promise<void> {
  // Another window may have kept something at the last moment.
  if (!storage.get('userId')) forgetStores()
  if (!isEqual(received?.form, form)) received = { form, token: await AuthApi.getInstance().login(form, key) }
  saveToken(received!.token)
  const profile = await findOutWho()
  received = undefined

  // It may also have let somebody in since this one was opened.
  const former = storage.get('userId')
  if (former && ![profile?.id, name].includes(former)) {
    forgetPerson()
    useConfigStore().$persist()
    remember(name, profile)
    return restartApp()
  }
  remember(name, profile, former || undefined)
  const [isPlaced] = await Promise.all([
    resumeTyping() || quietly(checkLoginAndRoute().then(() => true)),
    profile && useUserStore().welcome(profile),
  ])
  if (!isPlaced) relaunch(launchAddress)
}

/**
 * Other windows start anew when somebody else is here now, not when the same person calls themselves otherwise. Who was only
 * known by their name at first stays so: `userId` changes with the person alone.
 */
function remember(name: string, profile: UserProfile | undefined, id = profile?.id ?? name) {
  useUserStore().$patch((state) => void (state.userInfo = profile ?? {}))
  storage.set('loginType', name)
  storage.set('userId', id)
}

/** Leaves nothing of the person on the phone, and by starting anew nothing in memory. */
export function signOut() {
  clearToken()
  forgetPerson()
  // Last, and by name, for the other windows to hear of it.
  storage.set('userId', '')
  restartApp()
}

/** The platform may tell that only inside an organization. Then it turns out once one is chosen. */
async function findOutWho(): Promise<UserProfile | undefined> {
  try {
    return (await UserApi.getInstance().get()).data
  } catch (failure) {
    const status = failure instanceof RequestFailure ? failure.status : 0
    if (outsideRefusals.includes(status)) return undefined
    clearToken()
    if (status < 500) received = undefined
    throw failure
  }
}
