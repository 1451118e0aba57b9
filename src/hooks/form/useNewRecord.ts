import { ref, shallowRef } from 'vue'
import type { Worksheet } from '@/api/types/worksheets'
import type { FieldValues } from '@/core/fields'
import { formatByDateGranularity } from '@/core/time'
import type { MainRecord } from './formSetup'
import { createFormStore, type FormStore } from './formStore'
import { loadFormWorksheet } from './loadFormWorksheet'
import { createMemberServices } from './memberServices'

/** The day of a calendar that was tapped, and the field that it belongs to. */
interface StartDate {
  componentId?: string
  value?: string
}

/** The form of a record that doesn't exist yet. */
export function useNewRecord(
  place: { appId: string; worksheetId: string; viewId: string },
  startDate: StartDate,
) {
  const services = createMemberServices(place.worksheetId)

  const form = shallowRef<FormStore>()
  const failed = ref(false)

  /** Begins with the default values, whatever the form held before. */
  async function start(main?: MainRecord) {
    form.value = undefined
    failed.value = false
    try {
      const { worksheet, role } = await loadFormWorksheet(place.appId, place.worksheetId)
      const values = toFieldValues(worksheet, startDate)
      form.value = createFormStore({ ...services, ...place, state: 'create', worksheet, role, values, main })
      void form.value.fillDefaults()
    } catch {
      failed.value = true
    }
  }

  return { form, failed, start }
}

function toFieldValues({ components }: Worksheet, { componentId, value }: StartDate): FieldValues {
  const field = value ? components.find(({ id }) => id === componentId) : undefined
  return field?.id ? { [field.id]: formatByDateGranularity(value, field.extra?.dateFormatter) } : {}
}
