import { onScopeDispose } from 'vue'

/**
 * Tells the calling component when its window goes out of sight, the last time also when it closes, and when it is seen again.
 * Gives what tells it at any other time.
 */
export function watchSight(listener: (isSeen: boolean) => void) {
  const tell = () => listener(!document.hidden)
  document.addEventListener('visibilitychange', tell)
  onScopeDispose(() => document.removeEventListener('visibilitychange', tell))
  return tell
}
