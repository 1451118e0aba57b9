import type { FilterCondition } from '../conditions/types.ts'
import type { DateGranularity } from '../time/index.ts'
import type { ComponentType, SelectOption } from './types.ts'

/** The settings of a field (its `extra`), by the field's type. They come from the server, so each may be missing. */
export interface SettingsByType {
  TEXT: TextSettings
  DIGIT: DigitSettings
  SINGLE_SELECT: SelectSettings
  MULTIPLE_SELECT: SelectSettings
  DATE: DateSettings
  DATETIME: TimeSettings
  RATE: RateSettings
  MEMBER: PeopleSettings
  DEPARTMENT: PeopleSettings
  ROLE: RoleSettings
  IMAGE: FileSettings
  FILE: FileSettings
  SIGNATURE: CommonSettings
  SERIAL_NUMBER: SerialNumberSettings
  SUBFORM: SubFormSettings
  REFERENCE_RECORD: ReferenceRecordSettings
  REFERENCE_FIELD: ReferenceFieldSettings
  DIVIDER: DividerSettings
  AREA: AreaSettings
  MAIL: CommonSettings
  TELEPHONE: TelephoneSettings
  LOCATION: LocationSettings
  FORMULA: FormulaSettings
  SUMMARY: SummarySettings
  CERTIFICATE: CertificateSettings
  TEXT_COMB: CommonSettings
  RICH_TEXT: CommonSettings
  DATA_BARCODE: BarcodeSettings
  USER_TARGET: CommonSettings
}

export type SettingsOf<Type extends ComponentType = ComponentType> = SettingsByType[Type]

/** Numbers come as the designer's inputs give them, which may be as texts. */
type NumberSetting = number | string | null

export interface CommonSettings {
  /** What a new record starts with. Anything but a list says that there is nothing. */
  defaultValue?: FixedDefault[] | string | number | boolean | null
}

export interface FixedDefault {
  /** A default with a type, such as the signed-in user, is calculated. */
  type?: string
  custom?: { memberId?: string; departmentId?: string; staticValue?: string }[]
}

export interface TextSettings extends CommonSettings {
  multiline?: boolean
  /** The least and most characters. Only a text counts. */
  minWord?: NumberSetting
  maxWord?: NumberSetting
  /** The JSON text of a pattern and its message: `{ regex, errorInfo }`. */
  regex?: string | null
  allowScanningInputFlag?: boolean
  /** Together with `allowScanningInputFlag`: the text can only be scanned. */
  disableManualInputFlag?: boolean
}

export interface CertificateSettings extends CommonSettings {
  /** The mainland identity card, unless it names another document. */
  certificateType?: 'PASSPORT' | 'HK_PASSPORT' | 'HK_IDENTITY_CARD' | 'HK_MACAO_PASS' | 'TAIWAN_PASS' | null
}

/** How a number is written. */
export interface NumberFormat {
  /** The number of decimals. */
  point?: NumberSetting
  showCommas?: boolean
  showPercent?: boolean
  prefix?: string
  suffix?: string
}

export interface DigitSettings extends CommonSettings, NumberFormat {
  /** Stands behind the number where there is neither a prefix nor a suffix. */
  unit?: string
  /** False is no limit. */
  minValue?: NumberSetting | false
  maxValue?: NumberSetting | false
  allowDigitRange?: boolean
  /** Every number field has these two, and nothing reads them. */
  multiline?: boolean
  options?: SelectOption[]
}

export interface SelectSettings extends CommonSettings {
  options?: SelectOption[]
  present?: 'DROPDOWN' | 'LIST'
  /** Options are shown in their colours. */
  colorful?: boolean
  /** The shared option set that the options come from, where `optionSetType` says so. */
  optionSet?: string
  optionSetType?: 'CUSTOMIZE' | 'USE_OPTION_SETS'
  /** Users may add options to a dropdown. */
  addOption?: boolean
  /** The "other" option asks for an explanation. */
  otherFlag?: boolean
  /** Options have scores, with which formulas calculate. */
  enableScoreFlag?: boolean
  /** The least and most options of a multiple choice. */
  allowSelectRange?: boolean
  minValue?: NumberSetting | false
  maxValue?: NumberSetting | false
  /** STORAGE: the options are those of `referenceComponent`. */
  type?: 'STORAGE'
}

/** The earliest or latest value of a date or time field. */
export interface DateLimit {
  type?: 'STATIC' | 'CUSTOM'
  value?: { text?: string }[]
  /** "<component id>": the field that holds the limit. */
  custom?: string
}

interface LimitSettings extends CommonSettings {
  startTime?: DateLimit | null
  endTime?: DateLimit | null
  enableStartTime?: boolean
  enableEndTime?: boolean
}

export interface DateSettings extends LimitSettings {
  type?: 'DATE' | 'DATETIME'
  /** How exactly the date is kept. Older definitions have the plurals. */
  dateFormatter?: DateGranularity | 'MINUTES' | 'SECONDS' | null
  weekdayFlag?: number
}

/** A time of day. */
export interface TimeSettings extends LimitSettings {
  /** MINUTES: without seconds. */
  type?: 'MINUTES' | 'SECONDS'
  enableIntervalFlag?: boolean
  minuteInterval?: number
}

