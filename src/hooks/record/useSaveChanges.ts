import type { FieldValues } from '@/core/fields'
import type { FormStore } from '../form/formStore'
import { followOthers } from './followOthers'
import { useSend } from './useSend'

interface SavedRecord {
  /** Gives the record as it is now: others may have added to its lists. */
  findFields(): Promise<FieldValues>
  save(fields: FieldValues): Promise<unknown>
}

/** Saves what a form has changed in its record. False when the user doesn't want it as it would be now. */
export function useSaveChanges() {
  const send = useSend()

  return async (form: FormStore, { findFields, save }: SavedRecord): Promise<boolean> => {
    if (!(await followOthers(form, findFields))) return false
    await send(form, save)
    return true
  }
}
