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
  /** The text that appears when the form has been sent. */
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

/** What a link leads to, with the definition of its worksheet. */
export interface SharedPlace extends Worksheet {
  worksheetId: string
  viewId: string
  /** Empty for a whole view. */
  recordId: string
}

/** While a link still asks for its code, it may tell nothing but a name. */
export interface LinkAnswer extends Partial<SharedPlace> {
  passwordRequired: boolean
}
