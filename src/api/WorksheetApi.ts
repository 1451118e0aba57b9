import { pick } from 'es-toolkit'
import type { Attachment } from '@/core/fields'
import { apiRequest } from './client/apiRequest'
import type { RequestOptions } from './client/requestClient'
import { filled, fillRecord, fillSection, fillWorksheet, pageFilled } from './gaps'
import { PublicWorksheetApi } from './PublicWorksheetApi'
import { recordQuestion, recordsQuestion, worksheetQuestion } from './firstQuestions'
import { onceFor, worksheet, worksheetPublic } from './service'
import { withoutSystemColumns } from './systemColumns'
import type { ApiReply, PageQuery } from './types/replies'
import type {
  OperationLog,
  PrintOptions,
  RecordForm,
  RecordQuery,
  RecordShareLink,
  ReferenceChange,
  Section,
  SectionItem,
  UniqueCheck,
  Worksheet,
  WorksheetRecord,
  WorksheetView,
} from './types/worksheets'
import { WorksheetSettingsApi } from './WorksheetSettingsApi'

const shared = PublicWorksheetApi.getInstance()
const asFile = { responseType: 'blob' } as const

/** Worksheets with everything that defines them, and their records. */
export class WorksheetApi extends WorksheetSettingsApi {
  get = (query: PageQuery & { applicationId: string; search?: string; subWorksheetFlag?: boolean }) =>
    apiRequest.getPage<SectionItem>(worksheet`/worksheets`, query)
  getWorkSheets = this.get
  getAppWorkSheets = (applicationId: string) =>
    apiRequest.getPage<Worksheet>(worksheet`/worksheets`, { applicationId })
  getSections = (applicationId: string) =>
    apiRequest
      .getPage<Section>(worksheet`/applications/${applicationId}/sections`)
      .then(pageFilled(fillSection))

