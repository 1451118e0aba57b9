import { ref, shallowRef } from 'vue'
import { RequestFailure } from '@/api/client/requestFailure'

/** Loads something that isn't a list. Only the answer to the latest question counts. */
export function useLoader<Question extends unknown[], T>(ask: (...question: Question) => Promise<T>) {
  const data = shallowRef<T>()
  const loading = ref(false)
  /** Why there is no answer. The user has been told; the page offers what can be done about it. */
  const failure = shallowRef<RequestFailure>()
  let latest = 0

  /** True when the answer is there; false when there is none, or when something else was asked meanwhile. */
  async function load(...question: Question): Promise<boolean> {
    const mine = ++latest
    loading.value = true
    failure.value = undefined
    try {
      const answer = await ask(...question)
      if (mine !== latest) return false
      data.value = answer
      return true
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      if (mine === latest) failure.value = error
      return false
    } finally {
      if (mine === latest) loading.value = false
    }
  }

  /** Something was changed here: what is still under way doesn't know of it. */
  function outdate() {
    latest++
    loading.value = false
  }

  return { data, loading, failure, load, outdate }
}
