import type { Component } from 'vue'
import type { ViewType, Worksheet, WorksheetRecord, WorksheetView } from '@/api/types/worksheets'
import type { FilterCondition } from '@/core/conditions/types'
import CalendarView from '../calendar/CalendarView.vue'
import CardView from '../table/CardView.vue'

/** What every view of a worksheet is given. It asks the page's record access for its records. */
export interface ViewProps {
  worksheet: Worksheet
  view: WorksheetView
  /** What the user searches for, and the conditions that they set beside those of the view. */
  keywords: string
  filters: readonly FilterCondition[]
  appColor: string
  /** Whether the user may add records. */
  mayCreate: boolean
}

/** What a view reports. The page decides what follows. */
export interface ViewEvents {
  open: [record: Pick<WorksheetRecord, 'id'>]
  /** A new record, perhaps on a certain day. */
  create: [start?: { componentId: string; value: string }]
  /** How many records there are. */
  count: [total: number]
}

export const viewTypes: Record<ViewType, Component> = {
  TABLE: CardView,
  CALENDAR: CalendarView,
}
