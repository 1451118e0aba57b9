import { pick } from 'es-toolkit'
import { onScopeDispose, watch } from 'vue'
import type { FieldValues } from '@/core/fields'
import { storage, usePage, watchSight, windowStorage } from '@/platform'
import { isOpenAgain } from '@/session/awaitedPage'
import type { FormerForm } from './formSetup'
import type { FormStore } from './formStore'

/**
 * Phones drop windows that are out of sight, and load them anew when their users come back from the camera, or from looking
 * something up. So the window keeps what was typed for as long as nobody sees it. Gives what a form goes on with, once.
 */
export function useKeptTyping(form: () => FormStore | undefined) {
  const query: object = usePage().query
  /** Whoever opens a page by a tap begins anew, also where one like it was left in the middle. */
  const goesOn = isOpenAgain()
  let place = ''

  /** It belongs to the page, and to whoever typed it: somebody else may sign in by the time that the window comes back. */
  const placeOf = (recordId = '') =>
    `typed ${storage.get('userId')} ${JSON.stringify({ ...query, recordId })}`

  function keep() {
    const open = form()
    const typed = open && readTyping(open)
    if (!typed) return
    const { state, key, recordId } = open
    const [values, savedValues] = [typed.values, open.savedValues].map((all) =>
      state === 'create' ? all : pick(all, typed.changedIds),
    )
    place = placeOf(recordId)
    windowStorage.set(place, JSON.stringify({ key, values, savedValues }))
  }

  function forget() {
    if (place) windowStorage.remove(place)
  }

  watchSight((isSeen) => (isSeen ? forget() : keep()))
  // A save may end when nobody is looking any more.
  watch(
    () => form()?.isEdited,
    (isEdited) => isEdited || forget(),
  )
  onScopeDispose(forget)

  return (recordId?: string): FormerForm | undefined => {
    const kept = windowStorage.get(placeOf(recordId))
    windowStorage.remove(placeOf(recordId))
    return kept && goesOn ? JSON.parse(kept) : undefined
  }
}

/** What a form holds, with what is being written on pages above it. Nothing while nothing is typed. */
export function readTyping({ values, changedIds, isEdited, editing }: FormStore) {
  const read = [...editing.above].map(([id, readField]) => [id, readField?.()] as const)
  const above = read.filter(([, value]) => value !== undefined)
  if (!isEdited && !above.length) return undefined
  const typed: FieldValues = { ...values, ...Object.fromEntries(above) }
  return { values: typed, changedIds: [...changedIds, ...above.map(([id]) => id)] }
}
