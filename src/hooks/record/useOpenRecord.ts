import { computed, shallowRef } from 'vue'
import type { RequestOptions } from '@/api/client/requestClient'
import type { ComponentPermission, Worksheet } from '@/api/types/worksheets'
import { namesNewOption, type FieldValues } from '@/core/fields'
import { t } from '@/locales'
import { appEvents } from '@/platform'
import type { RecordAccess } from '../access/recordAccess'
import { useLoader } from '../useLoader'
import type { FormSetup } from '../form/formSetup'
import { createFormStore, type FormStore } from '../form/formStore'
import { useKeptTyping } from '../form/keptTyping'

/** One record of a worksheet in its form. */
export function useOpenRecord(
  access: RecordAccess,
  place: Pick<FormSetup, 'imposed'> & { appId: string; worksheetId: string; viewId: string },
) {
  const { worksheetId, viewId } = place
  const form = shallowRef<FormStore>()
  const takeTyping = useKeptTyping(() => form.value)
  const {
    data: loaded,
    failure,
    load,
    outdate,
  } = useLoader(async (recordId: string, options?: RequestOptions) => {
    const [opened, record] = await Promise.all([
      access.findWorksheet(worksheetId),
      access.findRecord(worksheetId, recordId, viewId, options),
    ])
    const isOutdated = hasNewOptions(opened.worksheet, record.fields)
    const current = isOutdated ? await access.findWorksheet(worksheetId, true) : opened
    await form.value?.settled()
    return [current, record] as const
  })

  /** Shows a record as the server holds it now. False when it can't, or when another one is asked for meanwhile. */
  async function open(recordId: string, options?: RequestOptions): Promise<boolean> {
    if (!(await load(recordId, options))) return false
    const [, record] = loaded.value!
    appEvents.emit('recordRead', { worksheetId, recordId, record })
    show(recordId)
    return true
  }

  function show(recordId: string) {
    const [{ worksheet: definition, role }, { rowId, fields, componentPermissions }] = loaded.value!
    const isLocked = access.way.may === 'read'
    form.value = createFormStore({
      ...place,
      access,
      state: 'edit',
      isLocked,
      worksheet: withPermissions(definition, componentPermissions),
      role,
      recordId,
      values: { ...fields, rowId },
      former: form.value?.recordId === recordId ? form.value : takeTyping(recordId),
    })
  }

  return {
    form,
    /** Visitors may be shown a record without the field that it is called by. */
    title: computed(() => {
      if (!form.value) return ''
      return (!access.isMember && loaded.value?.[1].title) || recordTitle(form.value)
    }),
    mayDelete: () => loaded.value?.[1].deleteFlag !== false,
    failure,
    open,
    outdate,
  }
}

const hasNewOptions = ({ components }: Worksheet, fields: FieldValues) =>
  (components ?? []).some((field) => namesNewOption(field, fields[field.id ?? '']))

/** What a record is called as it is saved, whatever is being typed. */
export function recordTitle({ worksheet, model, savedValues }: FormStore): string {
  if (worksheet.workSheetTitleType === 'CUSTOM') return worksheet.customTitle ?? ''
  return model.getRecordTitleValue(savedValues) || t('e.worksheetRecord.unnamed')
}

/** A role may change less in some records, such as those of other people, than in the worksheet. */
export function withPermissions(
  worksheet: Worksheet,
  componentPermissions?: ComponentPermission[],
): Worksheet {
  const { worksheetPermission } = worksheet
  if (!worksheetPermission || !componentPermissions) return worksheet
  return { ...worksheet, worksheetPermission: { ...worksheetPermission, componentPermissions } }
}
