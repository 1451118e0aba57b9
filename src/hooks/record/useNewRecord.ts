import type { Worksheet } from '@/api/types/worksheets'
import type { FieldValues } from '@/core/fields'
import { formatByDateGranularity } from '@/core/time'
import { coreContext } from '@/locales'
import type { RecordAccess } from '../access/recordAccess'
import { useLoader } from '../useLoader'
import type { MainRecord } from '../form/formSetup'
import { createFormStore } from '../form/formStore'
import { useKeptTyping } from '../form/keptTyping'
import { fillNewRecord } from './fillNewRecord'
import { linkToMain } from './linkToMain'
import { findOpenDate } from './startDate'

/** The day of a calendar that was tapped, and the field that it belongs to. */
interface StartDate {
  componentId?: string
  value?: string
}

/** The form of a record that doesn't exist yet. */
export function useNewRecord(
  access: RecordAccess,
  place: { appId: string; worksheetId: string; viewId: string; isLocked?: boolean },
  startDate: StartDate = {},
) {
  const {
    data: form,
    failure,
    load,
  } = useLoader(async (main?: MainRecord) => {
    const { worksheet, role } = await access.findWorksheet(place.worksheetId)
    const former = takeTyping()
    const values = former?.savedValues ?? {
      ...linkToMain(worksheet, main),
      ...toFieldValues(worksheet, role, startDate),
    }
    return createFormStore({
      ...place,
      access,
      state: 'create',
      worksheet,
      role,
      values,
      main,
      former,
    })
  })
  const takeTyping = useKeptTyping(() => form.value)

  /** Begins with the default values, whatever the form held before. */
  async function start(main?: MainRecord) {
    form.value = undefined
    if ((await load(main)) && !form.value!.isResumed) void fillNewRecord(form.value!, access)
  }

  return { form, failure, start }
}

/** A new record begins on the day that was tapped. */
function toFieldValues(
  worksheet: Worksheet,
  role: string | undefined,
  { componentId, value }: StartDate,
): FieldValues {
  const field = findOpenDate(worksheet, role, componentId)
  if (!field?.id || !value) return {}
  return { [field.id]: formatByDateGranularity(value, field.extra?.dateFormatter, coreContext) }
}
