import { getCurrentScope } from 'vue'
import { showModal, usePage, watchUnsaved } from '@/platform'
import { unsavedQuestion } from '@/utils/unsavedQuestion'

/** What was typed is lost when the user leaves. True when they want to. */
export function askToLeave(): Promise<boolean> {
  return showModal(unsavedQuestion())
}

/**
 * Asks before changes are lost, whether the user leaves the page, reloads the app or closes its window. Going back
 * while `save` is at work waits until everything is saved, and stays on the page if it can't be. Another tap asks at once.
 */
export function guardChanges(
  hasChanges: () => boolean | undefined,
  save?: { current(): Promise<unknown> | undefined },
) {
  const { state, onBack } = usePage()
  const scope = getCurrentScope()

  onBack(async () => {
    const saving = save?.current()
    if (!saving || state.leaving) return hasChanges() && !(await askToLeave())
    state.leaving = true
    await saving
    // What the save led to may stand in place of the form by now: the user should see that.
    const mustStay = !scope?.active || hasChanges()
    state.leaving = !mustStay
    return mustStay
  })
  watchUnsaved(hasChanges)
}
