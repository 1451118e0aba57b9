export interface ApplicationPermission {
  ownerFlag: boolean
  adminFlag: boolean
  systemFlag: boolean
  roleType: string
}

export interface Application {
  id: string
  /** The organization that owns it. */
  teamId: string
  name: string
  /** Rich text; empty when there is none. */
  description: string
  /** A name of the application icon list, "iconfont if-box". */
  icon: string
  /** "#" and six hexadecimal digits. */
  iconColor: string
  status: string
  ownerBy?: { id: string; nickname: string } | null
  lastModifiedBy: { id: string; nickname: string } | null
  lastModifiedAt: string
  newFlag: boolean
  applicationPermission: ApplicationPermission
}

export type ApplicationOwner = Pick<Application, 'id' | 'teamId'>

/** What the application drawer sends, to create and to change. */
export interface ApplicationForm {
  description: string
  groupId: string
  icon: string
  iconColor: string
  name: string
  teamId: string
}

export interface ApplicationGroup {
  id: string
  name: string
  /** Only "USER" groups are shown and managed. */
  type: string
  applicationIds: string[]
  applications: { id: string }[]
}
