import { siteStorageKeys } from '@/config/siteConfiguration'
import { downloads, storage, windowStorage } from '@/platform'
import { useConfigStore } from '@/stores/config'
import { useMessageStore } from '@/stores/message'
import { useOwnersStore } from '@/stores/owners'
import { useTenantStore } from '@/stores/tenant'
import { useUserStore } from '@/stores/user'
import { useWorkbenchStore } from '@/stores/workbench'
import { useWorksheetsStore } from '@/stores/worksheets'

export const personalStores = [
  useMessageStore,
  useOwnersStore,
  useTenantStore,
  useUserStore,
  useWorkbenchStore,
  useWorksheetsStore,
]

/** Site, theme and language belong to the phone, and the last one is the mark of the app that hosts this one. */
const phoneKeys = [...siteStorageKeys, 'store.theme', 'locale', 'VITE_APP_MP']

/** Follows the id of a public form that was sent from this phone. Signing out doesn't allow to send it once more. */
export const submissionMark = '_publicShareFormLastSubmit'

const isOfPhone = (key: string) => phoneKeys.includes(key) || key.endsWith(submissionMark)

/** For an app that goes on with the next person, without starting anew. */
export function forgetStores() {
  // Answers that are still on their way count no more, and the number of messages leaves the tab bar.
  useTenantStore().leaveFormer('')
  for (const useStore of personalStores) useStore().$reset()
}

/** Leaves nothing of a person on the phone. Where the next one `isBack` in their own window, it keeps what it holds for them. */
export function forgetPerson(isBack = false) {
  const kept = storage
    .keys()
    .filter(isOfPhone)
    .map((key) => [key, storage.get(key)] as const)
  useConfigStore().hostToken = ''
  storage.clear()
  if (!isBack) windowStorage.clear()
  void downloads.clear()
  for (const [key, value] of kept) storage.set(key, value)
}
