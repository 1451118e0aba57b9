import { formatByDateGranularity } from '../time/index.ts'
import { submitChoice } from './options.ts'
import type { Component, ComponentType, FieldValue, SubFormRow } from './types.ts'

type ToSubmitValue = (value: FieldValue, component: Component) => FieldValue

/** The server calculates these itself. */
const notSubmitted: ToSubmitValue = () => undefined

/** Fields that aren't listed here are sent as they stand in the form. */
const submitByType: Partial<Record<ComponentType, ToSubmitValue>> = {
  MEMBER: takeFromEach('id'),
  DEPARTMENT: takeFromEach('id'),
  FILE: takeFromEach('id'),
  REFERENCE_RECORD: takeFromEach('rowId'),
  SINGLE_SELECT: submitChoice,
  MULTIPLE_SELECT: submitChoice,
  DATE: (value, { extra }) => formatByDateGranularity(value, extra?.dateFormatter) || null,
  SUBFORM: submitRows,
  REFERENCE_FIELD: notSubmitted,
  FORMULA: notSubmitted,
  SUMMARY: notSubmitted,
  TEXT_COMB: notSubmitted,
  DIVIDER: notSubmitted,
}

/** A field's value in the form that the server takes; undefined when the field isn't sent at all. */
export function toSubmitValue(component: Component, value: FieldValue): FieldValue {
  const submit = submitByType[component.type]
  return submit ? submit(value, component) : value
}

/** Whoever has only a list of ids, as defaults may, can hand it over as well. */
function takeFromEach(key: 'id' | 'rowId'): ToSubmitValue {
  return (value) =>
    Array.isArray(value)
      ? value.map((entry) =>
          typeof entry === 'object' && entry ? (entry as Record<string, unknown>)[key] : entry,
        )
      : value
}

/**
 * Rows are sent as they are, except that dates take their stored form. A unique date of a new row is always there,
 * since the server compares it.
 */
function submitRows(rows: FieldValue, { referenceWorksheetComponents }: Component): FieldValue {
  if (!Array.isArray(rows)) return undefined
  const dates = (referenceWorksheetComponents ?? []).filter(({ type }) => type === 'DATE')
  return (rows as SubFormRow[]).map((row) => {
    const sent = dates.filter(({ id = '', unique }) => id in row || (unique && row.operateType === 'CREATE'))
    return {
      ...row,
      ...Object.fromEntries(sent.map((date) => [date.id, toSubmitValue(date, row[date.id!])])),
    }
  })
}
