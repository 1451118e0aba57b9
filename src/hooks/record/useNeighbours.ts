import { uniq } from 'es-toolkit'
import { computed, onScopeDispose, shallowRef } from 'vue'
import type { RequestOptions } from '@/api/client/requestClient'
import { quietly } from '@/api/client/requestFailure'
import type { RecordAccess } from '../access/recordAccess'

/** As many records of a view as are asked for at once. */
const pageSize = 1000

/**
 * The records before and after the shown one, in the order that their view had when it was asked for. Whoever works through
 * a view may change each record so that it leaves the view or moves in it, and still comes to the next one.
 */
export function useNeighbours(
  access: RecordAccess,
  place: { worksheetId: string; viewId: string },
  shownId: () => string | undefined,
) {
  const ids = shallowRef<string[]>()
  /** The view's records before it was asked for anew. */
  let former: string[] = []
  /** Of a long view, the further pages are asked for when somebody steps there. */
  let pagesLoaded = 0
  const isWhole = shallowRef(false)
  const position = computed(() => ids.value?.indexOf(shownId() ?? '') ?? -1)
  let pending: Promise<boolean> | undefined

  /** It is a long list, and whoever leaves the page needs the line for something else. */
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  /** Asks for the view anew. */
  const loadNeighbours = (options?: RequestOptions) => load(1, options)

  const load = (page: number, options?: RequestOptions) =>
    (pending ??= ask(page, options).finally(() => (pending = undefined)))

  async function ask(page: number, options?: RequestOptions): Promise<boolean> {
    const query = { page, size: pageSize, viewId: place.viewId }
    const found = await quietly(
      access.findRecords(place.worksheetId, query, { ...options, signal: leaving.signal }),
    )
    if (!found) return false
    if (page === 1) former = ids.value ?? []
    const earlier = page === 1 ? [] : ids.value!
    const present = uniq([...earlier, ...found.records.map(({ id }) => id)])
    isWhole.value = page * pageSize >= found.total
    ids.value = withShown(present, former, shownId() ?? '', isWhole.value)
    pagesLoaded = page
    return true
  }

  /** Null at the end of the view; undefined when the server gave no answer. */
  async function findNeighbour(step: 1 | -1): Promise<string | null | undefined> {
    await pending
    if (!ids.value && !(await loadNeighbours())) return undefined
    const isFurther = () => position.value < 0 || position.value + step === ids.value!.length
    while (!isWhole.value && isFurther()) {
      if (!(await load(pagesLoaded + 1))) return undefined
    }
    return ids.value![position.value + step] ?? null
  }

  return {
    isFirst: computed(() => position.value === 0),
    isLast: computed(() => isWhole.value && position.value === ids.value!.length - 1),
    loadNeighbours,
    findNeighbour,
  }
}

/**
 * A record that isn't in its view any more stands before the one that it stood before. One that never was comes first, as
 * soon as the whole view is known.
 */
function withShown(present: string[], before: string[], shown: string, isWhole: boolean): string[] {
  if (present.includes(shown)) return present
  const position = before.indexOf(shown)
  const known = new Set(present)
  const follower = position < 0 ? undefined : before.slice(position + 1).find((id) => known.has(id))
  if (!follower && !isWhole) return present
  const place = position < 0 ? 0 : follower ? present.indexOf(follower) : present.length
  return [...present.slice(0, place), shown, ...present.slice(place)]
}
