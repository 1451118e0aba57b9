import type { WorksheetRecord } from '@/api/types/worksheets'
import { windowStorage } from '@/platform'

const placeOf = (field: string) => `made for ${field}`

/**
 * The phone may drop the form that a new record was opened from. Once made, the record waits there for its field: the form takes
 * it when it opens again.
 */
export function keepForField(field: string, record: WorksheetRecord) {
  windowStorage.set(placeOf(field), JSON.stringify(record))
}

export function takeForField(field: string): WorksheetRecord | undefined {
  const kept = windowStorage.get(placeOf(field))
  windowStorage.remove(placeOf(field))
  return kept ? JSON.parse(kept) : undefined
}
