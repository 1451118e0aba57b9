import { ref, shallowRef } from 'vue'
import { RequestFailure } from '@/api/client/requestFailure'
import type { PageResult } from '@/api/types/replies'

/** A list that grows page by page. One request at a time; after a reload, the answers of earlier requests are dropped. */
export function usePagedList<T>(load: (page: number) => Promise<PageResult<T>>) {
  const items = shallowRef<T[]>([])
  const total = ref(0)
  const loading = ref(false)
  /** Why the latest page did not arrive. `loadMore` asks again. */
  const failure = shallowRef<RequestFailure>()
  let pagesLoaded = 0
  let generation = 0

  async function loadMore() {
    if (loading.value) return
    const mine = generation
    loading.value = true
    failure.value = undefined
    try {
      const { records, total: count } = await load(pagesLoaded + 1)
      if (mine !== generation) return
      items.value = [...items.value, ...records]
      total.value = count
      pagesLoaded++
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      if (mine === generation) failure.value = error
    } finally {
      if (mine === generation) loading.value = false
    }
  }

  function reload() {
    generation++
    pagesLoaded = 0
    items.value = []
    loading.value = false
    return loadMore()
  }

  return { items, total, loading, failure, loadMore, reload }
}
