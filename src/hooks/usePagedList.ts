import { range, uniqBy } from 'es-toolkit'
import { ref, shallowRef } from 'vue'
import type { RequestOptions } from '@/api/client/requestClient'
import { RequestFailure } from '@/api/client/requestFailure'
import type { PageResult } from '@/api/types/replies'

/**
 * A list that grows page by page, with one request at a time. After a reload, the answers of earlier requests are dropped.
 *
 * Where others have removed entries, those behind them have moved to pages that are here already. Then all that is shown is asked
 * for again, unless `load` itself keeps up with such moves (`followsMoves`).
 */
export function usePagedList<T extends object>(
  load: (page: number, options?: RequestOptions) => Promise<PageResult<T>>,
  { followsMoves = false } = {},
) {
  const items = shallowRef<T[]>([])
  const total = ref(0)
  const loading = ref(false)
  /** Why the latest page did not arrive. `loadMore` asks again. */
  const failure = shallowRef<RequestFailure>()
  /** What is shown should have given way to an answer that never came. */
  const isOutdated = ref(false)
  let pagesLoaded = 0
  let generation = 0
  let renewal: Promise<void> | undefined
  /** Entries were taken out since the first page came, so that those behind them have moved up. */
  let hasGap = false

  async function loadPages(first: number, last: number, options?: RequestOptions): Promise<void> {
    const mine = generation
    loading.value = true
    failure.value = undefined
    isOutdated.value = false
    if (first === 1) hasGap = false
    try {
      const pages = await Promise.all(range(first, last + 1).map((page) => load(page, options)))
      if (mine !== generation) return
      const latest = pages.at(-1)!
      const known = first === 1 ? [] : items.value
      // An entry that has moved to another page meanwhile comes twice. Those of a log have no id.
      const entries = uniqBy([...known, ...pages.flatMap(({ records }) => records)], (entry) =>
        'id' in entry ? entry.id : entry,
      )
      // Others have added more than a page: it doesn't begin with what is shown, and the newest would be missing in between.
      const isParted = latest.total > total.value && entries.indexOf(latest.records[0]!) === known.length
      const hasMoved = hasGap || (first > 1 && (latest.total < total.value || isParted))
      if (hasMoved && !followsMoves) return await loadPages(1, last, options)
      items.value = entries
      // Some servers count more than they show: the list ends with an empty page.
      total.value = latest.records.length ? latest.total : entries.length
      pagesLoaded = last
    } catch (error) {
      if (!(error instanceof RequestFailure)) throw error
      if (mine !== generation) return
      failure.value = error
      if (first > 1) return
      // What is still shown gives way to the next answer.
      pagesLoaded = 0
      isOutdated.value = true
    } finally {
      if (mine === generation) loading.value = false
    }
  }

  async function loadMore() {
    // The user may reach the end of the list while it is asked for again.
    await renewal
    if (!loading.value) await loadPages(pagesLoaded + 1, pagesLoaded + 1)
  }

  function reload() {
    items.value = []
    pagesLoaded = 0
    return renew()
  }

  /** Asks anew for all that is shown. It stays until the answer is there. */
  function renew(options?: RequestOptions) {
    generation++
    return (renewal = loadPages(1, pagesLoaded || 1, options))
  }

  /** Takes out entries that are gone. */
  function remove(isGone: (item: T) => boolean) {
    const others = items.value.filter((item) => !isGone(item))
    if (others.length === items.value.length) return
    total.value -= items.value.length - others.length
    items.value = others
    hasGap = true
  }

  return { items, total, loading, failure, isOutdated, loadMore, reload, renew, remove }
}
