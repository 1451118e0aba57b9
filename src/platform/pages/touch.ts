/** Browsers give an app that long after a touch or a key to write an entry into the history. */
const grace = 5000

/**
 * Back passes over entries that were written without the user's doing. `isRecent` says whether one may be written now;
 * where not, `onNext` is called with the next touch or key.
 */
export function watchTouch(onNext: () => void) {
  let last = -Infinity
  let isAwaited = false
  const notice = () => {
    last = performance.now()
    if (isAwaited) onNext()
    isAwaited = false
  }
  for (const event of ['click', 'keydown', 'input']) window.addEventListener(event, notice, true)

  return {
    isRecent() {
      const isRecent = performance.now() - last < grace
      isAwaited = !isRecent
      return isRecent
    },
  }
}