export interface RateSettings extends CommonSettings {
  /** The number of stars. */
  star?: NumberSetting
  allowHalf?: boolean
}

export interface PeopleSettings extends CommonSettings {
  multiple?: boolean
}

export interface RoleSettings extends CommonSettings {
  multiple?: boolean
  type?: 'MEMBER'
}

export interface FileSettings extends CommonSettings {
  multiple?: boolean
}

export interface SerialNumberSettings extends CommonSettings {
  rules?: SerialNumberRule[]
}

/** The parts that a serial number is put together from. */
export type SerialNumberRule =
  | {
      type: 'COUNTER'
      resetType?: 'NONE' | 'DAY' | 'MONTH' | 'YEAR'
      start?: number
      digitLength?: number
      fixedLengthFlag?: boolean
    }
  | { type: 'TEXT'; text: string }
  | { type: 'DATE'; format: string }

export interface SubFormSettings extends CommonSettings {
  allowCreateRecord?: boolean
  allowEditRecord?: boolean
  allowDeleteRecord?: boolean
  /** Stand around the number of rows. */
  prefix?: string
  suffix?: string
}

export interface ReferenceRecordSettings extends CommonSettings {
  present?: 'CARD' | 'TABLE' | 'DROPDOWN'
  /** The view of the linked worksheet that records are chosen from. */
  viewId?: string | null
  allowCreateRecord?: boolean | null
  allowSelectRecord?: boolean | null
  /** Only records that pass can be chosen. */
  selectRecordFilters?: FilterCondition[] | null
  /** The linked worksheet's field to search in. Without one, it is the title. */
  searchSetting?: { searchComponentId?: string } | null
}

export interface ReferenceFieldSettings extends CommonSettings {
  /** SHOW: follows the linked record. STORAGE: keeps what it was when it was linked. */
  type?: 'SHOW' | 'STORAGE'
}

export interface DividerSettings extends CommonSettings {
  showTitle?: boolean
  /** A rich text for whoever fills in the form. */
  value?: string
}

export interface AreaSettings extends CommonSettings {
  /** How deep the choice goes. */
  type?: 'PROVINCE' | 'PROVINCE_CITY' | 'PROVINCE_CITY_DISTRICT'
  multiple?: boolean
}

export interface TelephoneSettings extends CommonSettings {
  type?: 'MOBILE' | 'LANDLINE'
  /** A mobile number is shown and kept with its country. */
  enableCountryFlag?: boolean
  /** Two-letter country codes. Of the defaults, the first one counts. */
  defaultCountry?: string[]
  allowCountries?: string[] | null
  /** These are listed before the others. */
  commonCountries?: string[] | null
}

export interface LocationSettings extends CommonSettings {
  type?: 'MAP'
  /** Only places within `distance` metres can be chosen. */
  restricted?: boolean
  distance?: number
  showMap?: boolean
  showLongitudeLatitude?: boolean
}

/** What a formula computes with: a template of texts and fields, a field, or a date that the designer typed. */
export interface FormulaOperand {
  type?: 'CUSTOM' | 'STATIC'
  /** Such as "<price>*2" or "+1M-<days>d". */
  custom?: string
  value?: { text?: string }[]
  /** The fields that it refers to. */
  extra?: { componentId?: string }[]
}

export interface FormulaSettings extends CommonSettings, NumberFormat {
  dataType?: 'DIGIT' | 'DATE'
  /** DIGIT: CUSTOM or a function such as SUM. DATE: DURATION, ADD_SUB, or anything else for the distance from now. */
  computeType?: string
  digitValue?: FormulaOperand
  startValue?: FormulaOperand
  endValue?: FormulaOperand
  /** ADD_SUB: the amounts that move the start. */
  calculateValue?: FormulaOperand
  /** The form of a date that ADD_SUB gives. INCLUDE_LAST_DAY: a duration counts its last day in full. */
  format?: 'DATE' | 'DATETIME' | 'MINUTE' | 'SECOND' | 'INCLUDE_LAST_DAY'
  /** The unit of a duration or distance, such as "MINUTE". */
  unit?: string
  weekdays?: number[]
  computeSort?: 'DATE_TARGET_MINUS_NOW' | 'DATE_NOW_MINUS_TARGET'
  /** A negative distance stays empty. */
  showMinus?: boolean
  /** Empty fields count as 0. */
  zeroFlag?: boolean
}

export interface SummarySettings extends CommonSettings, NumberFormat {
  type?: 'COUNT_NON_NULL' | 'COUNT_IS_NULL' | 'SUM' | 'AVG' | 'MAX' | 'MIN' | 'EARLY' | 'LAST'
  /** PERCENT: the figure is a share. */
  summaryShowType?: 'PERCENT' | null
  /** Only rows that pass are counted. */
  selectRecordFilters?: FilterCondition[] | null
  unit?: string
}

export interface BarcodeSettings extends CommonSettings {
  type?: 'BARCODE' | 'QR_CODE'
  /** What a QR code says. */
  dataSourceType?: 'FIELD_CONTENT' | 'RECORD_LINK'
}
