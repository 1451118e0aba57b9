import { delay } from 'es-toolkit'
import { onScopeDispose, ref } from 'vue'
import { isReachable } from '@/platform'

const pause = 3000

/**
 * Pictures and players say only that they have failed. This finds out why: the line broke, or the phone can't read the file.
 * What was lost on the line is asked for again by a new element, whose key is `attempt`.
 */
export function useArrival(address: () => string) {
  const defect = ref<'line' | 'format'>()
  const attempt = ref(0)
  let isGone = false
  onScopeDispose(() => (isGone = true))

  /** A first failure on a good line may come from a short break. After a second one, the file is at fault. */
  let hadGoodLine = false

  async function explain() {
    let isGoodLine = true
    while (!(await isReachable(address())) && !isGone) {
      isGoodLine = false
      defect.value = 'line'
      await delay(pause)
    }
    if (isGone) return
    if (isGoodLine && hadGoodLine) {
      defect.value = 'format'
    } else {
      hadGoodLine = isGoodLine
      defect.value = undefined
      attempt.value++
    }
  }

  return { defect, attempt, explain }
}
