import { onScopeDispose } from 'vue'

/** Asked before the app is loaded anew or its window closes. */
const questions = new Set<() => boolean | undefined>()

/** Lets the browser ask before it closes or reloads a window in which the user has unsaved changes. */
export function watchUnsaved(hasChanges: () => boolean | undefined) {
  questions.add(hasChanges)
  onScopeDispose(() => questions.delete(hasChanges))
}

/** Whether a reload would lose something, on whatever page it is. */
export function hasUnsaved(): boolean {
  return [...questions].some((hasChanges) => hasChanges())
}

/** For a reload that the user has agreed to, or that must not be held up. */
export function forgetUnsaved() {
  questions.clear()
}

window.addEventListener('beforeunload', (event) => {
  if (hasUnsaved()) event.preventDefault()
})
