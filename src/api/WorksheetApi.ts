import type { ReportData, ReportModel } from '@/core/charts/reportModel'
import type { WorksheetAction } from '@/core/actions'
import type { Attachment } from '@/core/fields'
import { apiRequest } from './client/apiRequest'
import type { RequestOptions } from './client/requestClient'
import { filled, fillRecord, fillSection, fillWorksheet, pageFilled } from './gaps'
import { PublicWorksheetApi } from './PublicWorksheetApi'
import { recordQuestion, recordsQuestion, worksheetQuestion } from './firstQuestions'
import { onceFor, Service, worksheet, worksheetPublic } from './service'
import { withoutSystemColumns } from './systemColumns'
import type { ApiReply, PageQuery, PageResult } from './types/replies'
import type { CustomPage } from './types/reports'
import type {
  OperationLog,
  PrintOptions,
  PrintTemplate,
  RecordForm,
  RecordQuery,
  RecordShareLink,
  ReferenceChange,
  Section,
  SectionItem,
  UniqueCheck,
  Worksheet,
  WorksheetRecord,
  WorksheetSwitchConfig,
  WorksheetView,
} from './types/worksheets'

const shared = PublicWorksheetApi.getInstance()
const asFile = { responseType: 'blob' } as const

/** Worksheets with everything that defines them, and their records. */
export class WorksheetApi extends Service {
  get = (query: PageQuery & { applicationId: string; search?: string; subWorksheetFlag?: boolean }) =>
    apiRequest.get<PageResult<SectionItem>>(worksheet`/worksheets`, query)
  getWorkSheets = this.get
  getAppWorkSheets = (applicationId: string) =>
    apiRequest.get<PageResult<Worksheet>>(worksheet`/worksheets`, { applicationId })
  getSections = (applicationId: string) =>
    apiRequest
      .get<PageResult<Section>>(worksheet`/applications/${applicationId}/sections`)
      .then(pageFilled(fillSection))

