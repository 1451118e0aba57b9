import { onScopeDispose, readonly, ref } from 'vue'

/**
 * How much of the window's lower end the phone's keyboard covers, in px. Android phones make the window smaller instead, so it
 * stays 0 there.
 */
export function useCoveredHeight() {
  const covered = ref(0)
  const view = window.visualViewport
  const measure = () => {
    const { clientHeight } = document.documentElement
    const { height, offsetTop, scale } = view!
    // What is out of sight only because the user has zoomed in isn't covered.
    const hasKeyboard = height * scale < clientHeight - 1
    covered.value = hasKeyboard ? Math.max(0, clientHeight - offsetTop - height) : 0
  }
  for (const event of ['resize', 'scroll']) {
    view?.addEventListener(event, measure)
    onScopeDispose(() => view?.removeEventListener(event, measure))
  }
  return readonly(covered)
}

/**
 * The key is meant for a word that is still being composed, such as Enter for a Chinese one. Only its number says so: Android's
 * keyboards compose every word, and their Enter means what it says.
 */
export const isForComposing = ({ keyCode }: KeyboardEvent) => keyCode === 229
