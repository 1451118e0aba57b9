import { apiRequest } from './client/apiRequest'
import { fillMember, pageFilled } from './gaps'
import type { RequestOptions } from './client/requestClient'
import { Service, tenant } from './service'
import type { Member, MemberInvitationForm } from './types/organizations'
import type { PageQuery } from './types/replies'

/** The members of the current organization, and the people from outside who work with its applications. */
export class MemberApi extends Service {
  get = (
    query: Partial<PageQuery> & { departmentId?: string; status?: string; search?: string; userIds?: string },
    options?: RequestOptions,
  ) => apiRequest.getPage<Member>(tenant`/users`, query, options).then(pageFilled(fillMember))
  find = (applicationId: string, userId: string) =>
    apiRequest.get<Member>(tenant`/users/${userId}`, { applicationId })
  create = (body: object) => apiRequest.post(tenant`/users`, body)
  update = (userId: string, body: object) => apiRequest.post(tenant`/users/${userId}`, body)
  delete = (userId: string) => apiRequest.delete(tenant`/users/${userId}`)
  getInactiveMemberCount = () => apiRequest.get(tenant`/users/count_status`)

  memberInvitation = (body: MemberInvitationForm) => apiRequest.post(tenant`/members/invitation`, body)
  invitationMemberBatch = (body: object) => apiRequest.post(tenant`/members/batch_invitation_member`, body)
  invitationAllNotActiveMember = () => apiRequest.get(tenant`/members/invitation_all_not_active_member`)
  updateBatch = (body: object) => apiRequest.post(tenant`/members/batch_update`, body)
  quitBatch = (body: object) => apiRequest.post(tenant`/members/batch_resign`, body)
  removeBatch = (body: object) => apiRequest.post(tenant`/members/batch_remove`, body)
  export = () => apiRequest.get(tenant`/members/export`, {}, { responseType: 'blob' })

  getAppOutSourceUsers = (query: PageQuery & { applicationId: string }) =>
    apiRequest.getPage<Member & { thirdUuid: string }>(
      tenant`/external_collaborators/get_application_user`,
      query,
    )
  getAppOutSourceMembers = (query: object) => apiRequest.get(tenant`/external_collaborators`, query)
  getTeamOutSourceMembers = this.getAppOutSourceMembers
  sendOutSourceInvitation = (body: object) =>
    apiRequest.post(tenant`/external_collaborators/send_invitation`, body)
  updateOutsourcingMember = (id: string, body: object) =>
    apiRequest.put(tenant`/external_collaborators/${id}`, body)
  deleteOutsourcingMember = (id: string, body: object) =>
    apiRequest.delete(tenant`/external_collaborators/${id}`, body)
  BatchDeleteOutsourcingMember = (body: object) =>
    apiRequest.delete(tenant`/external_collaborators/batch_delete`, body)
}
