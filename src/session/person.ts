import { isEqual } from 'es-toolkit'
import { AuthApi } from '@/api/AuthApi'
import { quietly, RequestFailure } from '@/api/client/requestFailure'
import type { TokenForm } from '@/api/types/auth'
import type { Organization } from '@/api/types/organizations'
import type { TokenAnswer, UserProfile } from '@/api/types/users'
import { OrganizationApi } from '@/api/OrganizationApi'
import { outsideRefusals, UserApi } from '@/api/UserApi'
import { launchAddress } from '@/config/addresses'
import { hostLaunch, relaunch, restartApp, storage } from '@/platform'
import { useConfigStore } from '@/stores/config'
import { readAnew } from '@/stores/persistence'
import { useUserStore } from '@/stores/user'
import { resumeTyping } from './awaitedPage'
import { forgetPerson, forgetStores } from './formerPerson'
import { clearToken, saveToken } from './loginState'
import { checkLoginAndRoute } from './start'

/** The token of a sign-in that broke off. The same form goes on with it, since its code works only once. */
let received: { form: TokenForm; token: TokenAnswer } | undefined

/**
 * Lets a person in and shows them where they start. `name` is what they call themselves by, `key` lets a one-time code be
 * sent again.
 */
export async function signIn(form: TokenForm, name: string, key?: string): Promise<void> {
  // Another window may have kept something at the last moment.
  if (!storage.get('userId')) forgetStores()
  if (!isEqual(received?.form, form)) received = { form, token: await AuthApi.getInstance().login(form, key) }
  // Only in the host app, it may be its user.
  saveToken(received!.token, hostLaunch() ? undefined : '')
  const teams = await orAgain(OrganizationApi.getInstance().get())
  const profile = await orAgain(findOutWho(teams.data.records))
  received = undefined

  // It may also have let somebody in since this one was opened.
  const former = formerId()
  if (former && former !== (profile?.id ?? name)) {
    forgetPerson()
    useConfigStore().$persist()
    remember(name, profile)
    return restartApp()
  }
  remember(name, profile, storage.get('userId') || undefined)
  const [isPlaced] = await Promise.all([
    resumeTyping() || quietly(checkLoginAndRoute(teams.data.records).then(() => true)),
    profile && useUserStore().welcome(profile),
  ])
  if (!isPlaced) relaunch(launchAddress)
}

/** The id of the last user, or the name that they signed in by. Another window may have learned the id since. */
function formerId(): string {
  readAnew(useUserStore())
  return useUserStore().userInfo.id ?? storage.get('userId')
}

/** Other windows start anew when `userId` changes: when somebody else is here now. */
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

/** Undefined on platforms that know people only inside an organization, as long as the user has none. */
async function findOutWho([team]: Organization[]): Promise<UserProfile | undefined> {
  try {
    return (await UserApi.getInstance().get(team?.id ?? '')).data
  } catch (failure) {
    const isOutside = failure instanceof RequestFailure && outsideRefusals.includes(failure.status)
    if (isOutside) return undefined
    throw failure
  }
}

/** Without an answer nobody is signed in. They may try once more, with the same code. */
async function orAgain<Reply>(answer: Promise<Reply>): Promise<Reply> {
  try {
    return await answer
  } catch (failure) {
    clearToken()
    const isLost = failure instanceof RequestFailure && failure.status >= 500
    if (!isLost) received = undefined
    throw failure
  }
}
