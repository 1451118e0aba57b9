import { storage, tabBar } from '@/platform'

/** A drawer has the whole screen while it is open, without the tab bar. */
export function giveScreenToDrawer(isOpen: boolean) {
  storage.set('hideTabBar', String(isOpen))
  if (isOpen) tabBar.hide()
  else tabBar.show()
}