  /** Leaves out the columns that the server keeps itself, unless asked for them. */
  find = async (
    _applicationId: string,
    worksheetId: string,
    query: object = {},
    keepSystem = false,
    options?: RequestOptions,
  ) => {
    const reply = filled(fillWorksheet)(
      await apiRequest.get<Worksheet>(...worksheetQuestion(worksheetId, query), options),
    )
    return keepSystem ? reply : { ...reply, data: withoutSystemColumns(reply.data) }
  }
  getWorksheetLists = (worksheetId: string, keepSystem = false, options?: RequestOptions) =>
    this.find('', worksheetId, {}, keepSystem, options)
  /** The server takes the settings whole, so those that others have changed meanwhile are read first. */
  update = async (
    applicationId: string,
    worksheetId: string,
    changes: Partial<Pick<SectionItem, 'name' | 'icon'>>,
    keepSystem = false,
  ): Promise<ApiReply<Worksheet>> => {
    const { data } = await this.getSections(applicationId)
    const listed = data.records.flatMap(({ worksheets }) => worksheets).find(({ id }) => id === worksheetId)
    const reply = await apiRequest.put<Worksheet>(worksheet`/worksheets/${worksheetId}`, {
      id: worksheetId,
      applicationId,
      type: 'WORKSHEET',
      ...(listed && pick(listed, ['name', 'icon', 'hide'])),
      ...changes,
      // The views stay as they are.
      views: null,
      subWorksheetFlag: false,
      hoverFlag: false,
    })
    return keepSystem ? reply : { ...reply, data: withoutSystemColumns(reply.data) }
  }
  create = (applicationId: string, sectionId: string, body: object, creationKey: string) =>
    apiRequest.post(worksheet`/worksheets`, { applicationId, sectionId, ...body }, onceFor(creationKey))
  copy = (worksheetId: string, body: { sectionId: string; copyRecordFlag: boolean }, creationKey: string) =>
    apiRequest.post<Worksheet>(worksheet`/worksheets/${worksheetId}/copy`, body, onceFor(creationKey))
  /** Into another section. */
  move = (applicationId: string, worksheetId: string, body: { sectionId: string }) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/move`, { ...body, applicationId })
  delete = (applicationId: string, worksheetId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}`, { applicationId })
  batchSort = (applicationId: string, sectionId: string, body: object) =>
    apiRequest.put(worksheet`/applications/${applicationId}/sections/${sectionId}/batch_sort`, body)
  subFormToWorksheet = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/sub_form_to_worksheet`, body)
  uploadAttachment = (body: object) => apiRequest.post(worksheet`/attachments`, body)
  exportTemplate = (worksheetId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/export_template`, {}, asFile)

  // Components
  updateComponents = (applicationId: string, worksheetId: string, components: object[]) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/components`, { applicationId, components })
  updateComponent = (worksheetId: string, componentId: string, component: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/components/${componentId}`, component)

  // Views
  getView = (worksheetId: string, query?: object) =>
    apiRequest.getPage<WorksheetView>(worksheet`/worksheets/${worksheetId}/views`, query)
  createView = (
    applicationId: string,
    worksheetId: string,
    body: Partial<WorksheetView>,
    creationKey: string,
  ) =>
    apiRequest.post(
      worksheet`/worksheets/${worksheetId}/views`,
      { applicationId, ...body },
      onceFor(creationKey),
    )
  updateView = (applicationId: string, worksheetId: string, viewId: string, body: Partial<WorksheetView>) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/views/${viewId}`, { applicationId, ...body })
  copyView = (applicationId: string, worksheetId: string, viewId: string) =>
    apiRequest.post<WorksheetView>(worksheet`/worksheets/${worksheetId}/views/${viewId}/copy`, {
      applicationId,
    })
  deleteView = (applicationId: string, worksheetId: string, viewId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/views/${viewId}`, { applicationId })
  /** Takes the view ids in their new order. */
  sortViewRecords = (worksheetId: string, viewIds: string[]) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/views/batch_sort`, { viewIds })

  // Records
  getRecords = (worksheetId: string, query: RecordQuery, options?: RequestOptions) =>
    apiRequest
      .getPage<WorksheetRecord>(...recordsQuestion(worksheetId, query), options)
      .then(pageFilled(fillRecord))
  getRecordById = (
    worksheetId: string,
    recordId: string,
    query: { viewId?: string } = {},
    options?: RequestOptions,
  ) =>
    apiRequest
      .get<WorksheetRecord>(...recordQuestion(worksheetId, recordId, query), options)
      .then(filled(fillRecord))
  createRecord = (applicationId: string, worksheetId: string, body: RecordForm, creationKey: string) =>
    apiRequest.post<WorksheetRecord>(
      worksheet`/worksheets/${worksheetId}/records`,
      { applicationId, ...body },
      onceFor(creationKey),
    )
  /** What the server has made of it has to be asked for. */
  updateRecord = (applicationId: string, worksheetId: string, recordId: string, body: RecordForm) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/records/${recordId}`, {
      applicationId,
      ...body,
    })
  deleteRecord = (worksheetId: string, recordId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/records/${recordId}`)
  batchDeleteRecords = (worksheetId: string, body: { recordIds: string[]; viewId?: string }) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/records/batch_delete`, body)
  copyRecords = (worksheetId: string, body: { recordIds: string[] }, creationKey: string) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/records/batch_copy`, body, onceFor(creationKey))
  updateWorksheetTable = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/records/batch_update`, body)
  importRecords = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/records/import`, body)
  /** The answer is the file itself. */
  exportRecords = (worksheetId: string, body: { recordIds: string[] }) =>
    apiRequest.request<Blob>({
      ...asFile,
      url: worksheet`/worksheets/${worksheetId}/records/export`,
      data: body,
      method: 'POST',
    })
  /** The options travel under the name of the template. */
  printRecords = (worksheetId: string, recordId: string, templateId: PrintOptions) =>
    apiRequest.post<Attachment[]>(worksheet`/worksheets/${worksheetId}/records/${recordId}/print`, {
      templateId,
    })
  usingLogList = (worksheetId: string, recordId: string, query: PageQuery) =>
    apiRequest.getPage<OperationLog>(
      worksheet`/worksheets/${worksheetId}/records/${recordId}/get_operation_logs`,
      query,
    )
  uploadDownloadFileLog = (worksheetId: string, recordId: string, body: { event: string; data: object }) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/records/${recordId}/logs`, body)
  /** True when no other record holds the value. */
  worksheetCheckFieldUnique = (worksheetId: string, body: UniqueCheck) =>
    apiRequest.post<boolean>(worksheet`/worksheets/${worksheetId}/records/check_field_unique`, body)

  // Linked records
  getReferenceRecords = (worksheetId: string, componentId: string, query: object) =>
    apiRequest.getPage<WorksheetRecord>(
      worksheet`/worksheets/${worksheetId}/components/${componentId}/get_reference_records`,
      query,
    )
  updateReferenceRecords = (worksheetId: string, componentId: string, body: ReferenceChange) =>
    apiRequest.post(
      worksheet`/worksheets/${worksheetId}/components/${componentId}/update_reference_records`,
      body,
    )

  // Links to a record
  getRecordShareOuterUrl = (query: object, options?: RequestOptions) =>
    apiRequest.get<RecordShareLink>(worksheet`/record_shares/getShareUrl`, query, options)
  updateRecordShareOuterUrl = (shareId: string, body: object) =>
    apiRequest.put(worksheet`/record_shares/${shareId}`, body)
  deleteRecordShareOuterUrl = (shareId: string) => apiRequest.delete(worksheet`/record_shares/${shareId}`)
  // Public endpoints. The app calls them through `PublicWorksheetApi`.
  getWorksheetShares = shared.getWorksheetShares
  submitWorksheetShares = shared.submitWorksheetShares
  getPublicWorksheet = shared.getPublicWorksheet
  getPublicReferenceRecords = shared.getPublicReferenceRecords
  getPublicCountries = shared.getPublicCountries
  publicFormCheckFieldUnique = shared.publicFormCheckFieldUnique
  getPublicFormRules = shared.getPublicFormRules
  getPublicRecordShares = shared.getPublicRecordShares
  publicWorksheetsSwitches = shared.publicWorksheetsSwitches
  getPublicRecords = shared.getPublicRecordsByWorksheetId
  /** Without a record id, the record that the query's share names. */
  getPublicRecord = (recordId: string | undefined, query: object) =>
    recordId
      ? shared.getPublicRecord(recordId, query)
      : apiRequest.get<WorksheetRecord>(worksheetPublic`/records`, query)
  worksheetBatchCheckFieldUnique = (worksheetId: string, body: object) =>
    apiRequest.post(worksheetPublic`/worksheets/${worksheetId}/records/check_fields_unique`, body)
}
