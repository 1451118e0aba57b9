import { apiRequest } from './client/apiRequest'
import { Service, workflow } from './service'
import type { ApprovalStatistic } from './types/applications'

/** The user's approval tasks. */
export class ApprovalApi extends Service {
  queryApprovalListTotal = () => apiRequest.get<ApprovalStatistic>(workflow`/approval_processes/statistic`)
}
