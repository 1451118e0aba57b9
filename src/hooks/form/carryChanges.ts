import { differenceBy } from 'es-toolkit'
import type { ComponentModel, FieldValue, FieldValues } from '@/core/fields'
import type { FormerForm } from './formSetup'
import { addLinks, linksOf } from './savedRows'
import { isSharedList, mergeLists } from './sharedLists'

/** What a field's value was before anybody changed it, and what it is now. */
interface Held {
  saved: FieldValue
  value: FieldValue
}

/**
 * A record that is loaded anew comes as the server has it. What was changed in its form until then is a change in the form
 * that takes its place, too, also when somebody else has changed the record meanwhile.
 */
export function carryChanges(loaded: FieldValues, former?: FormerForm) {
  const saved = { ...loaded }
  const values = { ...loaded }
  if (!former) return { saved, values }
  for (const field of former.formFields) {
    const { id } = field
    const held = carry(field, { saved: former.savedValues[id], value: former.values[id] }, loaded[id])
    const isCarried = field.type === 'SUBFORM' ? Array.isArray(held.value) : former.changedIds.includes(id)
    if (isCarried) [saved[id], values[id]] = [held.saved, held.value]
  }
  return { saved, values }
}

function carry(field: ComponentModel, held: Held, loaded: FieldValue): Held {
  // The rows of a sub-form come later. Until then, those that were here stay.
  if (field.type === 'SUBFORM') return held
  if (!isSharedList(field)) return { saved: loaded, value: held.value }
  if (field.type !== 'REFERENCE_RECORD')
    return { saved: loaded, value: mergeLists(held.saved, held.value, loaded) }

  const [before, now, listed] = [linksOf(held.saved), linksOf(held.value), linksOf(loaded)]
  const removed = differenceBy(before, now, ({ rowId }) => rowId)
  const added = differenceBy(now, before, ({ rowId }) => rowId)
  const kept = differenceBy(listed, removed, ({ rowId }) => rowId)
  // The record may list only some of its links. A removed one that it left out must not come back with the others.
  return { saved: addLinks(listed, removed), value: addLinks(kept, added) }
}
