import { formatByDateGranularity, type Clock } from '../time/index.ts'
import { submitChoice } from './options.ts'
import type { Component, ComponentType, FieldValue, FieldValues, SubFormRow } from './types.ts'

type ToSubmitValue<Type extends ComponentType = ComponentType> = (
  value: FieldValue,
  component: Component<Type>,
  clock: Clock,
) => FieldValue

/** The server calculates these itself. */
const notSubmitted: ToSubmitValue = () => undefined

/** Fields that aren't listed here are sent as they stand in the form. */
const submitByType: { [Type in ComponentType]?: ToSubmitValue<Type> } = {
  MEMBER: takeFromEach('id'),
  DEPARTMENT: takeFromEach('id'),
  FILE: takeFromEach('id'),
  REFERENCE_RECORD: submitLinks,
  SINGLE_SELECT: submitChoice,
  MULTIPLE_SELECT: submitChoice,
  DATE: (value, { extra }, clock) => formatByDateGranularity(value, extra?.dateFormatter, clock) || null,
  SUBFORM: submitRows,
  REFERENCE_FIELD: notSubmitted,
  FORMULA: notSubmitted,
  SUMMARY: notSubmitted,
  TEXT_COMB: notSubmitted,
  DIVIDER: notSubmitted,
}

/** A field's value in the form that the server takes; undefined when the field isn't sent at all. */
export function toSubmitValue<Type extends ComponentType>(
  component: Component<Type>,
  value: FieldValue,
  clock: Clock,
): FieldValue {
  const submit = submitByType[component.type]
  return submit ? submit(value, component, clock) : value
}

/** The entries may also be ids already, as in default values. */
function takeFromEach(key: 'id' | 'rowId'): ToSubmitValue {
  return (value) =>
    Array.isArray(value)
      ? value.map((entry) =>
          typeof entry === 'object' && entry ? (entry as Record<string, unknown>)[key] : entry,
        )
      : value
}

/** A record that isn't saved yet can't be named. */
function submitLinks(value: FieldValue, component: Component, clock: Clock): FieldValue {
  const rowIds = takeFromEach('rowId')(value, component, clock)
  return Array.isArray(rowIds) ? rowIds.filter(Boolean) : rowIds
}

const reshapedInRows: ComponentType[] = ['DATE', 'SINGLE_SELECT', 'MULTIPLE_SELECT']

/**
 * Rows are sent as they are, except that dates and choices take their stored form. A unique date of a new row is always
 * there, since the server compares it.
 */
function submitRows(rows: FieldValue, { referenceWorksheetComponents }: Component, clock: Clock): FieldValue {
  if (!Array.isArray(rows)) return undefined
  const columns = (referenceWorksheetComponents ?? []).filter(({ type }) => reshapedInRows.includes(type))
  return (rows as SubFormRow[]).map(toWholeRow).map((row) => {
    const isSent = ({ id = '', type, unique }: Component) =>
      row[id] !== undefined || (type === 'DATE' && unique && row.operateType === 'CREATE')
    const reshaped = columns
      .filter(isSent)
      .map((column) => [column.id, toSubmitValue(column, row[column.id!], clock)])
    return { ...row, ...Object.fromEntries(reshaped) }
  })
}

/** Only what was changed in a saved row stands beside the values that it came with. */
function toWholeRow(row: SubFormRow): SubFormRow {
  const { fields, ...changed } = row
  return row.operateType === 'UPDATE' ? { ...(fields as FieldValues | undefined), ...changed } : row
}
