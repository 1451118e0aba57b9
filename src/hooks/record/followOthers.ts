import type { ComponentModel, FieldValues } from '@/core/fields'
import type { FormStore } from '../form/formStore'
import { findAllRows } from '../form/savedRows'
import { isSharedList, mergeLists } from '../form/sharedLists'

/**
 * Lists are sent whole. Without what others have done to them meanwhile, a save would undo it. `findFields` asks for the record
 * as it is now.
 */
export async function followOthers(form: FormStore, findFields: () => Promise<FieldValues>): Promise<void> {
  const { access, formFields, changedIds, savedValues, values } = form
  const changed = formFields.filter((field) => changedIds.includes(field.id) && isSharedList(field))
  const fields = changed.every(isLink) ? {} : await findFields()
  for (const field of changed) {
    const { id } = field
    const stored = isLink(field) ? await findAllRows(access, form, id) : fields[id]
    form.setValue(id, mergeLists(savedValues[id], values[id], stored), 'default')
  }
}

const isLink = ({ type }: ComponentModel) => type === 'REFERENCE_RECORD'
