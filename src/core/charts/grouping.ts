import { memoize } from 'es-toolkit'
import { findField, getValueField } from '../conditions/components.ts'
import type { ConditionContext } from '../conditions/types.ts'
import { isFilledIn } from '../fields/emptiness.ts'
import { settingsOf } from '../fields/isType.ts'
import { isSelect, optionsOf, readOtherText } from '../fields/options.ts'
import { placeLines } from '../fields/models/places.ts'
import { readValue } from '../fields/records.ts'
import type { AreaValue, Component, FieldValue, FieldValues, LocationValue } from '../fields/types.ts'
import { formatByDateGranularity, type Clock } from '../time/index.ts'
import type { ReportAxis } from './reportModel.ts'

/** How records fall into categories by one of their fields. */
export interface Grouping {
  /** A record with several people or choices counts for each of them. */
  keysOf: (record: FieldValues) => string[]
  /** 0 for categories without an order of their own. */
  compare: (left: string, right: string) => number
}

type Axis = Pick<ReportAxis, 'componentId'> & Partial<ReportAxis>

/** Undefined when the field is gone. */
export function createGrouping(
  axis: Axis,
  context: Pick<ConditionContext, 'components' | keyof Clock>,
): Grouping | undefined {
  const { components } = context
  const { componentId, statsNullFlag = true, dateFormatter } = axis
  const component = findField(components, componentId)
  const field = component && getValueField(component, components)
  if (!field) return undefined

  const toKeys = createKeys(field, context, dateFormatter)
  const none = statsNullFlag ? [''] : []
  return {
    keysOf(record) {
      const value = readValue(record, componentId)
      const keys = isFilledIn(field, value) ? toKeys(value) : none
      return keys.length ? keys : none
    },
    compare: createComparison(field),
  }
}

function createKeys(field: Component, clock: Clock, dateFormatter?: string): (value: FieldValue) => string[] {
  if (field.type === 'DATE') {
    const granularity = dateFormatter ?? settingsOf(field, 'DATE')?.dateFormatter
    // Thousands of records share a few hundred days.
    const toPeriod = memoize((date: FieldValue) => formatByDateGranularity(date, granularity, clock))
    return (value) => [toPeriod(value)]
  }
  if (field.type === 'AREA') return createRegionKeys()
  if (field.type === 'LOCATION') return (value) => [placeLines(value as LocationValue).join(' ')]
  if (!isSelect(field)) return toTexts

  const other = optionsOf(field).find((option) => option.customOtherFlag)?.key
  return (value) => toTexts(value).map((key) => (other && readOtherText(key) !== undefined ? other : key))
}

/** One region may have been chosen in two languages. It goes by the name that is met first. */
function createRegionKeys() {
  const names = new Map<string, string>()
  return (value: FieldValue) => {
    const { code, name } = value as AreaValue
    const known = names.get(code) ?? name
    names.set(code, known)
    return [known]
  }
}

const toTexts = (value: FieldValue) => (Array.isArray(value) ? value.map(String) : [String(value)])

/** Dates follow each other, choices stand as their options do, and records without a value come last. */
function createComparison(field: Component): Grouping['compare'] {
  const emptyLast = (left: string, right: string) => Number(left === '') - Number(right === '')
  if (isSelect(field)) {
    const places = new Map(optionsOf(field).map(({ key }, place) => [key, place]))
    const placeOf = (key: string) => places.get(key) ?? places.size
    return (left, right) => emptyLast(left, right) || placeOf(left) - placeOf(right)
  }
  if (field.type !== 'DATE' && field.type !== 'DATETIME') return emptyLast
  return (left, right) => emptyLast(left, right) || (left < right ? -1 : Number(left > right))
}
