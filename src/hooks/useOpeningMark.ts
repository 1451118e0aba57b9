import { watch, type WatchSource } from 'vue'

/**
 * For an answer that closes a drawer. Mark the opening with the question: the result says whether the drawer has stayed
 * open since. One that was closed and opened again holds something new.
 */
export function useOpeningMark(isShow: WatchSource<boolean>) {
  let closings = 0
  watch(isShow, (shown) => shown || closings++, { flush: 'sync' })
  return function markOpening(): () => boolean {
    const before = closings
    return () => before === closings
  }
}
