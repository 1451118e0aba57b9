import { pick } from 'es-toolkit'
import type { Attachment } from '@/core/fields/types'
import { apiRequest } from './client/apiRequest'
import { fillOrganization, pageFilled } from './gaps'
import { organizationsQuestion } from './firstQuestions'
import { onceFor, Service, tenant, wholeList } from './service'
import type { MessageQuery, MessageRecord, MessageStatistics } from './types/messages'
import type {
  MemberStatus,
  Organization,
  OrganizationCreateForm,
  OrganizationUpdateForm,
} from './types/organizations'
import type { PageQuery } from './types/replies'

/** The user's organizations, and the messages and files that belong to one. */
export class OrganizationApi extends Service {
  get = (query: Partial<PageQuery> & { memberStatus?: MemberStatus[] } = {}) =>
    apiRequest.getPage<Organization>(...organizationsQuestion(query)).then(pageFilled(fillOrganization))
  find = (id: string) => apiRequest.get<Organization>(tenant`/organizations/${id}`)
  create = (body: OrganizationCreateForm, creationKey: string) =>
    apiRequest.post<Organization>(tenant`/organizations`, body, onceFor(creationKey))
  /** The server takes the settings whole, so those that others have changed meanwhile are read first. */
  update = async (id: string, changes: OrganizationUpdateForm) => {
    const { data } = await this.get(wholeList)
    const team = data.records.find((one) => one.id === id)
    const settings = team && pick(team, ['name', 'location', 'companyName', 'job', 'scale', 'industry'])
    return apiRequest.put(tenant`/organizations/${id}`, { ...settings, ...changes })
  }
  join = (body: object) => apiRequest.post(tenant`/employees/agree_invitation`, body)
  orgApplyJoin = (body: object) => apiRequest.post(tenant`/employees/apply_join`, body)
  /** Tells the server which organization is the current one. */
  switch = (body: { organizationId: string }) => apiRequest.post(tenant`/organizations/switch`, body)

  getMessages = (query: MessageQuery) => apiRequest.getPage<MessageRecord>(tenant`/messages`, query)
  getMessagesStatistic = () => apiRequest.get<MessageStatistics>(tenant`/messages/statistics`)
  updateMessagesRead = (body: { ids: string[] }) => apiRequest.put(tenant`/messages/read`, body)
  getMessageAllRead = () => apiRequest.get(tenant`/messages/read_all`)

  uploadLogo = (formData: FormData) => apiRequest.post<Attachment>(tenant`/attachments`, formData)
  /** Registers a file that already lies in the object store. */
  uploadAppendFile = (body: { path: string; name: string; functionName: string }) =>
    apiRequest.post<Attachment>(tenant`/attachments/append_files`, body)
  uploadLargeFile = (body: object) => apiRequest.post(tenant`/attachments/upload_large_files`, body)
  getUploadKeys = (query: object) => apiRequest.get(tenant`/attachments/get_upload_keys`, query)
  previewExcel = (body: object) => apiRequest.post(tenant`/attachments/preview`, body)

  createMembersInviteLinks = (body: object) => apiRequest.post(tenant`/members_invite_links`, body)
  GetQrcode = (query: object) => apiRequest.get(tenant`/members_invite_links/get_QrCode`, query)
  checkInviteLink = (id: string) => apiRequest.get(tenant`/members_invite_links/${id}/check_link`)

  getLogs = (query: object) => apiRequest.get(tenant`/operation_logs`, query)
  getOrgHomeData = () => apiRequest.get(tenant`/statistics_organizations/statistics`)
  getStatisticsOrganizations = (queryText: string) =>
    apiRequest.get(`${tenant`/statistics_organizations/operations_statistics`}?${queryText}`)

  getRoleAdminsList = (query: object) => apiRequest.get(tenant`/role_admins`, query)
  roleAdminsSystem = (body: object) => apiRequest.post(tenant`/role_admins/update_system_admin`, body)
  createRoleAdmins = (body: object) => apiRequest.post(tenant`/role_admins`, body)
  findRoleAdmins = (id: string) => apiRequest.get(tenant`/role_admins/${id}`)
  updateRoleAdmins = (id: string, body: object) => apiRequest.put(tenant`/role_admins/${id}`, body)
  deleteRoleAdmins = (id: string) => apiRequest.delete(tenant`/role_admins/${id}`)
  copyRoleAdmins = (id: string) => apiRequest.post(tenant`/role_admins/${id}/copy`)
}
