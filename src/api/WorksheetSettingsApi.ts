/*
 * Turns calls about a worksheet's setup into requests on the default server and hands back the
 * promise of the reply. A member builds its path with the worksheet tag and passes it to a verb of
 * apiRequest, which adds token and tenant and, on a refusal, shows a toast and rejects with a
 * RequestFailure. Lists read with getPage or getList arrive with empty values in place of null;
 * plain get, post, put and delete leave the data as sent, so callers must expect null there. The
 * members are arrow functions in fields, and none keeps anything between calls.
 */
import type { WorksheetAction } from '@/core/actions'
import type { ReportData, ReportModel } from '@/core/charts/reportModel'
import { apiRequest } from './client/apiRequest'
import type { RequestOptions } from './client/requestClient'
import { Service, worksheet } from './service'
import type { CustomPage } from './types/reports'
import type { PrintTemplate, WorksheetSwitchConfig } from './types/worksheets'

/** What is set up around a worksheet's fields and records: buttons, charts, rules, prints, switches, public forms. */
export abstract class WorksheetSettingsApi extends Service {
  // Custom buttons
  worksheetActions = (worksheetId: string, query: { viewId?: string; recordId?: string }) =>
    apiRequest.getPage<WorksheetAction>(worksheet`/worksheets/${worksheetId}/actions`, query)
  /**
   * The same function under a second name. Fields are set from top to bottom, so this line must
   * stay below worksheetActions; above it, getActions would be undefined.
   */
  getActions = this.worksheetActions
  createAction = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/actions`, body)
  copyAction = (worksheetId: string, actionId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/actions/${actionId}/copy`, body)
  updateAction = (worksheetId: string, actionId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/actions/${actionId}`, body)
  deleteAction = (worksheetId: string, actionId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/actions/${actionId}`)
  /**
   * The records go in the body, so one request covers them all: { recordIds: ['r1', 'r2'] }. An
   * empty array still makes a request.
   */
  worksheetRecordsTrigger = (worksheetId: string, actionId: string, body: { recordIds: string[] }) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/actions/${actionId}/submit`, body)

  // Charts and custom pages
  getReports = (worksheetId: string, sourceType: string) =>
    apiRequest.getPage<ReportModel>(worksheet`/worksheets/${worksheetId}/reports`, { sourceType })
  findReports = (worksheetId: string, reportId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/reports/${reportId}`)
  getData = (worksheetId: string, reportId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/reports/${reportId}/get_data`, body)
  /**
   * Needs no worksheet id, for callers that know only the report. The reply is typed as
   * ReportData, where getData leaves its data unknown.
   */
  getReportDataById = (reportId: string, body: object) =>
    apiRequest.post<ReportData>(worksheet`/reports/${reportId}/get_data`, body)
  /**
   * The path names no report, so the body has to say which chart settings the data is for.
   */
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
  /**
   * One letter apart from moveReport, which takes no worksheet id. All ids are plain strings, so
   * the compiler does not notice when they are swapped.
   */
  moveReports = (worksheetId: string, reportId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/reports/${reportId}/move`, body)
  moveReport = (reportId: string, body: object) => apiRequest.post(worksheet`/reports/${reportId}/move`, body)
  /**
   * The fixed word batch_sort stands where editReport has the report id; the order itself has to
   * be in the body.
   */
  reportsBatchSort = (worksheetId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/reports/batch_sort`, body)
  /**
   * Gives one page by its id, in spite of the plural: the data is a CustomPage, not a list.
   */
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
  /**
   * Sent as GET without a body, unlike copyAction and copyReport, so the two ids are all it passes
   * on.
   */
  copyWorksheetsRule = (worksheetId: string, ruleId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/business_rules/${ruleId}/copy`)
  deleteWorksheetsRule = (worksheetId: string, ruleId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/business_rules/${ruleId}`)
  sortWorksheetsRule = (worksheetId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/business_rules/batch_sort`, body)
  /**
   * Goes through getList, so the data is an array even when the server sends null.
   */
  getPrintTemplate = (worksheetId: string) =>
    apiRequest.getList<PrintTemplate>(worksheet`/worksheets/${worksheetId}/print_templates`)
  /**
   * The worksheet id is read from the template and stays in it: { worksheetId: 'w1', name: 'A' }
   * goes whole to the print templates of w1. The type names the id only, so extra fields compile
   * from a variable but not from an object literal in the call.
   */
  addPrintTemplate = (template: { worksheetId: string }) =>
    apiRequest.post(worksheet`/worksheets/${template.worksheetId}/print_templates`, template)
  batchPrintTemplate = (worksheetId: string, body: object) =>
    apiRequest.post(worksheet`/worksheets/${worksheetId}/print_templates/batch_create`, body)
  /**
   * Both ids come from the template, so changing its id before the call addresses another
   * template.
   */
  editPrintTemplate = (template: { id: string; worksheetId: string }) =>
    apiRequest.put(worksheet`/worksheets/${template.worksheetId}/print_templates/${template.id}`, template)
  deletePrintTemplate = (worksheetId: string, templateId: string) =>
    apiRequest.delete(worksheet`/worksheets/${worksheetId}/print_templates/${templateId}`)
  /**
   * The empty object fills the query's place, so that options such as ownWords or signal land in
   * the third. The configs lie one level deeper than the items of getReports: in
   * data.records[0].worksheetSwitchConfigs, for instance. When nothing came, records is empty and
   * has no first item.
   */
  worksheetsSwitchs = (worksheetId: string, options?: RequestOptions) =>
    apiRequest.getPage<{ worksheetSwitchConfigs: WorksheetSwitchConfig[] }>(
      worksheet`/worksheets/${worksheetId}/function_switchs`,
      {},
      options,
    )
  findWorksheetSwitchs = (worksheetId: string, switchId: string) =>
    apiRequest.get(worksheet`/worksheets/${worksheetId}/function_switchs/${switchId}`)
  switchsUpdate = (worksheetId: string, switchId: string, body: object) =>
    apiRequest.put(worksheet`/worksheets/${worksheetId}/function_switchs/${switchId}`, body)

  // Public forms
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
  /**
   * The path holds no worksheet id; what the authorization is for has to be in the body.
   */
  createApplicationAuth = (body: object) => apiRequest.post(worksheet`/application_auth`, body)
  changeApplicationAuth = (id: string, body: object) =>
    apiRequest.put(worksheet`/application_auth/${id}`, body)
  deleteApplicationAuth = (id: string) => apiRequest.delete(worksheet`/application_auth/${id}`)
  getOpenApis = (owner: string) => apiRequest.get(worksheet`/${owner}/open_apis`)
  /**
   * The type takes the segment where getFieldMapping and getEnumConfig have their fixed words:
   * 'mapping' as a type would reach the path of getFieldMapping.
   */
  getOpenApiTypeList = (owner: string, type: string, query: object) =>
    apiRequest.get(worksheet`/${owner}/open_apis/${type}`, query)
  getFieldMapping = (owner: string, query: object) =>
    apiRequest.get(worksheet`/${owner}/open_apis/mapping`, query)
  getEnumConfig = (owner: string) => apiRequest.get(worksheet`/${owner}/open_apis/config`)
}
