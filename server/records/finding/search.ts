/*
 * Builds one test for a whole search: the keywords are folded once, and a record passes when its
 * title, where titles may be read, contains them or a test of one of its fields accepts it.
 */
import { foldText } from '../../../src/core/words.ts'
import type { RecordDesk } from '../desk.ts'
import type { StoredRecord } from '../table.ts'
import { createFieldSearch } from './fieldSearch.ts'

/** Finds records by what people read in them. */
export function createSearch(desk: RecordDesk, keywords: string) {
  const wanted = foldText(keywords)
  const components = desk.catalogue.fieldsOf(desk.worksheet)
  const isTitleOpen = desk.catalogue.readsTitlesOf(desk.worksheet)
  const tests = components.flatMap((component) => {
    // Fields that may not be read, or that yield no test for these keywords, drop out once here
    // instead of being asked again for each record.
    const test = component.readable && createFieldSearch(desk, component, wanted)
    return test ? [test] : []
  })
  return (record: StoredRecord) =>
    (isTitleOpen && foldText(record.title).includes(wanted)) || tests.some((test) => test(record))
}
