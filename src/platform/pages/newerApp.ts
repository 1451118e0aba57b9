import { forgetUnsaved, hasUnsaved } from '../device/unsaved'
import { openPages } from './stack'

let asking: Promise<boolean> | undefined

/** Loads the app anew. Where something was typed, on this page or below, the user is asked first and may say no. */
export async function startNewerApp(ask: () => Promise<boolean>): Promise<void> {
  const isTyped = hasUnsaved() || openPages.some(({ state }) => state.typedInto)
  // Several parts of a page may be missing at once.
  if (isTyped && !(await (asking ??= ask().finally(() => (asking = undefined))))) return
  forgetUnsaved()
  window.location.reload()
}