  /** Leaves out the columns that the server keeps itself, unless asked for them. */
  find = async (_applicationId: string, worksheetId: string, query: object = {}, keepSystem = false) => {
    const reply = filled(fillWorksheet)(
      await apiRequest.get<Worksheet>(...worksheetQuestion(worksheetId, query)),
    )
    return keepSystem ? reply : { ...reply, data: withoutSystemColumns(reply.data) }
  }
  getWorksheetLists = (worksheetId: string, keepSystem = false) => this.find('', worksheetId, {}, keepSystem)
  update = async (
    _applicationId: string,
    worksheetId: string,
    body: object,
    keepSystem = false,
  ): Promise<ApiReply<Worksheet>> => {
    const reply = await apiRequest.put<Worksheet>(worksheet`/worksheets/${worksheetId}`, body)
    return keepSystem ? reply : { ...reply, data: withoutSystemColumns(reply.data) }
  }
  create = (applicationId: string, sectionId: string, body: object, creationKey: string) =>
    apiRequest.post<Worksheet>(
      worksheet`/worksheets`,
      { applicationId, sectionId, ...body },
      onceFor(creationKey),
    )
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
    apiRequest.get<PageResult<WorksheetView>>(worksheet`/worksheets/${worksheetId}/views`, query)
  createView = (
    applicationId: string,
    worksheetId: string,
    body: Partial<WorksheetView>,
    creationKey: string,
  ) =>
    apiRequest.post<WorksheetView>(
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
      .get<PageResult<WorksheetRecord>>(...recordsQuestion(worksheetId, query), options)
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
  updateRecord = (applicationId: string, worksheetId: string, recordId: string, body: RecordForm) =>
    apiRequest.put<WorksheetRecord>(worksheet`/worksheets/${worksheetId}/records/${recordId}`, {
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
    apiRequest.get<PageResult<OperationLog>>(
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
    apiRequest.get<PageResult<WorksheetRecord>>(
      worksheet`/worksheets/${worksheetId}/components/${componentId}/get_reference_records`,
      query,
    )
  updateReferenceRecords = (worksheetId: string, componentId: string, body: ReferenceChange) =>
    apiRequest.post(
      worksheet`/worksheets/${worksheetId}/components/${componentId}/update_reference_records`,
      body,
    )

  // Custom buttons
  worksheetActions = (worksheetId: string, query: { viewId?: string; recordId?: string }) =>
    apiRequest.get<PageResult<WorksheetAction>>(worksheet`/worksheets/${worksheetId}/actions`, query)
  getActions = this.worksheetActions
  createAction = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/actions`, body)
  copyAction = (worksheetId: string, actionId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/actions/${actionId}/copy`, body)
  updateAction = (worksheetId: string, actionId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/actions/${actionId}`, body)
  deleteAction = (worksheetId: string, actionId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/actions/${actionId}`)
  worksheetRecordsTrigger = (worksheetId: string, actionId: string, body: { recordIds: string[] }) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/actions/${actionId}/submit`, body)

  // Charts and custom pages
  getReports = (worksheetId: string, sourceType: string) =>
    apiRequest.get<PageResult<ReportModel>>(worksheet`/worksheets/${worksheetId}/reports`, { sourceType })
  findReports = (worksheetId: string, reportId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/reports/${reportId}`)
  getData = (worksheetId: string, reportId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/reports/${reportId}/get_data`, body)
  getReportDataById = (reportId: string, body: object) =>
    apiRequest.post<ReportData>(worksheet`/reports/${reportId}/get_data`, body)
  getConfigData = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/reports/get_config_data`, body)
  reports = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/reports`, body)
  editReport = (worksheetId: string, reportId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/reports/${reportId}`, body)
  copyReport = (worksheetId: string, reportId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/reports/${reportId}/copy`, body)
  deleteReports = (worksheetId: string, reportId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/reports/${reportId}`)
  moveReports = (worksheetId: string, reportId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/reports/${reportId}/move`, body)
  moveReport = (reportId: string, body: object) => apiRequest.post(worksheet`/reports/${reportId}/move`, body)
  reportsBatchSort = (worksheetId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/reports/batch_sort`, body)
  getCustomPages = (pageId: string) => apiRequest.get<CustomPage>(worksheet`/custom_pages/${pageId}`)
  createCustomPages = (body: object) => apiRequest.post(worksheet`/custom_pages`, body)
  updateCustomPages = (pageId: string, body: object) =>
    apiRequest.put(worksheet`/custom_pages/${pageId}`, body)
  deleteCustomPage = (pageId: string) => apiRequest.delete(worksheet`/custom_pages/${pageId}`)
  copyCustomPage = (pageId: string, body: object) =>
    apiRequest.post(worksheet`/custom_pages/${pageId}/copy`, body)
  moveCustomPage = (pageId: string, body: object) =>
    apiRequest.post(worksheet`/custom_pages/${pageId}/move`, body)

  // Business rules, print templates, function switches
  getWorksheetsRules = (worksheetId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/business_rules`)
  getWorksheetsRule = (worksheetId: string, ruleId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/business_rules/${ruleId}`)
  addWorksheetsRules = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/business_rules`, body)
  editWorksheetsRule = (worksheetId: string, ruleId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/business_rules/${ruleId}`, body)
  copyWorksheetsRule = (worksheetId: string, ruleId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/business_rules/${ruleId}/copy`)
  deleteWorksheetsRule = (worksheetId: string, ruleId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/business_rules/${ruleId}`)
  sortWorksheetsRule = (worksheetId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/business_rules/batch_sort`, body)
  getPrintTemplate = (worksheetId: string) =>
    apiRequest.get<PrintTemplate[]>(worksheet`/worksheets/${worksheetId}/print_templates`)
  addPrintTemplate = (template: { worksheetId: string }) =>
    apiRequest.post(worksheet`/worksheets/${template.worksheetId}/print_templates`, template)
  batchPrintTemplate = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/print_templates/batch_create`, body)
  editPrintTemplate = (template: { id: string; worksheetId: string }) =>
    apiRequest.put(worksheet`/worksheets/${template.worksheetId}/print_templates/${template.id}`, template)
  deletePrintTemplate = (worksheetId: string, templateId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/print_templates/${templateId}`)
  worksheetsSwitchs = (worksheetId: string, options?: RequestOptions) =>
    apiRequest.get<PageResult<{ worksheetSwitchConfigs: WorksheetSwitchConfig[] }>>(
      worksheet`/worksheets/${worksheetId}/function_switchs`,
      {},
      options,
    )
  findWorksheetSwitchs = (worksheetId: string, switchId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/function_switchs/${switchId}`)
  switchsUpdate = (worksheetId: string, switchId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/function_switchs/${switchId}`, body)

  // Links to records and forms
  getRecordShareOuterUrl = (query: object, options?: RequestOptions) =>
    apiRequest.get<RecordShareLink>(worksheet`/record_shares/getShareUrl`, query, options)
  updateRecordShareOuterUrl = (shareId: string, body: object) =>
    apiRequest.put<RecordShareLink>(worksheet`/record_shares/${shareId}`, body)
  deleteRecordShareOuterUrl = (shareId: string) => apiRequest.delete(worksheet`/record_shares/${shareId}`)
  getPublicWorksheetList = (worksheetId: string, query: object) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/public_forms`, query)
  createPublicWorksheet = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/public_forms`, body)
  findPublicWorksheet = (worksheetId: string, formId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/public_forms/${formId}`)
  updatePublicWorksheet = (worksheetId: string, formId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/public_forms/${formId}`, body)
  resetPublicWorksheet = (worksheetId: string, formId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/public_forms/${formId}/reset`)
  refreshPublicWorksheetLink = (worksheetId: string, formId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/public_forms/${formId}/refresh`)
  deletePublicWorksheet = (worksheetId: string, formId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/public_forms/${formId}`)

  // Application authorizations, open interfaces
  getApplicationAuth = (query: object) => apiRequest.get(worksheet`/application_auth`, query)
  createApplicationAuth = (body: object) => apiRequest.post(worksheet`/application_auth`, body)
  changeApplicationAuth = (id: string, body: object) =>
    apiRequest.put(worksheet`/application_auth/${id}`, body)
  deleteApplicationAuth = (id: string) => apiRequest.delete(worksheet`/application_auth/${id}`)
  getOpenApis = (owner: string) => apiRequest.get(worksheet`/${owner}/open_apis`)
  getOpenApiTypeList = (owner: string, type: string, query: object) =>
    apiRequest.get(worksheet`/${owner}/open_apis/${type}`, query)
  getFieldMapping = (owner: string, query: object) =>
    apiRequest.get(worksheet`/${owner}/open_apis/mapping`, query)
  getEnumConfig = (owner: string) => apiRequest.get(worksheet`/${owner}/open_apis/config`)

  // The same without a signed-in user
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
