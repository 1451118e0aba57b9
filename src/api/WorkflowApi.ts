import { apiRequest } from './client/apiRequest'
import { Service, workflow } from './service'
import type { WorkflowProcess } from './types/approvals'
import type { PageQuery } from './types/replies'

/** The processes that the organization has set up. */
export class WorkflowApi extends Service {
  queryList = (query: PageQuery & { teamId: string; applicationId: string }) =>
    apiRequest.getPage<WorkflowProcess>(workflow`/workflow_processes`, query)

  // Definitions
  getProcessDefines = (body: object) => apiRequest.post(workflow`/process_defines`, body)
  getProcessNodesList = (query?: object) => apiRequest.get(workflow`/process_defines/group`, query)
  findWorkflowByUID = (uid: string) => apiRequest.get(workflow`/process_defines/uid/${uid}`)
  querySingleWorkflowData = (id: string) => apiRequest.get(workflow`/process_defines/${id}`)
  getConfigWorkflowProcessNodes = this.querySingleWorkflowData
  configWorkflowProcessNodes = (defineId: string, body: object) =>
    apiRequest.put(workflow`/process_defines/${defineId}`, body)
  editWorkflowProcessDefineName = this.configWorkflowProcessNodes
  updateWorkflowName = (body: object, id: string) =>
    apiRequest.put(workflow`/process_defines/simple/${id}`, body)
  deleteWorkflow = (id: string) => apiRequest.delete(workflow`/process_defines/${id}`)
  deleteWorkflowProcessNodes = this.deleteWorkflow
  copyWorkflowProcessNodes = (defineId: string) =>
    apiRequest.post(workflow`/process_defines/${defineId}/copy`)
  setWorkflowStatus = (id: string, status: string) =>
    apiRequest.get(workflow`/process_defines/${id}/${status}`)
  enableWorkflowProcessNodes = (defineId: string) =>
    apiRequest.put(workflow`/process_defines/${defineId}/enable`)
  disableWorkflowProcessNodes = (defineId: string) =>
    apiRequest.put(workflow`/process_defines/${defineId}/disable`)
  getSubProcess = (defineId: string, nodeId: string, query?: object) =>
    apiRequest.get(workflow`/process_defines/${defineId}/process_nodes/${nodeId}/sub_process`, query)
  getPackagedProcess = (defineId: string, query?: object) =>
    apiRequest.get(workflow`/process_defines/${defineId}/packaged_process`, query)

  // Earlier versions
  queryWorkflowHistory = (query?: object) => apiRequest.get(workflow`/process_histories`, query)
  queryWorkflowHistoryVersion = (id: string) => apiRequest.get(workflow`/process_defines/${id}/history`)
  getHistoryWorkflowProcessDefines = this.queryWorkflowHistoryVersion
  /** Each of them has an id of its own. */
  deleteHistoryWorkflowProcessDefines = this.deleteWorkflow
  recoverWorkflowProcessDefines = (defineId: string) =>
    apiRequest.put(workflow`/process_defines/${defineId}/recover`)

  // Nodes
  getProcessNodeId = (defineId: string) =>
    apiRequest.get(workflow`/process_defines/${defineId}/process_nodes/tree`)
  addProcessNodes = (defineId: string, body: object) =>
    apiRequest.post(workflow`/process_defines/${defineId}/process_nodes`, body)
  getWorkflowProcessNodes = (defineId: string, nodeId: string, query?: object) =>
    apiRequest.get(workflow`/process_defines/${defineId}/process_nodes/${nodeId}`, query)
  updateWorkflowEvent = (defineId: string, nodeId: string, body: object) =>
    apiRequest.put(workflow`/process_defines/${defineId}/process_nodes/${nodeId}`, body)
  deleteProcessNodes = (defineId: string, nodeId: string) =>
    apiRequest.delete(workflow`/process_defines/${defineId}/process_nodes/${nodeId}`)
  getPrevOptionNodes = (defineId: string, nodeId: string) =>
    apiRequest.get(workflow`/process_defines/${defineId}/process_nodes/${nodeId}/prev_option_nodes`)
  getPrevOptionFields = (defineId: string, nodeId: string, query?: object) =>
    apiRequest.get(workflow`/process_defines/${defineId}/process_nodes/${nodeId}/prev_option_fields`, query)

  // Running processes, and the worksheets that start them
  triggerWorkflow = (body: object) => apiRequest.post(workflow`/process_trigger`, body)
  /** Takes the query as it stands in an address. */
  getWorkflowProcessInstances = (queryText: string) =>
    apiRequest.get(workflow`/process_instances/` + `?${queryText}`)
  getWorkflowItemProcessInstances = (instanceId: string) =>
    apiRequest.get(workflow`/process_instances/${instanceId}`)
  queryView = (worksheetId: string, query?: object) =>
    apiRequest.get(workflow`/worksheets/${worksheetId}/views`, query)
  queryWorksheetView = (worksheetId: string, query?: object) =>
    apiRequest.get(workflow`/worksheets/${worksheetId}`, query)
}
