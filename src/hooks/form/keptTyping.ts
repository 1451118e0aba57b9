import { pick } from 'es-toolkit'
import { onScopeDispose } from 'vue'
import { watchSight, windowStorage } from '@/platform'
import type { FormerForm } from './formSetup'
import type { FormStore } from './formStore'

const placeOf = (worksheetId: string, recordId = '') => `typed ${worksheetId} ${recordId}`

/**
 * Phones drop windows that are out of sight, and load them anew when their users come back from the camera, or from looking
 * something up. So the window keeps what was typed for as long as nobody sees it. Gives what a form goes on with, once.
 */
export function useKeptTyping(form: () => FormStore | undefined) {
  let place = ''

  function keep() {
    const open = form()
    if (!open?.isEdited) return
    const { state, key, worksheetId, recordId, changedIds } = open
    const [values, savedValues] = [open.values, open.savedValues].map((all) =>
      state === 'create' ? all : pick(all, changedIds),
    )
    place = placeOf(worksheetId, recordId)
    windowStorage.set(place, JSON.stringify({ key, values, savedValues }))
  }

  function forget() {
    if (place) windowStorage.remove(place)
  }

  watchSight((isSeen) => (isSeen ? forget() : keep()))
  onScopeDispose(forget)

  return (worksheetId: string, recordId?: string): FormerForm | undefined => {
    const kept = windowStorage.get(placeOf(worksheetId, recordId))
    windowStorage.remove(placeOf(worksheetId, recordId))
    return kept ? JSON.parse(kept) : undefined
  }
}
