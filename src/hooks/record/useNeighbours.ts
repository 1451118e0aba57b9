import { computed, onScopeDispose, shallowRef } from 'vue'
import type { RequestOptions } from '@/api/client/requestClient'
import { quietly } from '@/api/client/requestFailure'
import type { RecordAccess } from '../access/recordAccess'

/** As many records of a view as one can step through. */
const longestWalk = 1000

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
  const position = computed(() => ids.value?.indexOf(shownId() ?? ''))
  let pending: Promise<void> | undefined

  /** It is a long list, and whoever leaves the page needs the line for something else. */
  const leaving = new AbortController()
  onScopeDispose(() => leaving.abort())

  /** Asks for the view anew. */
  const loadNeighbours = (options?: RequestOptions) =>
    (pending ??= ask(options).finally(() => (pending = undefined)))

  async function ask(options?: RequestOptions) {
    const query = { page: 1, size: longestWalk, viewId: place.viewId }
    const found = await quietly(
      access.findRecords(place.worksheetId, query, { ...options, signal: leaving.signal }),
    )
    if (!found) return
    const present = found.records.map(({ id }) => id)
    ids.value = withShown(present, ids.value ?? [], shownId() ?? '')
  }

  /** Null at the end of the view; undefined when the server gave no answer. */
  async function findNeighbour(step: 1 | -1): Promise<string | null | undefined> {
    await pending
    if (!ids.value) await loadNeighbours()
    return ids.value && (ids.value[position.value! + step] ?? null)
  }

  return {
    isFirst: computed(() => position.value === 0),
    isLast: computed(() => ids.value !== undefined && position.value === ids.value.length - 1),
    loadNeighbours,
    findNeighbour,
  }
}

/** A record that isn't in its view any more stands before the one that it stood before. One that never was comes first. */
function withShown(present: string[], before: string[], shown: string): string[] {
  if (present.includes(shown)) return present
  const position = before.indexOf(shown)
  const follower = before.slice(position + 1).find((id) => present.includes(id))
  const place = position < 0 ? 0 : follower ? present.indexOf(follower) : present.length
  return [...present.slice(0, place), shown, ...present.slice(place)]
}
