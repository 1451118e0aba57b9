import type { AppLocale } from '@/core/context'
import type { PictureSizes } from './replies'

/** Language codes as the server keeps them; the client compares their lower-case form. */
export type LanguageType = Uppercase<AppLocale>

/** The signed-in user. */
export interface UserProfile {
  id: string
  nickname: string
  /** Absent until the user has uploaded a picture. */
  avatars?: PictureSizes
  languageType: LanguageType
  /** Dial prefix without the plus sign. */
  mobilePrefix: string | null
  /** The number without its prefix. */
  mobile: string | null
  /** Prefix and number run together. */
  phone: string | null
  email: string | null
  departments: { id: string; name: string }[]
}

export interface UserProfileForm {
  nickname?: string
  /** Id of an uploaded picture. */
  avatar?: string
  languageType?: string
}

/** `teamCounts` organizations still need this user as their owner. */
export interface CancellationCheck {
  enable: boolean
  teamCounts: number
}

export interface Account {
  hasPassword: boolean
}

export interface TokenAnswer {
  access_token: string
  refresh_token: string
  token_type: string
  expires_in: number
  scope: string
}
