import { partition } from 'es-toolkit'
import type { ComponentModel, FieldValue, FieldValues, SubFormRow } from '@/core/fields'
import { rowsOf } from '@/core/fields/records'
import { isSame } from '@/core/fields/sameness'
import { t } from '@/locales'
import { showModal } from '@/platform'
import type { FormStore } from '../form/formStore'
import { findAllRows } from '../form/savedRows'
import { findSavedRows, isSharedList, mergeValues } from '../form/sharedLists'

/**
 * Lists and rows are sent whole. Without what others have done to them meanwhile, a save would undo it. `findFields` asks for
 * the record as it is now. False when the form can't go out like that: the user knows why.
 */
export async function followOthers(
  form: FormStore,
  findFields: () => Promise<FieldValues>,
): Promise<boolean> {
  const { access, formFields, changedIds, savedValues, values } = form
  const changed = formFields.filter((field) => changedIds.includes(field.id) && isSentWhole(field, values))
  const fields = changed.every(comesAlone) ? {} : await findFields()
  let hasNews = false
  for (const field of changed) {
    const { id } = field
    const stored = comesAlone(field) ? await findAllRows(access, form, id) : fields[id]
    let merged = mergeValues(field, savedValues[id], values[id], stored)
    if (field.type === 'SUBFORM') {
      // Rows that were saved a moment ago have names of their own there.
      const added = findSavedRows(field, rowsOf(savedValues[id]), stored as SubFormRow[])
      const shown = (values[id] as SubFormRow[]).map((row) => added.get(row.rowId) ?? row)
      const [isStored, isShown] = [isAmong(stored), isAmong(shown)]
      const [gone, rest] = partition(merged as SubFormRow[], (row) => isChanged(row) && !isStored(row))
      if (gone.length && !(await askToDrop(field, gone))) return false
      // Others come with the answer to the save. After a lost one, they may be the new rows of this form.
      merged = rest.filter(isShown)
    }
    hasNews ||= !isSame(merged, values[id])
    form.setValue(id, merged, 'default')
  }
  if (!hasNews) return true
  await form.catchUp()
  return form.validate()
}

function isSentWhole(field: ComponentModel, values: Readonly<FieldValues>) {
  return field.type === 'SUBFORM' ? hasChangedRow(values[field.id]) : isSharedList(field)
}

const isChanged = ({ operateType }: SubFormRow) => operateType === 'UPDATE'
const hasChangedRow = (rows: FieldValue) => Array.isArray(rows) && rows.some(isChanged)

/** A record's page leaves out its rows, and some of many links. */
const comesAlone = ({ type }: ComponentModel) => type === 'REFERENCE_RECORD' || type === 'SUBFORM'

function isAmong(rows: FieldValue) {
  const rowIds = new Set((rows as SubFormRow[]).map(({ rowId }) => rowId))
  return ({ rowId }: SubFormRow) => rowIds.has(rowId)
}

/** What was typed into rows that somebody else has deleted can only be kept by entering it anew. */
function askToDrop({ name }: ComponentModel, rows: readonly SubFormRow[]): Promise<boolean> {
  return showModal({
    title: t('uniApp.worksheetForm.rowsGone', { field: name }),
    content: rows.flatMap(({ title }) => title || []).join(', '),
    confirmText: t('button.save'),
    danger: true,
  })
}
