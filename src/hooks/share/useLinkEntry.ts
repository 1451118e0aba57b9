import { hasPageBelow, usePage } from '@/platform'
import { isLoggedIn } from '@/session/loginState'

/** A page that somebody opened by a link: without an account, there is nothing to go back to. */
export function useLinkEntry({ action }: { action?: string }) {
  const { titleBar } = usePage()
  titleBar.hideBackButton = action === 'redirect' || (!hasPageBelow() && !isLoggedIn())
}
