import { ref, shallowRef } from 'vue'
import type { FieldValues, SubFormRow } from '@/core/fields'
import { createFormStore, type FormStore } from '@/hooks/form/formStore'
import { loadFormWorksheet } from '@/hooks/form/loadFormWorksheet'
import { createMemberServices } from '@/hooks/form/memberServices'
import type { OpenedRow } from './rowPage'
import { isNewRow } from './rows'

/** The form of one row. It knows the record around it, whose values its defaults may take over. */
export function useRowForm(appId: string, worksheetId: string) {
  const form = shallowRef<FormStore>()
  const failed = ref(false)

  async function open({ updateRowData: row, isAdded, mayEdit, main, ...opened }: OpenedRow) {
    failed.value = false
    try {
      const { worksheet, role } = await loadFormWorksheet(appId, worksheetId)
      const shownIds = opened.referenceShowComponentIds
      const imposed = { ...opened.childPermission }
      if (!mayEdit)
        for (const { id = '' } of worksheet.components) imposed[id] = { ...imposed[id], editable: false }

      const place = isNewRow(row)
        ? ({ state: 'create' } as const)
        : { state: 'edit' as const, recordId: String(row.id) }
      // The server sends a row's values apart. Those that were changed here stand beside them.
      const values = { ...(row.fields as FieldValues | undefined), ...row }
      const setup = { ...place, appId, worksheet, role, main, shownIds, imposed, values }
      form.value = createFormStore({ ...createMemberServices(worksheetId), ...setup })
      if (isAdded) void form.value.fillDefaults()
    } catch {
      failed.value = true
    }
  }

  return { form, failed, open }
}

/** The row with what its form holds now, and nothing that the form knows besides. */
export function takeRow(row: SubFormRow, { fields, values, model }: FormStore): SubFormRow {
  const own = Object.fromEntries(fields.map(({ id }) => [id, values[id]]))
  return { ...row, ...own, fields: undefined, title: model.getRecordTitleValue(own) }
}
