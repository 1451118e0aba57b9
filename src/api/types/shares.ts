import type { Worksheet } from './worksheets'

/** Where a public form stands in a worksheet, and how it looks. */
export interface PublicFormSettings {
  title?: string
  /** Rich text. */
  desc?: string
  color?: string
  coverFlag?: boolean
  /** Addresses of pictures. */
  cover?: string
  logo?: string
  /** How often one phone may send it. */
  submitType?: 'UNLIMITED' | 'ONLY_ONCE' | 'ONCE_A_DAY'
  /** What somebody reads who has sent it. */
  receipt?: string
  /** A captcha comes before the submission. */
  verificationFlag?: boolean
  /** The fields to fill in, in their order. */
  publicComponents?: { componentId: string }[]
  /** Fields that nobody fills in: they receive where the answer came from. */
  ipAddressComponentId?: string
  sourceComponentId?: string
  browserComponentId?: string
  equipmentComponentId?: string
  systemComponentId?: string
}

/** A worksheet whose records strangers may add. */
export interface PublicFormDefinition extends PublicFormSettings, Worksheet {
  worksheetId: string
  /** Whether it takes answers at present. */
  enable: boolean
  ipAddress?: string
}

/** What a link leads to. Until its code was accepted, that is nothing but a name. */
export type SharedPlace = { passwordRequired: true; name: string } | OpenedPlace

export interface OpenedPlace extends Worksheet {
  passwordRequired: false
  worksheetId: string
  viewId: string
  /** Empty for a whole view. */
  recordId: string
  /** What the accepted code was exchanged for. Later requests carry it. */
  ticket?: string
}
