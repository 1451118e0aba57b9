import type { ComponentModel, FieldValues } from '@/core/fields'
import type { FormerForm } from './formSetup'
import { comesApart } from './savedRows'
import { mergeValues } from './sharedLists'

/**
 * A record that is loaded anew comes as the server has it. What was changed in its form until then is a change in the form
 * that takes its place, too, also when somebody else has changed the record meanwhile.
 */
export function carryChanges(fields: readonly ComponentModel[], loaded: FieldValues, former?: FormerForm) {
  const saved = { ...loaded }
  const values = { ...loaded }
  if (!former) return { saved, values }
  for (const field of fields) {
    const { id } = field
    const [before, now] = [former.savedValues[id], former.values[id]]
    // Rows and links come later. Until then, those that were here stay.
    if (comesApart(field, loaded[id]) && Array.isArray(now)) [saved[id], values[id]] = [before, now]
    else values[id] = mergeValues(field, before, now, loaded[id])
  }
  return { saved, values }
}
