import type { SettingsOf } from './settings.ts'

/** The type code of a worksheet field. The server defines fields; the client never makes a type of its own. */
export type ComponentType =
  | 'TEXT'
  | 'DIGIT'
  | 'SINGLE_SELECT'
  | 'MULTIPLE_SELECT'
  | 'DATE'
  | 'DATETIME'
  | 'RATE'
  | 'MEMBER'
  | 'DEPARTMENT'
  | 'ROLE'
  | 'IMAGE'
  | 'FILE'
  | 'SIGNATURE'
  | 'SERIAL_NUMBER'
  | 'SUBFORM'
  | 'REFERENCE_RECORD'
  | 'REFERENCE_FIELD'
  | 'DIVIDER'
  | 'AREA'
  | 'MAIL'
  | 'TELEPHONE'
  | 'LOCATION'
  | 'FORMULA'
  | 'SUMMARY'
  | 'CERTIFICATE'
  | 'TEXT_COMB'
  | 'RICH_TEXT'
  | 'DATA_BARCODE'
  | 'USER_TARGET'

/** One field of a worksheet, as the server defines it. `Component<'DIGIT'>` is a field of that type. */
export interface Component<Type extends ComponentType = ComponentType> {
  /** Also the key of the field's value in a record. */
  id?: string
  type: Type
  key?: string
  name?: string
  /** The editor's placeholder. */
  hint?: string
  /** A help text under the field. */
  description?: string
  /** The record's title is this field's value. */
  titleFlag?: boolean
  systemFlag?: boolean
  readable?: boolean
  editable?: boolean
  /** Hidden in the form of a new record. */
  createReadable?: boolean
  required?: boolean
  unique?: boolean
  row?: number
  col?: number
  /** The settings of the field's type. */
  extra?: SettingsOf<Type>
  defaultValue?: DefaultValueSetting
  /** The child worksheet of a sub-form, or the linked worksheet of a reference. */
  referenceWorksheetId?: string
  referenceWorksheet?: {
    id?: string
    name?: string
    subWorksheetFlag?: boolean
    [key: string]: unknown
  } | null
  referenceWorksheetComponents?: Component[] | null
  /** Which fields of that worksheet are shown. */
  referenceShowComponentIds?: string[] | null
  referenceRecordType?: 'SINGLE' | 'MULTIPLE'
  referenceRelationType?: string
  referenceSourceId?: string
  /** The reference or sub-form of this worksheet through which another field is reached. */
  referenceRecordId?: string
  /** The field reached that way, or "RECORDS" when a summary counts rows. */
  referenceComponentId?: string
  referenceComponent?: Component | null
  scanBeforeOpenFormFlag?: boolean
  scanInputComponentIds?: string[] | null
  /** Texts and linked records can be filled in by scanning, and with the second flag in no other way. */
  allowScanningInputFlag?: boolean
  disableManualInputFlag?: boolean
}

export interface SelectOption {
  key: string
  value: string
  position?: number
  color?: string
  score?: number
  defaultFlag?: boolean
  /** The "other" option, which asks for a text of the user's own. */
  customOtherFlag?: boolean
  deletedFlag?: boolean
  otherValue?: string
}

export interface DefaultValueSetting {
  type?: 'STATIC' | 'CUSTOM' | 'FORMULA' | 'DYNAMIC'
  /** STATIC: the entries that an administrator put in. */
  value?: DefaultValueEntry[]
  /** CUSTOM: a template that names fields as "<id>". */
  custom?: string
  formula?: string
  dynamic?: unknown
  /** The fields that the setting refers to. */
  extra?: { componentId?: string; [key: string]: unknown }[]
  [key: string]: unknown
}

export interface DefaultValueEntry {
  text?: string
  fields?: { targetId?: string; targetName?: string; avatars?: unknown; [key: string]: unknown }
  [key: string]: unknown
}

/** A value of a field whose type isn't known, or one that isn't checked yet. */
export type FieldValue = unknown

/** A record's values by component id. */
export type FieldValues = Record<string, FieldValue>

export interface MemberValue {
  id: string
  nickname: string
  avatars?: Record<string, string> | null
}

export interface DepartmentValue {
  id: string
  name: string
}

export interface DepartmentNode extends DepartmentValue {
  children?: DepartmentNode[] | null
}

/** A stored file: the element of a picture, file or signature field. */
export interface Attachment {
  id: string
  name: string
  size?: number
  extension?: string
  url: { original: string; previewUrl?: string; [size: string]: string | undefined }
}

export interface LocationValue {
  /** Null for a place that has no name of its own. */
  title: string | null
  address: string
  x: number
  y: number
}

export interface AreaValue {
  /** The names of the chosen levels, joined by "/". */
  name: string
  code: string
  [key: string]: unknown
}

/** A linked record carries its values twice: under `fields` and, by component id, beside its own keys. */
export interface LinkedRecord {
  id?: string
  rowId: string
  title?: string
  fields?: FieldValues
  operateType?: 'CREATE' | 'UPDATE' | 'DELETE'
  /** The phone has dropped the window while its page was open: nothing has checked it yet. */
  isUnfinished?: boolean
  [componentId: string]: unknown
}

/** A row of a sub-form; its child values stand beside `rowId`. */
export interface SubFormRow {
  rowId: string
  operateType?: 'CREATE' | 'UPDATE' | 'DELETE'
  [componentId: string]: unknown
}

/** What a record holds in a filled-in field, by the field's type. */
export interface ValuesByType {
  TEXT: string
  DIGIT: number | string
  /** The keys of the chosen options. One entry for a single choice. */
  SINGLE_SELECT: string[]
  MULTIPLE_SELECT: string[]
  /** As exact as the field keeps it, such as "2024-03-05". */
  DATE: string
  /** "08:30" or "08:30:00". */
  DATETIME: string
  RATE: number | string
  MEMBER: MemberValue[]
  DEPARTMENT: DepartmentValue[]
  ROLE: FieldValue
  IMAGE: Attachment[]
  FILE: Attachment[]
  SIGNATURE: Attachment
  SERIAL_NUMBER: string
  /** Records in a list only say how many rows or links they have. */
  SUBFORM: SubFormRow[] | number
  REFERENCE_RECORD: LinkedRecord[] | number
  /** A value of the field that it shows. */
  REFERENCE_FIELD: FieldValue
  DIVIDER: FieldValue
  AREA: AreaValue
  MAIL: string
  TELEPHONE: string
  LOCATION: LocationValue
  FORMULA: number | string
  /** The first or last entry of a column is a value of that column. */
  SUMMARY: FieldValue
  CERTIFICATE: string
  TEXT_COMB: string
  /** HTML. */
  RICH_TEXT: string
  DATA_BARCODE: FieldValue
  USER_TARGET: FieldValue
}

export type ValueOf<Type extends ComponentType = ComponentType> = ValuesByType[Type]
