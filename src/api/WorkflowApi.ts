import { apiRequest } from './client/apiRequest'
import { Service, workflow } from './service'
import type { WorkflowProcess } from './types/approvals'
import type { PageQuery, PageResult } from './types/replies'

/** The processes that the organization has set up. */
export class WorkflowApi extends Service {
  queryList = (query: PageQuery & { teamId: string; applicationId: string }) =>
    apiRequest.get<PageResult<WorkflowProcess>>(workflow`/workflow_processes`, query)
}
