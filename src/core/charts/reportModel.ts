import type { FilterCondition, FilterValue } from '../conditions/types.ts'
import type { ComponentType } from '../fields/types.ts'

export type ReportType = 'BAR' | 'LINE' | 'PIE' | 'HORIZONTAL_BAR' | 'NUMERICAL'
export type Calculation = 'COUNT' | 'SUM' | 'AVG' | 'MAX' | 'MIN'

/** A chart as its designer made it. */
export class ReportModel {
  applicationId = ''
  /** What the figures are grouped by. */
  axesX = new ReportAxis()
  /** What is counted or calculated: one series for each. */
  axesY: ReportAxis[] = [new ReportAxis()]
  customPageId: string | null = null
  displaySetUp = new ReportDisplaySetUp()
  extra: Record<string, unknown> = {}
  filters: FilterCondition[] | null = null
  /** A second field to group by: one series for each of its values. */
  group?: { componentId: string } | null
  id = ''
  name = '未命名'
  publicFlag = false
  sourceType: 'WORKSHEET' | 'CUSTOM_PAGE' = 'WORKSHEET'
  timeType = 'ALL'
  type: ReportType = 'BAR'
  viewId = ''
  web = new ReportWebSetting()
  worksheetId = ''

  constructor(values: Partial<ReportModel> = {}) {
    Object.assign(this, values)
  }
}

export class ReportAxis {
  axesName = ''
  axesType = 'COMPONENT_GROUP'
  componentId = ''
  componentName = ''
  componentType: ComponentType | '' = ''
  /** Records without a value form a category of their own. */
  statsNullFlag = true
  /** How a figure that is missing or 0 is written. */
  emptyDisplayType?: 'ZERO' | 'DASH'
  /** What a category's figure is; without it, the number of its records. */
  calculationType?: Calculation
  /** How finely dates are grouped; without it, as finely as the field keeps them. */
  dateFormatter?: string

  constructor(values: Partial<ReportAxis> = {}) {
    Object.assign(this, values)
  }
}

/** How a chart looks. */
export class ReportDisplaySetUp {
  legendFlag = true
  /** Decimals. */
  dot?: number = 2
  /** Whether a tap shows the figures. */
  showNumberFlag = true
  thousandBitFlag = false
  percentageFlag = false
  numberMagnitude?: string
  unit?: string
  /** "PREFIX" puts the unit before the number. */
  fixType?: string
  /** The name of a palette. */
  chartColorType?: string
  displayType?: 'SOLID' | 'THICK_RING' | 'THIN_RING' | 'PERCENTAGE' | 'STACKED' | 'LADDER'
  legendPositionFlag?: boolean
  /** Whether the figures stand in the chart. */
  numberLabelFlag?: boolean
  auxiliaryLines?: AuxiliaryLine[]
  axesXStyleFlag?: boolean
  axesXStyle?: { title?: string }
  axesYStyleFlag?: boolean
  axesYStyle?: {
    title?: string
    minValue?: number | string | null
    maxValue?: number | string | null
    tickLabelFlag?: boolean
    lineType?: string
  }
  fontStyle?: { axesXColor?: string; axesYColor?: string }

  constructor(values: Partial<ReportDisplaySetUp> = {}) {
    Object.assign(this, values)
  }
}

export interface AuxiliaryLine {
  enableFlag?: boolean
  name?: string
  color?: string
  showContents?: string[]
  calculationType?: Calculation
  componentValue?: FilterValue
}

/** Where the chart stands on the web page; the phone shows one below the other. */
export class ReportWebSetting {
  title = ''
  titleVisible = false
  layout = new ReportLayout()
}

export class ReportLayout {
  h = 9
  i = 0
  staticFlag = false
  w = 6
  x = 6
  y = 10
}

interface ChartPoint {
  /** The category: a text, or the key of an option, a person or a department. "" for records without a value. */
  x: string
  v: number | string | null
}

export interface ChartSeries {
  key: string
  value: ChartPoint[]
  dot?: number
}

/** A chart's figures as the server computed them. */
export interface ReportData {
  /** Null when a field that the report needs is gone, or withheld. A report on a custom page may have a single figure. */
  map: ChartSeries[] | { value: number | string | null } | null
  /** By field: what the keys of its categories are called. */
  valueMap: Record<string, Record<string, string>> | null
  report: ReportModel
}
