import { apiRequest } from './client/apiRequest'
import { OrganizationApi } from './OrganizationApi'
import { Service, tenant } from './service'
import type { MemberInvitation, Organization } from './types/organizations'
import type { PageQuery } from './types/replies'
import type { CancellationCheck, UserProfile, UserProfileForm } from './types/users'

/** Some platforms know people only inside an organization. Outside, they answer with one of these. */
export const outsideRefusals = [400, 403, 404]

/** Before an organization is chosen, any of the user's own will do. */
const inside = (teamId?: string) => (teamId === undefined ? {} : { header: { 'x-tenant-id': teamId } })

/** The signed-in user, their invitations, and the roles of their organization. */
export class UserApi extends Service {
  /** A refusal outside of organizations isn't shown. */
  get = (teamId?: string) =>
    apiRequest.get<UserProfile>(tenant`/users/me`, {}, { ownWords: outsideRefusals, ...inside(teamId) })
  findUserInfo = (query: object) => apiRequest.get<UserProfile>(tenant`/users/me`, query)
  /** A picture is stored together with the name, which may have been changed on another phone meanwhile. */
  changeUserInfo = async (changes: UserProfileForm, teamId?: string) => {
    const nickname = changes.nickname ?? (changes.avatar && (await this.get(teamId)).data.nickname)
    return apiRequest.put(tenant`/users/me`, { ...changes, ...(nickname && { nickname }) }, inside(teamId))
  }
  update = (userId: string, body: object) => apiRequest.put(tenant`/users/${userId}`, body)
  uploadPushId = (userId: string, clientId: string) => apiRequest.post(tenant`/users/${userId}/${clientId}`)

  checkCancellation = () => apiRequest.post<CancellationCheck>(tenant`/users/cancellation_check`)
  cancellation = () => apiRequest.post(tenant`/users/cancellation`)

  getJoinOrganList = (query: PageQuery & { activationFlag: boolean }) =>
    apiRequest.getPage<MemberInvitation>(tenant`/member_invites`, query)
  findJoinOrgan = (invitationId: string) =>
    apiRequest.get<MemberInvitation>(tenant`/member_invites/${invitationId}`)
  /** `code` is the organization's, as for every way in. */
  organizationsJoin = (body: { code: string; nickName?: string }) =>
    apiRequest.post(tenant`/employees/agree_invitation`, body)
  applyJoinOrgan = (body: { code: string; nickname: string }) =>
    apiRequest.post(tenant`/employees/apply_join`, body)
  removeApply = (body: { id: string }) => apiRequest.post(tenant`/employees/remove_join`, body)

  getOrganizations = () => apiRequest.getPage<Organization>(tenant`/organizations`)
  findOrganizations = (id: string) => apiRequest.get<Organization>(tenant`/organizations/${id}`)
  createOrganizations = (body: object) => apiRequest.post(tenant`/organizations`, body)
  updateOrganizations = OrganizationApi.getInstance().update

  modifyUserInfo = (memberId: string, body: object) => apiRequest.put(tenant`/members/${memberId}`, body)
  deleteOrgMember = (memberId: string) => apiRequest.delete(tenant`/members/${memberId}`)

  getRoleList = (query: object) => apiRequest.get(tenant`/roles`, query)
  createRole = (body: object) => apiRequest.post(tenant`/roles`, body)
  findRoles = (id: string) => apiRequest.get(tenant`/roles/${id}`)
  updateRoles = (id: string, body: object) => apiRequest.put(tenant`/roles/${id}`, body)
  deleteRoles = (id: string) => apiRequest.delete(tenant`/roles/${id}`)
  copyRoles = (id: string) => apiRequest.post(tenant`/roles/${id}/copy`)

  find = (applicationId: string) => apiRequest.get(tenant`/applications/${applicationId}`)
  create = (body: object) => apiRequest.post(tenant`/applications`, body)
}
