/*
 * Sorts records by one field in three steps: each record's value becomes a key, the distinct keys
 * are ranked, and the records are sorted by these ranks. The costly comparison thus runs once over
 * the distinct keys, while the records themselves compare plain numbers. Records of equal rank
 * keep the order in which they came in, because the sort is stable.
 */
import { getValueField } from '../../../src/core/conditions/index.ts'
import { isFilledIn } from '../../../src/core/fields/emptiness.ts'
import { isSelect, optionsOf, readOtherText } from '../../../src/core/fields/options.ts'
import { systemFields } from '../../../src/core/fields/systemFields.ts'
import type { Component, FieldValue } from '../../../src/core/fields/types.ts'
import { compareTexts } from '../../../src/core/words.ts'
import { createReader } from './currentValue.ts'
import type { RecordDesk } from '../desk.ts'
import type { StoredRecord } from '../table.ts'
import { createWording } from './words.ts'

/**
 * Undefined stands for no value, and also for a choice that is no longer among the options. Both
 * end up last.
 */
type Key = number | string | undefined

/** Orders by one field, "orderDate,DESC". Records without a value stand at the end in either direction. */
export function sortRecords(
  desk: RecordDesk,
  records: readonly StoredRecord[],
  sort: string,
): StoredRecord[] {
  const { db, catalogue, worksheet, context } = desk
  const [componentId = '', direction] = sort.split(',')
  const components = catalogue.fieldsOf(worksheet)
  const component = components.find(({ id }) => id === componentId)
  const field = component
    ? getValueField(component, components)
    : (systemFields.get(componentId) ?? { type: 'TEXT' as const })

  const toKey = createKey(desk, field)
  // A field of the worksheet goes through a reader, as it may follow a link or the clock. What
  // every record has is taken from the record directly.
  const read = component && createReader(db, worksheet, component, context)
  const keys = records.map((record) => {
    const value = read ? read(record) : record[componentId as 'createdAt']
    return isFilledIn(field, value) ? toKey(value) : undefined
  })
  const ranks = rankKeys(keys, field?.type === 'DATE' ? compareDates : compareTexts)
  // Anything but "DESC" counts as ascending, also a sort without a direction.
  const sign = direction === 'DESC' ? -1 : 1
  return records
    .map((record, index) => ({ record, rank: ranks.get(keys[index]) }))
    .sort(({ rank: left }, { rank: right }) =>
      left === undefined || right === undefined
        ? Number(left === undefined) - Number(right === undefined)
        : sign * (left - right),
    )
    .map(({ record }) => record)
}

/** Choices are ordered as their options are, everything else by its number or its words. */
function createKey(desk: RecordDesk, field: Component | undefined): (value: FieldValue) => Key {
  if (field && isSelect(field)) {
    const options = optionsOf(field)
    const places = new Map(options.map(({ key }, place) => [key, place]))
    // This is -1 if no option takes own words; such a choice then comes before the first option.
    const other = options.findIndex((option) => option.customOtherFlag)
    return (value) => {
      // Of several choices only the first decides.
      const [first] = [value].flat()
      return readOtherText(first) === undefined ? places.get(first as string) : other
    }
  }
  const toWords = field && createWording(desk)(field.type)
  return (value) => (typeof value === 'number' || !toWords ? (value as Key) : toWords(value, field))
}

/**
 * Never returns 0, which is fine only because the keys it gets are distinct.
 */
const compareDates = (left: string, right: string) => (left < right ? -1 : 1)

/**
 * The place of each key among all. Comparing texts by language is slow, and thousands of records share a few dates or
 * people: each is compared once.
 */
function rankKeys(keys: readonly Key[], compare: (left: string, right: string) => number) {
  // Keys "B", undefined, "A", "B" give the ranks A 0 and B 1. Undefined gets no rank, by which the
  // caller knows what to put last.
  const distinct = [...new Set(keys)].filter((key) => key !== undefined)
  distinct.sort((left, right) =>
    typeof left === 'number' && typeof right === 'number'
      ? left - right
      : compare(String(left), String(right)),
  )
  return new Map<Key, number>(distinct.map((key, rank) => [key, rank]))
}
