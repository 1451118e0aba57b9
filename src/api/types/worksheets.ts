import type { Component, FieldValue, FieldValues } from '@/core/fields/types'
import type { BusinessRule } from '@/core/rules/businessRules'

/** A group of worksheets and custom pages within an application. */
export interface Section {
  id: string
  name: string
  /** The application's first section; it has no header and can't be renamed or moved. */
  defaultFlag: boolean
  hideFlag: boolean
  worksheets: SectionItem[]
}

export interface SectionItem {
  id: string
  applicationId: string
  name: string
  icon: string
  type: 'WORKSHEET' | 'PAGE'
  /** Listed for administrators only. */
  hide: boolean
  hideFlag: boolean
}

export interface Worksheet {
  id: string
  applicationId: string
  name: string
  type: string
  icon: string
  components: Component[]
  views: WorksheetView[]
  businessRules?: BusinessRule[]
  worksheetPermission?: WorksheetPermission
  functionSettings?: { worksheetSwitchConfigs: WorksheetSwitchConfig[] }
  /** Its records are the rows of a sub-form. */
  subWorksheetFlag?: boolean
  /** "CUSTOM": every record's page shows the `customTitle`. */
  workSheetTitleType?: string
  customTitle?: string
}

/** What the signed-in user may do in a worksheet. */
export interface WorksheetPermission {
  createFlag: boolean
  readLogFlag: boolean
  shareFlag: boolean
  /** Fields that aren't listed are free. */
  componentPermissions?: ComponentPermission[]
}

export interface ComponentPermission {
  componentId: string
  readFlag: boolean
  /** Whether the field can be filled in while a record is created. */
  createFlag: boolean
  editFlag: boolean
  /** What the user may do with the rows of a sub-form, or with the linked records of a reference. */
  referenceWorksheetPermission?: Pick<WorksheetPermission, 'createFlag' | 'componentPermissions'> & {
    /** False: linked records have no page of their own for the user. */
    readFlag?: boolean
  }
}

/** The types of view that the app can show. */
export type ViewType = 'TABLE' | 'CALENDAR'

export interface WorksheetView {
  id: string
  name: string
  /** A `ViewType`; views of other types are not shown. */
  type: string
  components?: { componentId: string; hideFlag?: boolean }[]
  quickFilters?: { componentId: string }[]
  filters?: unknown[]
  rowHeight?: number
  hideComponentIds?: string[]
  /** A field, a comma and a direction; without it the newest record comes first. */
  sort?: string
  extra?: {
    startDateComponentId?: string
    endDateComponentId?: string
    calendarShowType?: string
    styleComponentId?: string
    styleColor?: string
  }
}

export interface WorksheetRecord {
  id: string
  /** What reference fields link records by. */
  rowId: string
  title?: string
  fields: FieldValues
  editFlag?: boolean
  deleteFlag?: boolean
  /** Sent with a single record. */
  componentPermissions?: ComponentPermission[]
}

export interface RecordQuery {
  page: number
  size: number
  viewId?: string
  keywords?: string | null
  /** A list of filter conditions as JSON text. */
  filters?: string | null
}

export interface RecordForm {
  fields: FieldValues
  /** The view in which a new record is created. */
  viewId?: string
}

export interface ReferenceChange {
  componentId: string
  /** The record that holds the reference field. */
  recordId: string
  newReferenceRecordIds: string[]
  deleteReferenceRecordIds: string[]
  /** The task in which the record is changed. */
  approvalId?: string
}

export interface UniqueCheck {
  componentId: string
  type: string
  value: FieldValue
  worksheetId: string
  /** The task in whose form the value was typed. */
  approvalId?: string
}

/** A function of a worksheet, switched for everybody or for administrators only. */
export interface WorksheetSwitchConfig {
  switchGroup: 'WORKSHEET' | 'VIEW' | 'RECORD'
  event: string
  enable: boolean
  scope: string
  /** Empty for every view. */
  viewIds?: string[] | null
}

export interface RecordShareLink {
  id: string
  /** Opens it without an account, as long as it is switched on. */
  url: string
  enableFlag: boolean
  password: string | null
  validTime: string | null
}

export interface PublicFormSubmission {
  fields: FieldValues
  applicationId: string
  shareId: string
  worksheetId: string
  captchaToken?: string
  captchaAuthenticate?: string
}

export interface PrintTemplate {
  id: string
  name: string
  attachment: { id: string }
}

export interface PrintOptions {
  printType: ('PDF' | 'WORD')[]
  sendMessageFlag: boolean
  /** The file of a template. Without one, the record is printed as it is. */
  templateId?: string
}

export interface OperationLog {
  operationAt: string
  operationBy: { nickname: string }
  /** Empty when there is nothing to tell. */
  detail?: string
}

export interface Region {
  code: string
  locale: { zh_CN: string; zh_HK: string; en_US: string }
}

/** What a file is stored for. */
export type AttachmentPurpose = 'WORKSHEET' | 'PUBLIC_WORKSHEET' | 'AVATARS' | 'LOGO' | 'DIGITAL_SIGNATURE'
