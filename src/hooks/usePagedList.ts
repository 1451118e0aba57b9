import { range } from 'es-toolkit'
import { ref, shallowRef } from 'vue'
import { RequestFailure } from '@/api/client/requestFailure'
import type { PageResult } from '@/api/types/replies'

/**
 * A list that grows page by page. One request at a time; after a reload, the answers of earlier requests are dropped. Where others
 * have added or removed entries, those behind them have moved to other pages. Then all are loaded again, unless `load` follows.
 */
export function usePagedList<T>(
  load: (page: number) => Promise<PageResult<T>>,
  { followsMoves = false } = {},
) {
  const items = shallowRef<T[]>([])
  const total = ref(0)
  const loading = ref(false)
  /** Why the latest page did not arrive. `loadMore` asks again. */
  const failure = shallowRef<RequestFailure>()
  let pagesLoaded = 0
  let generation = 0

  async function loadPages(first: number, last: number) {
    const mine = generation
    loading.value = true
    failure.value = undefined
    try {
      const pages = await Promise.all(range(first, last + 1).map(load))
      if (mine !== generation) return
      const hasMoved = first > 1 && pages.at(-1)!.total !== total.value
      if (hasMoved && !followsMoves) return await loadPages(1, last)
      const records = pages.flatMap((page) => page.records)
      items.value = first === 1 ? records : [...items.value, ...records]
      total.value = pages.at(-1)!.total
      pagesLoaded = last
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      if (mine !== generation) return
      failure.value = error
      // What is still shown gives way to the next answer.
      if (first === 1) pagesLoaded = 0
    } finally {
      if (mine === generation) loading.value = false
    }
  }

  async function loadMore() {
    if (!loading.value) await loadPages(pagesLoaded + 1, pagesLoaded + 1)
  }

  function reload() {
    items.value = []
    pagesLoaded = 0
    return renew()
  }

  /** Asks anew for all that is shown. It stays until the answer is there. */
  function renew() {
    generation++
    return loadPages(1, pagesLoaded || 1)
  }

  return { items, total, loading, failure, loadMore, reload, renew }
}
