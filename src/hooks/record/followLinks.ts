import type { FormStore } from '../form/formStore'
import { links } from '../form/savedRows'
import { onRecordChange, onRecordEvent } from '../worksheet/recordEvents'

/** What a saved record shows of those that it links changes with them. `renew` loads it anew. */
export function followLinks(form: () => FormStore | undefined, renew: () => unknown) {
  onRecordChange(({ recordId }) => {
    const shown = form()
    if (shown && links(shown, recordId)) renew()
  })
  onRecordEvent('recordCreated', ({ worksheetId }) => {
    if (form()?.formFields.some((field) => isLinkedBack(field, worksheetId))) renew()
  })
}

/** A new record may have linked itself to the one that it was made for. */
const isLinkedBack = (
  { type, referenceRelationType, referenceWorksheetId }: FormStore['formFields'][number],
  worksheetId: string,
) =>
  type === 'REFERENCE_RECORD' && referenceRelationType === 'TWO_WAY' && referenceWorksheetId === worksheetId
