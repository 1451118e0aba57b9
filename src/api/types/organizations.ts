import type { PictureSizes } from './replies'

export const organizationScales = [
  'LESS_THAN_10',
  'BETWEEN_10_TO_19',
  'BETWEEN_20_TO_99',
  'BETWEEN_100_TO_500',
  'MORE_THAN_500',
] as const

export type OrganizationScale = (typeof organizationScales)[number]

export type MemberType = 'PERMANENT' | 'OUTSOURCING'
export type MemberStatus = 'PENDING' | 'ACTIVE'

export interface Privilege {
  type: 'OWNER' | 'MANAGER' | 'MEMBER' | 'CUSTOM'
  operationCodes: string[]
}

/** One membership of the signed-in user. */
export interface Organization {
  id: string
  name: string
  /** What people type to ask to join. */
  code: string
  /** The logo; absent when the organization has none. */
  url?: PictureSizes
  memberCount: number
  ownerFlag: boolean
  adminFlag: boolean
  memberType: MemberType
  memberStatus: MemberStatus
  privilege: Privilege
  /** Id of an `Industry`. */
  industry: string
  scale: OrganizationScale | ''
  location: string
  companyName: string
  job: string
}

export interface OrganizationCreateForm {
  name: string
  nickName?: string
  industry: string
  scale: OrganizationScale | ''
}

/** The editable fields; `url` is the id of an uploaded logo. */
export type OrganizationUpdateForm = Partial<
  Pick<Organization, 'name' | 'location' | 'companyName' | 'job' | 'scale' | 'industry'> & { url: string }
>

export interface Industry {
  id: string
  /** Another language’s name, "/" and the English one. */
  name: string
  description: string
}

/** A pending invitation to an organization. */
export interface MemberInvitation {
  id: string
  teamId: { id: string; name: string; code: string }
  inviteAccountId: { nickname: string }
}

export interface Department {
  id: string
  name: string
  /** Empty at the root, which is the organization itself. */
  parentId: string
  memberCount: number
  children: Department[]
}

export interface Member {
  id: string
  nickname: string
  avatars?: PictureSizes
  email: string
  phone: string
  departments: { id: string; name: string }[]
}

export interface MemberInvitationForm {
  nickname: string
  mobilePrefix: string
  mobilePhone: string
  jobNumber: string
  /** An empty text until something was chosen. */
  jobIds: string[] | ''
  email: string
  departmentIds: string[] | ''
}

export interface Job {
  id: string
  name: string
}
