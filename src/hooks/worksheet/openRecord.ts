import type { Worksheet, WorksheetRecord } from '@/api/types/worksheets'
import { openPage, pageAddress } from '@/platform'

/** Opens the page of a record. `others` says how, such as through a share. */
export function openRecord(
  { applicationId, id, name }: Pick<Worksheet, 'applicationId' | 'id' | 'name'>,
  record: Pick<WorksheetRecord, 'id'>,
  viewId: string | undefined,
  others: Record<string, string>,
  path = '/pages/worksheets/worksheet-form/index',
) {
  const query = { appId: applicationId, worksheetId: id, recordId: record.id, viewId, worksheetName: name }
  return openPage(pageAddress(path, { ...query, ...others }))
}
