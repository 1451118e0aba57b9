import { windowStorage } from '../device/storage'
import { forgetUnsaved } from '../device/unsaved'
import { hasTyping } from './typing'

/** The last start was for a newer app, and brought the same again: there is none, and what this one misses is lost. */
const isNewest = windowStorage.get('outdatedApp') === import.meta.url

let asking: Promise<boolean> | undefined

/**
 * Loads the app anew. Where something was typed, on this page or below, the user is asked first and may say no. Returns when
 * this app stays.
 */
export async function startNewerApp(ask: () => Promise<boolean>): Promise<void> {
  if (isNewest) return
  // Several parts of a page may be missing at once.
  if (hasTyping() && !(await (asking ??= ask().finally(() => (asking = undefined))))) return
  windowStorage.set('outdatedApp', import.meta.url)
  forgetUnsaved()
  window.location.reload()
  await new Promise(() => {})
}
