import { resolveConditionValues, type FilterCondition, type FilterEntry } from '../conditions/index.ts'
import {
  hasValue,
  WorksheetModel,
  type Component,
  type ComponentModel,
  type FieldValue,
  type LinkedRecord,
} from '../fields/index.ts'
import { keptBack, NotHere, whenHere } from '../fields/notHere.ts'
import { readValue } from '../fields/records.ts'
import type { Calculation } from './calculation.ts'
import { convertDefaultValue } from './conversion.ts'
import { readField, readValues } from './reading.ts'
import { mostRecords, toNewRow } from './records.ts'
import { fitValue } from './shape.ts'

/** Looks a value up in the records of another worksheet. */
export interface DynamicSetting {
  targetWorksheetId: string
  conditions?: FilterCondition[]
  targetComponentId?: string
  /** Which field of the found records goes into which column of a sub-form. */
  mappers?: { sourceComponentId: string; targetComponentId: string }[]
}

export async function calcDynamicDefaultValue(
  target: ComponentModel,
  calculation: Calculation,
): Promise<FieldValue> {
  const { source, isPartial } = calculation
  const setting = target.defaultValue.dynamic as DynamicSetting
  const conditions = toQuery(setting.conditions ?? [], calculation)
  if (!conditions.length) return ''

  const records = await source.findRecords(setting.targetWorksheetId, conditions, mostRecordsOf(target))
  if (!records) throw keptBack
  if (!records.length) return ''
  if (target.type === 'REFERENCE_RECORD') {
    return convertDefaultValue({ accumulated: '', value: records, records, target, origin: null, source })
  }

  const components = await source.findComponents(setting.targetWorksheetId)
  const origins = new WorksheetModel({ components }, calculation.context).registry
  const convert = (record: LinkedRecord, originId: string, field: ComponentModel) => {
    const found = { registry: origins, form: { get: (id: string) => readValue(record, id) }, isSaved: true }
    return convertDefaultValue({
      accumulated: '',
      value: readField({ ...found, isPartial }, originId),
      target: field,
      origin: origins.get(originId) ?? null,
      source,
    })
  }
  if (target.type !== 'SUBFORM') return convert(records[0]!, setting.targetComponentId ?? '', target)

  const columns = target.referenceWorksheetComponents as ComponentModel[]
  // The rows are closed to the user. At most, they are told which column gives them their names.
  if (!columns.some(({ readable }) => readable)) throw keptBack
  const toRow = async (record: LinkedRecord) => {
    const cells = (setting.mappers ?? []).map(async ({ sourceComponentId, targetComponentId }) => {
      const column = columns.find(({ id }) => id === sourceComponentId)
      if (!column) return []
      const value = await whenHere(() => convert(record, targetComponentId, column))
      return [[column.id, value instanceof NotHere ? undefined : fitValue(value, column)] as const]
    })
    // Looked up once more, it is still the same row: somebody may have it open.
    return toNewRow(Object.fromEntries((await Promise.all(cells)).flat()), record.rowId)
  }
  return Promise.all(records.map(toRow))
}

/** How many records a field takes something over from. */
export const mostRecordsOf = ({ type, referenceRecordType }: Component) =>
  type === 'SUBFORM' || referenceRecordType === 'MULTIPLE' ? mostRecords : 1

/** The conditions with plain values. One that refers to an empty field selects nothing, so with AND nothing is left. */
function toQuery(conditions: FilterCondition[], calculation: Calculation): FilterCondition[] {
  const context = {
    ...calculation.context,
    components: [...calculation.registry.values()],
    currentUser: calculation.source.currentUser,
  }
  const resolved = resolveConditionValues(conditions, readValues(calculation), context)
  const complete = resolved.filter(
    (condition, index) => !conditions[index]!.value?.custom || isComplete(condition),
  )
  const isLost = complete.length < resolved.length && conditions[0]?.spliceType !== 'OR'
  return isLost ? [] : complete.map(withPlainEntries)
}

function isComplete({ filterType, value }: FilterCondition) {
  return filterType === 'EMPTY' || filterType === 'NOT_EMPTY' || (!value?.custom && hasValue(value?.value))
}

/** The server compares members and departments by their ids. */
export function withPlainEntries(condition: FilterCondition): FilterCondition {
  const { value, filterType } = condition
  if (value?.type !== 'STATIC') return condition
  const entries = (value.value ?? []) as FilterEntry[]
  if (!entries.length && (filterType === 'EQUAL' || filterType === 'CONTAIN')) {
    return { ...condition, filterType: 'EMPTY' }
  }
  return { ...condition, value: { type: 'STATIC', value: entries.map(toPlainEntry) } }
}

function toPlainEntry({ text, day, fields }: FilterEntry): FilterEntry {
  const id = fields?.targetId ?? text
  return { text: id === 'NULL' ? null : id, ...(day === undefined ? {} : { day }) }
}
