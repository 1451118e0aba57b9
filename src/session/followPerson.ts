import { hasTyping, openPages, restartApp, windowStorage } from '@/platform'
import { useConfigStore } from '@/stores/config'
import { readAnew } from '@/stores/persistence'
import { useUserStore } from '@/stores/user'
import { personalStores } from './formerPerson'
import { isLoggedIn } from './loginState'
import { isVisit } from './visit'

/**
 * All windows share one login, and another one has let somebody in or out. What was begun as one person must not be saved as
 * another, but what belongs to nobody goes on: a visit by link, or what a guest is typing on their way in.
 */
export function followPerson() {
  if (isVisit()) {
    for (const useStore of [useConfigStore, ...personalStores]) readAnew(useStore())
    return
  }
  const isWayIn = openPages.every(({ route }) => route.path.startsWith('pages/auth/'))
  if (isWayIn && !isLoggedIn() && hasTyping()) return
  // A guest may have followed a link, and is still on their way there.
  if (useUserStore().userInfo.id) windowStorage.clear()
  restartApp()
}
