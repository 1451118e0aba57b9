import type { Attachment } from '@/core/fields/types'
import { apiRequest } from './client/apiRequest'
import { Service, tenantPublic, worksheetPublic } from './service'
import type { PageResult } from './types/replies'
import type {
  PublicFormSubmission,
  RecordQuery,
  Region,
  UniqueCheck,
  Worksheet,
  WorksheetRecord,
  WorksheetSwitchConfig,
} from './types/worksheets'

/** What shared forms, views and records need while nobody is signed in. */
export class PublicWorksheetApi extends Service {
  getPublicWorksheet = (worksheetId: string, query?: object) =>
    apiRequest.get<Worksheet>(worksheetPublic`/worksheets/${worksheetId}`, query)
  getPublicRecord = (recordId: string, query?: object) =>
    apiRequest.get<WorksheetRecord>(worksheetPublic`/records/${recordId}`, query)
  getPublicRecords = (query: object) =>
    apiRequest.get<PageResult<WorksheetRecord>>(worksheetPublic`/records`, query)
  getPublicRecordsByWorksheetId = (worksheetId: string, query: RecordQuery) =>
    apiRequest.get<PageResult<WorksheetRecord>>(worksheetPublic`/worksheets/${worksheetId}/records`, query)
  publicWorksheetsSwitches = (worksheetId: string) =>
    apiRequest.get<PageResult<{ worksheetSwitchConfigs: WorksheetSwitchConfig[] }>>(
      worksheetPublic`/worksheets/${worksheetId}/function_switchs`,
    )

  getWorksheetShares = (query: { shareId: string }) =>
    apiRequest.get<Worksheet & { worksheetId: string }>(worksheetPublic`/worksheets/get_public_form`, query)
  submitWorksheetShares = (body: PublicFormSubmission) => apiRequest.put(worksheetPublic`/records`, body)
  getPublicReferenceRecords = (worksheetId: string, componentId: string, query: object) =>
    apiRequest.get<PageResult<WorksheetRecord>>(
      worksheetPublic`/worksheets/${worksheetId}/components/${componentId}/get_reference_records`,
      query,
    )
  /** The regions below one; 0 asks for the top level. */
  getPublicCountries = (query: { parentCode: string | 0 }) =>
    apiRequest.get<Region[]>(worksheetPublic`/countries`, query)
  /** True when no other record holds the value. */
  publicFormCheckFieldUnique = (body: UniqueCheck) =>
    apiRequest.post<boolean>(worksheetPublic`/records/check_field_unique`, body)
  publicFormBatchCheckFieldUnique = (body: object) =>
    apiRequest.post(worksheetPublic`/records/check_fields_unique`, body)
  getPublicFormRules = (worksheetId: string) =>
    apiRequest.get(worksheetPublic`/worksheets/${worksheetId}/business_rules`)

  getPublicRecordShares = (shareId: string, query?: object) =>
    apiRequest.get<Worksheet & { worksheetId: string; viewId: string }>(
      worksheetPublic`/record_shares/${shareId}`,
      query,
    )
  publicPrintRecords = (shareId: string, body: object) =>
    apiRequest.post(worksheetPublic`/record_shares/${shareId}/print`, body)
  publicGetPrintTemplate = (shareId: string) =>
    apiRequest.get(worksheetPublic`/record_shares/${shareId}/print_templates`)

  publicWorksheetUpload = (body: object) => apiRequest.post(tenantPublic`/attachments`, body)
  getPublicUploadKeys = (query: object) => apiRequest.get(tenantPublic`/attachments/get_upload_keys`, query)
  /** Registers a file that already lies in the object store. */
  uploadPublicAppendFile = (body: { path: string; name: string; functionName: string }) =>
    apiRequest.post<Attachment>(tenantPublic`/attachments/append_files`, body)
}
