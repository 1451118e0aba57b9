import { OrganizationApi } from '@/api/OrganizationApi'
import { quietly } from '@/api/client/requestFailure'
import { provideSession } from '@/api/client/session'
import type { Organization } from '@/api/types/organizations'
import { UserApi } from '@/api/UserApi'
import { findRoute, relaunch, showAddress, startAddress, storage, type PageAddress } from '@/platform'
import { useMessageStore } from '@/stores/message'
import { useTenantStore } from '@/stores/tenant'
import { useUserStore } from '@/stores/user'
import { isStandaloneApp } from '@/utils/hostApp'
import { getTenantId, isLoggedIn, loginState } from './loginState'
import { awaitPage, forgetAwaitedPage, openAwaitedPage } from './awaitedPage'
import { followPerson } from './followPerson'
import { startWithHostData, UseHostLaunch } from './UseHostLaunch'
import { homeAddress, launchAddress, ownAddress, signInAddress } from '../config/addresses'
import {
  getRuntimeConfig,
  hasSiteUrl,
  loadRuntimeConfig,
  restoreRuntimeConfig,
} from '../config/siteConfiguration'

const siteAddressPage = '/pages/settings/system/site-setting?showBackAction=0'

/** Opens the page that the address names, if the user may see it; else the one that the user should start with. */
export async function openFirstPage() {
  provideSession(loginState)
  if (startWithHostData()) return
  // Inside a host app, that says who is here.
  const isBack = isStandaloneApp() && resumePerson()
  if (!(await findSite())) return showAddress(siteAddressPage)
  if (!isStandaloneApp()) return UseHostLaunch().onLaunchTavlyMP()

  // Not every page with the tab bar asks for the number of messages.
  if (isBack && isLoggedIn()) void quietly(useMessageStore().getMessagesStatistic())
  const address = startAddress()
  // Where the platform tells it only inside an organization, the user may have left the first page there before its answer.
  if (address && isLoggedIn() && getTenantId() && !useUserStore().userInfo.id) {
    await quietly(useUserStore().getMe())
  }
  if (address && mayOpen(address)) return showAddress(address)
  if (address) awaitPage(address)
  // Where a signed-in user starts is for the server to say. The launch page asks it.
  if (isLoggedIn()) showAddress(launchAddress)
  else await checkLoginAndRoute()
}

/** Goes on with the signed-in user. True when this window had to come back to its organization. */
function resumePerson(): boolean {
  storage.watch('userId', followPerson)
  const isBack = useTenantStore().resume()
  useMessageStore().showUnread()
  return isBack
}

/** Where the way back ends when no page is left below. */
export function findHome(): string {
  if (!isLoggedIn()) return signInAddress
  return getTenantId() ? homeAddress : ownAddress
}

/**
 * Decides where the user goes after the start and after every sign-in. It rejects when the server doesn't say. `teams` are the
 * user's organizations, where they are known already.
 */
export async function checkLoginAndRoute(teams?: Organization[]): Promise<void> {
  const start = isLoggedIn() ? await startOfUser(teams) : startOfGuest()
  // Back must not lead to the pages of a sign-in that is over.
  relaunch(start as PageAddress)
  if (start === homeAddress) openAwaitedPage()
}

function startOfGuest(): string {
  const needsSite = getRuntimeConfig('deployment.private') && !hasSiteUrl()
  return needsSite ? siteAddressPage : signInAddress
}

async function startOfUser(known?: Organization[]): Promise<string> {
  const teams = known ?? (await OrganizationApi.getInstance().get()).data.records
  const [first] = teams
  if (!first) return startWithoutOrganization()
  // The list offers full memberships only. Without one, there would be nothing to choose.
  const hasNoChoice = !getTenantId() && teams.every(({ memberType }) => memberType === 'OUTSOURCING')
  if (hasNoChoice || !isStandaloneApp()) useTenantStore().setTenantInfo(first)
  if (getTenantId()) return homeAddress
  useTenantStore().tenants = teams
  return '/pages/organization/list/index'
}

async function startWithoutOrganization(): Promise<string> {
  useTenantStore().leaveAll()
  const pending = { page: 1, size: 1, sort: 'createdAt,DESC', activationFlag: false }
  const { data } = await UserApi.getInstance().getJoinOrganList(pending)
  if (data.total > 0) return '/pages/organization/invited/index'
  // What they asked for is not in the team that they are about to create.
  forgetAwaitedPage()
  return '/pages/auth/set-name/index'
}

/**
 * The last run's configuration serves at once and is brought up to date meanwhile; a host app brings its own. Without
 * a site the app gets along with what it was built with.
 */
async function findSite(): Promise<boolean> {
  if (restoreRuntimeConfig()) {
    if (isStandaloneApp()) loadRuntimeConfig().catch(() => {})
    return true
  }
  try {
    await loadRuntimeConfig()
    return true
  } catch {
    return !hasSiteUrl()
  }
}

function mayOpen(address: string) {
  const { path, open, confidential } = findRoute(address)!
  if (address.startsWith(launchAddress) || address === siteAddressPage) return false
  if (!isLoggedIn()) return open
  // Part of what somebody does with their account.
  if (confidential) return true
  // Of the pages for signing in, a signed-in user needs only the list of dial codes.
  if (open) return !path.startsWith('pages/auth/') || path.startsWith('pages/auth/mobile-prefix-list/')
  return getTenantId() !== '' || /^pages\/(settings|organization)\//.test(path)
}
