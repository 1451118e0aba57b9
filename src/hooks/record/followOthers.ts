import { keyBy } from 'es-toolkit'
import type { ComponentModel, FieldValue, FieldValues, SubFormRow } from '@/core/fields'
import { readValue } from '@/core/fields/records'
import type { FormStore } from '../form/formStore'
import { isSame } from '../form/formValues'
import { findAllRows, renewRest } from '../form/savedRows'
import { isSharedList, mergeLists } from '../form/sharedLists'

/**
 * Lists and rows are sent whole. Without what others have done to them meanwhile, a save would undo it. `findFields` asks for
 * the record as it is now.
 */
export async function followOthers(form: FormStore, findFields: () => Promise<FieldValues>): Promise<void> {
  const { access, formFields, changedIds, savedValues, values } = form
  const changed = formFields.filter((field) => changedIds.includes(field.id) && isSentWhole(field, values))
  const fields = changed.every(comesAlone) ? {} : await findFields()
  let hasNews = false
  for (const field of changed) {
    const { id } = field
    const stored = comesAlone(field) ? await findAllRows(access, form, id) : fields[id]
    const merge = field.type === 'SUBFORM' ? mergeRows(field) : mergeLists
    const merged = merge(savedValues[id], values[id], stored)
    hasNews ||= !isSame(merged, values[id])
    form.setValue(id, merged, 'default')
  }
  if (hasNews) await form.catchUp()
}

function isSentWhole(field: ComponentModel, values: Readonly<FieldValues>) {
  return field.type === 'SUBFORM' ? hasChangedRow(values[field.id]) : isSharedList(field)
}

const hasChangedRow = (rows: FieldValue) =>
  Array.isArray(rows) && rows.some((row: SubFormRow) => row.operateType === 'UPDATE')

/** A record's page leaves out its rows, and some of many links. */
const comesAlone = ({ type }: ComponentModel) => type === 'REFERENCE_RECORD' || type === 'SUBFORM'

/** The same for the rows of a sub-form, which hold lists, too. */
function mergeRows({ referenceWorksheetComponents }: ComponentModel): typeof mergeLists {
  const lists = ((referenceWorksheetComponents ?? []) as ComponentModel[]).filter(isSharedList)
  return (before, changed, stored) => {
    const [old, latest] = [before, stored].map((rows) => keyBy(rows as SubFormRow[], ({ rowId }) => rowId))
    return renewRest(changed as SubFormRow[], stored as SubFormRow[]).map((row) => {
      const [was, is] = [old![row.rowId], latest![row.rowId]]
      if (!was || !is) return row
      const own = lists.filter(({ id }) => id in row)
      const merged = own.map(({ id }) => [
        id,
        mergeLists(readValue(was, id), readValue(row, id), readValue(is, id)),
      ])
      return { ...row, ...Object.fromEntries(merged) }
    })
  }
}
