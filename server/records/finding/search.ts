import { hasValue } from '../../../src/core/fields/emptiness.ts'
import type { RecordDesk } from '../desk.ts'
import type { StoredRecord } from '../table.ts'
import { createWording } from './words.ts'

/** Finds records by what people read in them. */
export function createSearch(desk: RecordDesk, keywords: string) {
  const wanted = keywords.trim().toLowerCase()
  const wordingOf = createWording(desk)
  const components = desk.catalogue.fieldsOf(desk.worksheet)
  // Whoever can't read the field that gives the title doesn't find out by a search what it holds.
  const isTitleOpen = components.find(({ titleFlag }) => titleFlag)?.readable !== false
  const fields = components.flatMap((component) => {
    const toWords = component.readable && wordingOf(component.type)
    return toWords ? { id: component.id ?? '', component, toWords } : []
  })
  return ({ title, fields: values }: StoredRecord) =>
    (isTitleOpen && title.toLowerCase().includes(wanted)) ||
    fields.some(({ id, component, toWords }) => {
      const value = values[id]
      return hasValue(value) && toWords(value, component).toLowerCase().includes(wanted)
    })
}
