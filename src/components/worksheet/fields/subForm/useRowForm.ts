import { isUndefined, omitBy, pick } from 'es-toolkit'
import type { FieldValues, SubFormRow } from '@/core/fields'
import type { RecordAccess } from '@/hooks/access/recordAccess'
import { fillNewRecord } from '@/hooks/record/fillNewRecord'
import { createFormStore, type FormStore } from '@/hooks/form/formStore'
import { useLoader } from '@/hooks/useLoader'
import type { OpenedRow } from './rowPage'
import { isNewRow } from './rows'

/** The form of one row. It knows the record around it, whose values its defaults may take over. */
export function useRowForm(access: RecordAccess, appId: string, worksheetId: string) {
  const {
    data: form,
    failure,
    load,
  } = useLoader(async ({ updateRowData: row, mayEdit, main, ...opened }: OpenedRow) => {
    const { worksheet, role } = await access.findWorksheet(worksheetId)
    const imposed = { ...opened.childPermission }
    if (!mayEdit)
      for (const { id = '' } of worksheet.components) imposed[id] = { ...imposed[id], editable: false }

    const place = isNewRow(row)
      ? ({ state: 'create' } as const)
      : { state: 'edit' as const, recordId: String(row.id) }
    // The server sends a row's values apart. Those that were changed here stand beside them. Only there, a gap means
    // that a value is left to the server.
    const values = { ...omitBy((row.fields ?? {}) as FieldValues, isUndefined), ...row }
    const shownIds = opened.referenceShowComponentIds
    // What was done to its own rows before stands in the row itself.
    const knownRows = Object.keys(row)
    return createFormStore({
      ...place,
      appId,
      access,
      worksheet,
      role,
      main,
      shownIds,
      imposed,
      values,
      knownRows,
      isResumed: !opened.isAdded,
    })
  })

  async function open(row: OpenedRow) {
    if ((await load(row)) && !form.value!.isResumed) void fillNewRecord(form.value!, access)
  }

  return { form, failure, open }
}

/**
 * The row with what its form holds now, and nothing that the form knows besides. In a saved one, only what was changed stands
 * beside `fields`: others may have changed the rest when it is saved.
 */
export function takeRow(
  row: SubFormRow,
  { fields, values, changedIds, isLeft, model }: FormStore,
): SubFormRow {
  const own = Object.fromEntries(fields.map(({ id }) => [id, values[id]]))
  const left = Object.fromEntries(fields.flatMap(({ id }) => (isLeft(id) ? [[id, undefined]] : [])))
  const rest = { ...left, title: model.getRecordTitleValue(own), isUnfinished: undefined }
  if (isNewRow(row)) return { ...row, ...own, rowId: row.rowId, fields: undefined, ...rest }
  return { ...row, ...pick(own, [...changedIds]), fields: own, ...rest }
}
