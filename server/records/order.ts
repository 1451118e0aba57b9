/*
 * Makes the comparison by which a view's records are sorted. The sort text is taken apart once;
 * each comparison then reads both values, settles empty ones first and applies the direction only
 * to the rest.
 */
import { hasValue } from '../../src/core/fields/emptiness.ts'
import { optionsOf } from '../../src/core/fields/options.ts'
import type { FieldValue } from '../../src/core/fields/types.ts'
import { currentValue } from './currentValue.ts'
import type { RecordDesk } from './desk.ts'
import type { StoredRecord } from './table.ts'

/**
 * Digits compare as numbers: "Item 2" comes before "Item 10".
 */
const collator = new Intl.Collator(['en', 'zh'], { numeric: true })

/** Compares by one field, "orderDate,DESC". Records without a value stand at the end in either direction. */
export function createOrder({ db, worksheet }: RecordDesk, sort: string) {
  const [componentId = '', direction] = sort.split(',')
  const component = worksheet.components.find(({ id }) => id === componentId)
  const options = component ? optionsOf(component).map(({ key }) => key) : []
  const sign = direction === 'DESC' ? -1 : 1

  // An id that matches no field is read from the record itself, as with createdAt.
  const read = (record: StoredRecord): FieldValue =>
    component ? currentValue(db, worksheet, component, record.fields) : record[componentId as 'createdAt']
  const compareValues = (left: unknown, right: unknown) => {
    if (typeof left === 'number' && typeof right === 'number') return left - right
    // Options follow their order in the field's list, not the alphabet.
    if (options.length) return options.indexOf(String(left)) - options.indexOf(String(right))
    return collator.compare(String(left), String(right))
  }
  return (left: StoredRecord, right: StoredRecord) => {
    const [a, b] = [read(left), read(right)]
    // An empty left value against a filled right one gives 1 and goes behind it; two empty ones
    // give 0. No sign is applied, or DESC would bring the empty ones to the front.
    if (!hasValue(a) || !hasValue(b)) return Number(hasValue(b)) - Number(hasValue(a))
    return sign * compareValues(a, b)
  }
}
