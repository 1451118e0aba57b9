import { memoize } from 'es-toolkit'
import { isType, settingsOf } from '../../../src/core/fields/isType.ts'
import type { FormulaSettings } from '../../../src/core/fields/settings.ts'
import { systemFields } from '../../../src/core/fields/systemFields.ts'
import type { Component, ComponentType, FieldValue } from '../../../src/core/fields/types.ts'
import { calcDateFormula, countsFromNow } from '../../../src/core/formulas/dateFormula.ts'
import type { Clock } from '../../../src/core/time/index.ts'
import type { Database } from '../../base/database.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import { openTable, pickLinked, type StoredRecord } from '../table.ts'

/**
 * The field whose value a component shows. A code shows another one of its record, and never anything older; what every
 * record has may be among them. Undefined when that field is gone.
 */
export function findShownField(
  components: readonly Component[],
  component: Component,
): Component | undefined {
  if (!isType(component, 'DATA_BARCODE')) return component
  const { referenceComponentId: codedId = '' } = component
  return (
    components.find(({ id }) => id === codedId) ??
    systemFields.get(codedId) ??
    (codedId === 'rowId' ? { id: codedId, type: 'TEXT' } : undefined)
  )
}

type Reader = (record: StoredRecord) => FieldValue

const linkTypes: ComponentType[] = ['REFERENCE_RECORD', 'SUBFORM']

/** Whether what a field shows may be other than what its record has kept. */
export function isFollower(component: Component): boolean {
  return (
    [...linkTypes, 'REFERENCE_FIELD', 'DATA_BARCODE'].includes(component.type) ||
    countsFromNow(settingsOf(component, 'FORMULA') ?? {})
  )
}

/**
 * Reads a field of many records: what it follows is found once. One that shows a field of a linked record follows that
 * record, unless it keeps what it was when it was linked. One that counts from now follows the clock.
 */
export function createReader(
  db: Database,
  worksheet: StoredWorksheet,
  component: Component,
  clock: Clock,
): Reader {
  const field = findShownField(worksheet.components, component)
  if (!field) return () => null
  const { id = '', type, referenceRecordId, referenceComponentId = '' } = field
  const formula = settingsOf(field, 'FORMULA')
  if (formula && countsFromNow(formula)) return createCount(db, worksheet, formula, clock)
  if (linkTypes.includes(type)) {
    const follow = followLink(db, field)
    return (record) => follow(record).map(({ rowId }) => rowId)
  }
  const isFollowing = isType(field, 'REFERENCE_FIELD') && field.extra?.type !== 'STORAGE'
  if (!isFollowing) return (record) => readKept(record, id)
  const follow = followLink(
    db,
    worksheet.components.find((own) => own.id === referenceRecordId),
  )
  return (record) => {
    const [linked] = follow(record)
    return linked ? readKept(linked, referenceComponentId) : null
  }
}

/** A record goes on naming those that were deleted since. */
function followLink(db: Database, link: Component | undefined): (record: StoredRecord) => StoredRecord[] {
  if (!link?.referenceWorksheetId) return () => []
  const table = openTable(db, link.referenceWorksheetId)
  return ({ fields }) => pickLinked(table, fields[link.id ?? ''])
}

/** Some values every record has beside those of its worksheet's fields. */
const readKept = (record: StoredRecord, id: string): FieldValue =>
  id === 'rowId' || systemFields.has(id) ? record[id as 'rowId'] : (record.fields[id] ?? null)

function createCount(
  db: Database,
  worksheet: StoredWorksheet,
  formula: FormulaSettings,
  clock: Clock,
): Reader {
  const startId = formula.startValue?.extra?.[0]?.componentId ?? ''
  const component = worksheet.components.find(({ id }) => id === startId) ?? systemFields.get(startId)
  // What counts itself is no date to count from.
  const isDate = component && !countsFromNow(settingsOf(component, 'FORMULA') ?? {})
  const read = isDate ? createReader(db, worksheet, component, clock) : undefined
  // Many records have the same day.
  const countFrom = memoize((value: FieldValue) => {
    const start = read && component ? { component, value } : null
    const count = calcDateFormula(formula, () => start, clock)
    return count === '' ? null : count
  })
  return (record) => countFrom(read?.(record) ?? null)
}
