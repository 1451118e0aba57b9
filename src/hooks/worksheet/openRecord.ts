import type { Worksheet, WorksheetRecord } from '@/api/types/worksheets'
import { openPage, pageAddress } from '@/platform'

/** Opens the page of a record. One that is reached through another record stands in no list. */
export function openRecord(
  { applicationId, id, name }: Pick<Worksheet, 'applicationId' | 'id' | 'name'>,
  record: Pick<WorksheetRecord, 'id'>,
  viewId: string | undefined,
  reached: { fromType?: 'REFERENCE_RECORD'; shareType?: 'SHAREVIEW' } = {},
) {
  const place = { appId: applicationId, worksheetId: id, recordId: record.id, viewId }
  return openPage(
    pageAddress('/pages/worksheets/worksheet-form/index', { ...place, worksheetName: name, ...reached }),
  )
}
