import { ref, shallowRef } from 'vue'
import type { PageResult } from '@/api/types/replies'

/** A list that grows page by page. One request at a time; after a reload, the answers of earlier requests are dropped. */
export function usePagedList<T>(load: (page: number) => Promise<PageResult<T>>) {
  const items = shallowRef<T[]>([])
  const total = ref(0)
  const loading = ref(false)
  /** The latest request brought no answer. `loadMore` asks again. */
  const failed = ref(false)
  let pagesLoaded = 0
  let generation = 0

  async function loadMore() {
    if (loading.value) return
    const mine = generation
    loading.value = true
    failed.value = false
    try {
      const { records, total: count } = await load(pagesLoaded + 1)
      if (mine !== generation) return
      items.value = [...items.value, ...records]
      total.value = count
      pagesLoaded++
    } catch (error) {
      if (mine === generation) failed.value = true
      throw error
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

  return { items, total, loading, failed, loadMore, reload }
}
