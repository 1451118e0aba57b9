import type { RecordDesk } from '../desk.ts'
import type { StoredRecord } from '../table.ts'
import { createShownText } from './shownText.ts'

/** Finds records by what people read in them. */
export function createSearch(desk: RecordDesk, keywords: string) {
  const wanted = keywords.trim().toLowerCase()
  const components = desk.catalogue.fieldsOf(desk.worksheet)
  // Whoever can't read the field that gives the title doesn't find out by a search what it holds.
  const isTitleOpen = components.find(({ titleFlag }) => titleFlag)?.readable !== false
  const texts = components.flatMap((component) => {
    const toText = component.readable && createShownText(desk, component, wanted)
    return toText ? [toText] : []
  })
  return ({ title, fields }: StoredRecord) =>
    (isTitleOpen && title.toLowerCase().includes(wanted)) ||
    texts.some((toText) => toText(fields).toLowerCase().includes(wanted))
}
