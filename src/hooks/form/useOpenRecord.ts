import { computed, ref, shallowRef } from 'vue'
import type { ComponentPermission, Worksheet } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import { t } from '@/locales'
import { createFormStore, type FormStore } from './formStore'
import { loadFormWorksheet, type FormWorksheet } from './loadFormWorksheet'
import { createMemberServices } from './memberServices'
import { roundRecordDigits } from './roundRecordDigits'

/** One record of a worksheet in its form. */
export function useOpenRecord(place: { appId: string; worksheetId: string; viewId: string }) {
  const { appId, worksheetId, viewId } = place
  const services = createMemberServices(worksheetId)

  const form = shallowRef<FormStore>()
  const app = shallowRef<FormWorksheet['app']>()
  const failed = ref(false)
  let latest: symbol | undefined

  /** As it is saved, whatever is being typed. */
  const title = computed(() => {
    if (!form.value) return ''
    const { worksheet, model, savedValues } = form.value
    if (worksheet.workSheetTitleType === 'CUSTOM') return worksheet.customTitle ?? ''
    return model.getRecordTitleValue(savedValues) || t('e.worksheetRecord.unnamed')
  })

  /** Shows a record as the server holds it now, unless another one is asked for meanwhile. */
  async function open(recordId: string) {
    const mine = (latest = Symbol(recordId))
    failed.value = false
    try {
      const [loaded, { data }] = await Promise.all([
        loadFormWorksheet(appId, worksheetId),
        WorksheetApi.getInstance().getRecordById(worksheetId, recordId, { viewId }),
      ])
      if (latest !== mine) return
      // The user may have gone on typing after a save.
      if (form.value?.recordId === recordId && form.value.isEdited) return

      const { role } = loaded
      const worksheet = withPermissions(loaded.worksheet, data.componentPermissions)
      const values = roundRecordDigits(worksheet.components, data.fields)
      app.value = loaded.app
      form.value = createFormStore({
        ...services,
        ...place,
        state: 'edit',
        worksheet,
        role,
        recordId,
        values,
      })
    } catch {
      if (latest === mine) failed.value = true
    }
  }

  return { form, app, title, failed, open }
}

/** A role may change less in some records, such as those of other people, than in the worksheet. */
function withPermissions(worksheet: Worksheet, componentPermissions?: ComponentPermission[]): Worksheet {
  const { worksheetPermission } = worksheet
  if (!worksheetPermission || !componentPermissions) return worksheet
  return { ...worksheet, worksheetPermission: { ...worksheetPermission, componentPermissions } }
}
