import type { Component as VueComponent } from 'vue'
import type { Component, ComponentType } from '@/core/fields'
import ChoiceValue from './values/ChoiceValue.vue'
import NumberValue from './values/NumberValue.vue'
import PeopleValue from './values/PeopleValue.vue'
import RangeValue from './values/RangeValue.vue'
import RecordValue from './values/RecordValue.vue'
import RegionValue from './values/RegionValue.vue'
import StarsValue from './values/StarsValue.vue'
import TextValue from './values/TextValue.vue'
import TimeValue from './values/TimeValue.vue'
import VqUseDateShortCuts from './VqUseDateShortCuts.vue'

/** What edits the value of a condition is given. It reports each change by `update:modelValue`. */
export interface FilterEditorProps {
  /** The field whose kind of value is tested, and the name of the one that the condition is about. */
  field: Component
  label: string
  /** The worksheet that is filtered. */
  worksheetId: string
  modelValue?: unknown
  /** Whether the condition can name several values. */
  multiple?: boolean
  /** The application whose collaborators from outside can be named, too. */
  externalAppId?: string
}

/** By the type of the tested values. Fields of other types can only be empty or not. */
export const filterEditors: Partial<Record<ComponentType, VueComponent>> = {
  TEXT: TextValue,
  TELEPHONE: TextValue,
  DIGIT: NumberValue,
  RATE: NumberValue,
  SINGLE_SELECT: ChoiceValue,
  MULTIPLE_SELECT: ChoiceValue,
  MEMBER: PeopleValue,
  DEPARTMENT: PeopleValue,
  REFERENCE_RECORD: RecordValue,
  AREA: RegionValue,
  DATE: VqUseDateShortCuts,
  DATETIME: TimeValue,
}

/** In a view's quick filters, dates are ranges and stars are tapped. A text counts once it is typed. */
export const quickEditors: typeof filterEditors = {
  ...filterEditors,
  RATE: StarsValue,
  DATE: RangeValue,
  DATETIME: RangeValue,
}
