import type { Attachment } from '@/core/fields/types'
import { publicRequest } from './client/publicRequest'
import type { RequestOptions } from './client/requestClient'
import { onceFor, Service, tenantPublic, worksheetPublic } from './service'
import type { LinkAnswer, PublicFormDefinition } from './types/shares'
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
  getPublicWorksheet = (worksheetId: string, query?: object, options?: RequestOptions) =>
    publicRequest.get<Worksheet>(worksheetPublic`/worksheets/${worksheetId}`, query, options)
  getPublicRecord = (recordId: string, query?: object, options?: RequestOptions) =>
    publicRequest.get<WorksheetRecord>(worksheetPublic`/records/${recordId}`, query, options)
  getPublicRecords = (query: object, options?: RequestOptions) =>
    publicRequest.getPage<WorksheetRecord>(worksheetPublic`/records`, query, options)
  getPublicRecordsByWorksheetId = (worksheetId: string, query: RecordQuery, options?: RequestOptions) =>
    publicRequest.getPage<WorksheetRecord>(
      worksheetPublic`/worksheets/${worksheetId}/records`,
      query,
      options,
    )
  publicWorksheetsSwitches = (worksheetId: string) =>
    publicRequest.getPage<{ worksheetSwitchConfigs: WorksheetSwitchConfig[] }>(
      worksheetPublic`/worksheets/${worksheetId}/function_switchs`,
    )

  getWorksheetShares = (query: { shareId: string }) =>
    publicRequest.get<PublicFormDefinition>(worksheetPublic`/worksheets/get_public_form`, query)
  submitWorksheetShares = (body: PublicFormSubmission, creationKey: string) =>
    publicRequest.put(worksheetPublic`/records`, body, onceFor(creationKey))
  getPublicReferenceRecords = (worksheetId: string, componentId: string, query: object) =>
    publicRequest.getPage<WorksheetRecord>(
      worksheetPublic`/worksheets/${worksheetId}/components/${componentId}/get_reference_records`,
      query,
    )
  /** The regions below one; 0 asks for the top level. */
  getPublicCountries = (query: { parentCode: string | 0 }) =>
    publicRequest.getList<Region>(worksheetPublic`/countries`, query)
  /** True when no other record holds the value. */
  publicFormCheckFieldUnique = (body: UniqueCheck & { shareId?: string }) =>
    publicRequest.post<boolean>(worksheetPublic`/records/check_field_unique`, body)
  publicFormBatchCheckFieldUnique = (body: object) =>
    publicRequest.post(worksheetPublic`/records/check_fields_unique`, body)
  getPublicFormRules = (worksheetId: string) =>
    publicRequest.get(worksheetPublic`/worksheets/${worksheetId}/business_rules`)

  /** `password`: the code that the link asks for. */
  getPublicRecordShares = (shareId: string, query: { password?: string }) =>
    publicRequest.get<LinkAnswer>(worksheetPublic`/record_shares/${shareId}`, query)
  publicPrintRecords = (shareId: string, body: object) =>
    publicRequest.post(worksheetPublic`/record_shares/${shareId}/print`, body)
  publicGetPrintTemplate = (shareId: string) =>
    publicRequest.get(worksheetPublic`/record_shares/${shareId}/print_templates`)

  publicWorksheetUpload = (body: object) => publicRequest.post(tenantPublic`/attachments`, body)
  getPublicUploadKeys = (query: object) =>
    publicRequest.get(tenantPublic`/attachments/get_upload_keys`, query)
  /** Registers a file that already lies in the object store. */
  uploadPublicAppendFile = (body: { path: string; name: string; functionName: string }) =>
    publicRequest.post<Attachment>(tenantPublic`/attachments/append_files`, body)
}
