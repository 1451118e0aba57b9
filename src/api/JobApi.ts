import { apiRequest } from './client/apiRequest'
import { Service, tenant } from './service'
import type { Job } from './types/organizations'

/** The positions that members hold. */
export class JobApi extends Service {
  getJobs = () => apiRequest.getPage<Job>(tenant`/jobs`)
  createJob = (body: object) => apiRequest.post(tenant`/jobs`, body)
  updateJob = (id: string, body: object) => apiRequest.put(tenant`/jobs/${id}`, body)
  deleteJob = (id: string) => apiRequest.delete(tenant`/jobs/${id}`)
}
