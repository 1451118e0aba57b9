import type { RecordDesk } from '../desk.ts'
import type { StoredRecord } from '../table.ts'
import { createShownText } from './shownText.ts'

/** Finds records by what people read in them. */
export function createSearch(desk: RecordDesk, keywords: string) {
  const wanted = keywords.trim().toLowerCase()
  const components = desk.catalogue.fieldsOf(desk.worksheet)
  const isTitleOpen = desk.catalogue.readsTitlesOf(desk.worksheet)
  const texts = components.flatMap((component) => {
    const toText = component.readable && createShownText(desk, component, wanted)
    return toText ? [toText] : []
  })
  return ({ title, fields }: StoredRecord) =>
    (isTitleOpen && title.toLowerCase().includes(wanted)) ||
    texts.some((toText) => toText(fields).toLowerCase().includes(wanted))
}
