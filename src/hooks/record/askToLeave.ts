import { showModal, usePage, watchUnsaved } from '@/platform'
import { unsavedQuestion } from '@/utils/unsavedQuestion'

/** What was typed is lost when the user leaves. True when they want to. */
export function askToLeave(): Promise<boolean> {
  return showModal(unsavedQuestion())
}

/** Asks before changes are lost, whether the user leaves the page, reloads the app or closes its window. */
export function guardChanges(hasChanges: () => boolean | undefined) {
  usePage().onBack(async () => hasChanges() && !(await askToLeave()))
  watchUnsaved(hasChanges)
}
