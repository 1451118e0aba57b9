import {
  findRoute,
  goBack,
  openPage,
  openPages,
  redirectTo,
  relaunch,
  topPage,
  windowStorage,
  type Destination,
  type PageAddress,
} from '@/platform'

const key = 'awaitedPage'
let opened: typeof topPage.value

/** What was asked for without a valid sign-in opens as soon as the user is signed in and inside an organization. */
export function awaitPage(address: string) {
  const route = findRoute(address)
  if (!route || route.open || route.quit || route.confidential) return
  // Steps on the way in are over by then.
  if (!/^pages\/(auth|organization)\//.test(route.path)) windowStorage.set(key, address)
}

export function forgetAwaitedPage() {
  windowStorage.set(key, '')
}

export function openAwaitedPage() {
  const address = windowStorage.get(key)
  if (!address) return
  forgetAwaitedPage()
  openPage(address as PageAddress)
  opened = topPage.value
}

/** Whether the page on top was open before the app was loaded anew, or before its user signed in. */
export const isOpenAgain = () => openPages.length === 1 || topPage.value === opened

/** Goes back to the pages on which the user was typing when their session ended. False when there are none. */
export function resumeTyping(): boolean {
  const wayIn = openPages.findIndex(({ route }) => route.path.startsWith('pages/auth/'))
  if (wayIn < 1) return false
  forgetAwaitedPage()
  goBack(openPages.length - wayIn)
  return true
}

/** For the way back after a new password. Pages with what was typed before the session ended stay below. */
export function returnToSignIn(address: Destination) {
  const signIn = openPages.findIndex(({ route }) => route.path.startsWith('pages/auth/login/'))
  if (signIn < 1) return relaunch(address)
  goBack(openPages.length - 1 - signIn)
  redirectTo(address)
}
