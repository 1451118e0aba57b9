import type { WorksheetRecord } from '@/api/types/worksheets'
import type { ComponentModel } from '@/core/fields'
import type { RuleEffects } from '@/core/rules'
import type { MainRecord } from '@/hooks/form/formSetup'
import { openRecord } from '@/hooks/worksheet/openRecord'
import { openPage, pageAddress } from '@/platform'

/** The worksheet that a reference field leads to, as the field's definition describes it. */
interface LinkedWorksheet {
  id: string
  applicationId: string
  name: string
  views?: { id: string }[]
}

const worksheetOf = ({ referenceWorksheet }: ComponentModel) =>
  referenceWorksheet as unknown as LinkedWorksheet | null | undefined

/** Opens a linked record. The rules of the record that links it have a say in its fields. */
export function openLinkedRecord(
  field: ComponentModel,
  record: { id?: string },
  rules: Record<string, RuleEffects>,
) {
  const worksheet = worksheetOf(field)
  if (!worksheet || !record.id) return
  const place = { id: record.id }
  const page = openRecord(worksheet, place, worksheet.views?.[0]?.id, { fromType: 'REFERENCE_RECORD' })
  page.emit('referenceRecordBusiness', rules)
}

/**
 * Opens the form of a new record that is about to be linked. `created` comes with each record that is made there, and when the
 * user is done. `awaitedBy` names the field where the page may outlive the form.
 */
export function openNewLinkedRecord(
  { worksheetId, fields, values }: MainRecord,
  field: ComponentModel,
  created: (record?: WorksheetRecord) => void,
  awaitedBy?: string,
) {
  const worksheet = worksheetOf(field)
  if (!worksheet) return
  const place = {
    appId: worksheet.applicationId,
    worksheetId: worksheet.id,
    viewId: worksheet.views?.[0]?.id,
    awaitedBy,
  }
  const page = openPage(
    pageAddress('/pages/worksheets/worksheet-form/create', { ...place, type: 'REFERENCE_RECORD' }),
  )
  page.emit('acceptDataFromOpenerPage', { worksheetId, fields, values, linkedBy: field.id })
  page.on('createReferenceRecord', ({ record }) => created(record))
}
