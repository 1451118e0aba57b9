import { usePage } from '@/platform'
import type { FormStore } from '../form/formStore'
import { links } from '../form/savedRows'
import { onRecordChange, onRecordEvent } from '../worksheet/recordEvents'

/**
 * What a saved record shows may follow from any record that is changed on a page above it: from one that it links to, from one
 * further on, or from itself, opened once more. `renew` loads it anew.
 */
export function followLinks(form: () => FormStore | undefined, renew: () => unknown) {
  const { isOnTop } = usePage()

  onRecordChange(({ recordId }) => {
    const shown = form()
    if (shown && (!isOnTop() || links(shown, recordId))) renew()
  })
  // The record itself is loaded anew by its own page.
  onRecordEvent('recordLinked', ({ recordId }) => {
    const shown = form()
    if (shown && (!isOnTop() || shown.recordId !== recordId)) renew()
  })
  onRecordEvent('recordCreated', ({ worksheetId }) => {
    if (form()?.fields.some((field) => isLinkedBack(field, worksheetId))) renew()
  })
}

/** A new record may have linked itself to the one that it was made for. */
const isLinkedBack = (
  { type, referenceRelationType, referenceWorksheetId }: FormStore['fields'][number],
  worksheetId: string,
) =>
  type === 'REFERENCE_RECORD' && referenceRelationType === 'TWO_WAY' && referenceWorksheetId === worksheetId
