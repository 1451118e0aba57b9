import { omit, pick } from 'es-toolkit'
import { onScopeDispose, watch } from 'vue'
import type { FieldValues, SubFormRow } from '@/core/fields'
import { storage, usePage, watchSight, windowStorage } from '@/platform'
import { isOpenAgain } from '@/session/awaitedPage'
import { isVisit } from '@/session/visit'
import type { FormerForm } from './formSetup'
import type { FormStore } from './formStore'

/**
 * Phones drop windows that are out of sight, and load them anew when their users come back from the camera, or from looking
 * something up. So the window keeps what was typed into a page for as long as nobody sees it. `read` also names the part of the
 * page that it belongs to: one of the records that it shows one after the other, or a drawer. `take` gives what was kept, once.
 */
export function keepWhileUnseen<Typed>(read: () => [part: string, typed: Typed] | undefined) {
  const query: object = usePage().query
  /** False for a page that was opened by a tap: it begins anew, also where one like it was left in the middle. */
  const goesOn = isOpenAgain()
  let place = ''

  /**
   * It belongs to the page, and to whoever typed it: somebody else may sign in by the time that the window comes back. What a
   * visitor types doesn't ask who that is. The part stands in for the page's record, which is only the first one that it has shown.
   */
  const placeOf = (part: string) =>
    `typed ${isVisit() ? '' : storage.get('userId')} ${JSON.stringify({ ...query, recordId: part })}`

  function keep() {
    const own = read()
    if (!own) return forget()
    const [part, typed] = own
    place = placeOf(part)
    windowStorage.set(place, JSON.stringify(typed, nameGaps))
  }

  function forget() {
    if (place) windowStorage.remove(place)
  }

  const follow = watchSight((isSeen) => (isSeen ? forget() : keep()))
  onScopeDispose(forget)

  return {
    /** For changes that may come while nobody is looking. */
    follow,
    take(part = ''): Typed | undefined {
      const kept = windowStorage.get(placeOf(part))
      windowStorage.remove(placeOf(part))
      return kept && goesOn ? JSON.parse(kept, openGaps) : undefined
    },
  }
}

/** Rows hold `undefined` in the place of what is left to the server. JSON would drop that. */
function nameGaps(_: string, part: SubFormRow) {
  const gaps = part?.rowId ? Object.keys(part).filter((id) => part[id] === undefined) : []
  return gaps.length ? { ...part, gaps } : part
}

function openGaps(_: string, part: SubFormRow & { gaps?: string[] }) {
  if (!part?.gaps) return part
  const { gaps, ...row } = part
  return { ...row, ...Object.fromEntries(gaps.map((id) => [id, undefined])) }
}

/**
 * Keeps what is typed into a record's form while nobody sees the window. The function that it gives takes that out again, for the
 * form that is built when the page is back. A drawer's form names its `part` of the page.
 */
export function useKeptTyping(form: () => FormStore | undefined, part = '') {
  const { take, follow } = keepWhileUnseen((): [string, FormerForm] | undefined => {
    const open = form()
    const typed = open && readTyping(open)
    if (!typed) return undefined
    const { state, key, recordId, savedValues, sent, decidedIds } = open
    const pickKept = (all: Readonly<FieldValues>) => (state === 'create' ? all : pick(all, typed.changedIds))
    const values = pickKept(typed.values)
    const { pending } = typed
    const kept = { key, sent, decidedIds, values, savedValues: pickKept(savedValues), pending }
    return [part + recordId, kept]
  })
  // A save may begin or end when nobody is looking any more.
  watch([() => form()?.isEdited, () => form()?.sent], follow)
  return (recordId = '') => take(part + recordId)
}

/** What a form holds, with what is being written on pages above it. Nothing while nothing is typed. */
export function readTyping({ values, changedIds, pending, followersOf, isEdited, editing }: FormStore) {
  const read = [...editing.above].map(([id, readField]) => [id, readField?.()] as const)
  const above = read.filter(([, value]) => value !== undefined)
  if (!isEdited && !above.length) return undefined
  const typed: FieldValues = { ...values, ...Object.fromEntries(above) }
  const aboveIds = above.map(([id]) => id)
  return {
    values: typed,
    changedIds: [...changedIds, ...aboveIds],
    /** What is written there stays, whatever was still being looked up. Nothing has followed it yet. */
    pending: { ...followersOf(aboveIds), ...omit(pending, aboveIds) },
  }
}
