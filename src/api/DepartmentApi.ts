import { apiRequest } from './client/apiRequest'
import type { RequestOptions } from './client/requestClient'
import { allFilled, fillDepartment } from './gaps'
import { onceFor, Service, tenant } from './service'
import type { Department } from './types/organizations'

export class DepartmentApi extends Service {
  /** The organization as the root of its departments, from the latest `getTree`. The app works with the reply instead. */
  lastResult?: Department

  async getTree(query: { tenantId?: string } = {}, options?: RequestOptions) {
    const reply = await apiRequest
      .getList<Department>(tenant`/departments/tree`, query, options)
      .then(allFilled(fillDepartment))
    this.lastResult = structuredClone(reply.data?.[0])
    return reply
  }

  get = (query: object) => apiRequest.get(tenant`/departments`, query)
  create = (body: object, creationKey: string) =>
    apiRequest.post<Department>(tenant`/departments`, body, onceFor(creationKey))
  update = (id: string, body: object) => apiRequest.put(tenant`/departments/${id}`, body)
  delete = (id: string) => apiRequest.delete(tenant`/departments/${id}`)
}
