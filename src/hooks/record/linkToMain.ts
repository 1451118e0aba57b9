import type { Worksheet } from '@/api/types/worksheets'
import { hasValue, settingsOf, type Component, type FieldValues, type LinkedRecord } from '@/core/fields'
import type { MainRecord } from '../form/formSetup'
import { linksOf } from '../form/savedRows'

/** A new record that is opened from another one links back to it, where both sides show the link. */
export function linkToMain({ components }: Pick<Worksheet, 'components'>, main?: MainRecord): FieldValues {
  if (!main) return {}
  const field = components.find((own) => leadsBack(own, main))
  return field?.id ? { [field.id]: [describeMain(field, main)] } : {}
}

/** Whether a new record still does so. Its user may have chosen another one. */
export const isLinkedToMain = (values: Readonly<FieldValues>) =>
  Object.values(values).some((value) => linksOf(value).some(({ toWayProduce }) => toWayProduce))

function leadsBack(field: Component, { worksheetId, linkedBy }: MainRecord) {
  return (
    field.type === 'REFERENCE_RECORD' &&
    field.referenceRelationType === 'TWO_WAY' &&
    field.referenceWorksheetId === worksheetId &&
    (!linkedBy || !field.referenceSourceId || field.referenceSourceId === linkedBy)
  )
}

/** Without a `rowId` the main record isn't saved yet: it makes the link itself, once it is. */
function describeMain(field: Component, { fields, values }: MainRecord): LinkedRecord {
  const { searchComponentId } = settingsOf(field, 'REFERENCE_RECORD')?.searchSetting ?? {}
  const named = fields.find(({ id, titleFlag }) => (searchComponentId ? id === searchComponentId : titleFlag))
  const name = values[named?.id ?? '']
  // A new row has names that only its form knows.
  const { id, rowId = '' } = values.operateType === 'CREATE' ? {} : (values as Partial<LinkedRecord>)
  return {
    id,
    rowId,
    // As its own page calls it. What has no title yet is named where it is shown.
    title: hasValue(name) ? named?.formatString(name) : '',
    toWayProduce: true,
    fields: { ...values, [field.referenceSourceId ?? '']: [] },
  }
}
