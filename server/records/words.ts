/*
 * Chooses by a field's type how its stored value becomes text. Ids are looked up in the desk's
 * directory or among the linked records, so the words are the present names and titles.
 */
import { chosenOptions } from '../../src/core/fields/options.ts'
import type { AreaValue, Component, ComponentType, FieldValue } from '../../src/core/fields/types.ts'
import type { RecordDesk } from './desk.ts'
import { findLinked } from './table.ts'

type ToWords = (value: FieldValue, component: Component) => string

/** What people read in a field, to search in and to order by. Undefined for fields that hold no words. */
export function createWording({ db, presenter }: RecordDesk): (type: ComponentType) => ToWords | undefined {
  // Takes a single id as well as a list. A nickname goes before a name.
  const namesOf = (ids: FieldValue, known: ReadonlyMap<string, { name?: string; nickname?: string }>) =>
    joined([ids].flat() as string[], (id) => known.get(id)?.nickname ?? known.get(id)?.name)
  const labelsOf: ToWords = (value, select) =>
    chosenOptions(select, value)
      .map((option) => option.value)
      .join(' ')
  const words: Partial<Record<ComponentType, ToWords>> = {
    TEXT: String,
    MAIL: String,
    TELEPHONE: String,
    CERTIFICATE: String,
    SERIAL_NUMBER: String,
    TEXT_COMB: String,
    DIGIT: String,
    DATE: String,
    SINGLE_SELECT: labelsOf,
    MULTIPLE_SELECT: labelsOf,
    MEMBER: (ids) => namesOf(ids, presenter.directory.members),
    DEPARTMENT: (ids) => namesOf(ids, presenter.directory.departments),
    AREA: (area) => (area as AreaValue).name,
    // Linked records that are gone are skipped by `findLinked`, so they leave no gap.
    REFERENCE_RECORD: (rowIds, { referenceWorksheetId = '' }) =>
      joined(findLinked(db, referenceWorksheetId, rowIds), ({ title }) => title),
  }
  return (type) => words[type]
}

/**
 * An item without words still takes its place: "Ann", nothing and "Bo" become "Ann  Bo", with two
 * spaces.
 */
const joined = <Item>(items: readonly Item[], read: (item: Item) => string | undefined) =>
  items.map((item) => read(item) ?? '').join(' ')
