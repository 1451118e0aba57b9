import { apiRequest } from './client/apiRequest'
import { Service, tenant } from './service'
import type { Job } from './types/organizations'
import type { PageResult } from './types/replies'

/** The positions that members hold. */
export class JobApi extends Service {
  getJobs = () => apiRequest.get<PageResult<Job>>(tenant`/jobs`)
  createJob = (body: object) => apiRequest.post(tenant`/jobs`, body)
  updateJob = (id: string, body: object) => apiRequest.put(tenant`/jobs/${id}`, body)
  deleteJob = (id: string) => apiRequest.delete(tenant`/jobs/${id}`)
}
