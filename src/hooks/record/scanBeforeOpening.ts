import { scanCode, topPage } from '@/platform'
import type { RecordAccess } from '../access/recordAccess'
import type { FormStore } from '../form/formStore'
import { linksOf } from '../form/savedRows'
import { resolveScannedReference } from './scannedReference'

/**
 * Has the user scan a code for each field of a new record that asks for one, in the order of the fields. Once the
 * scanner is closed, the rest is filled in by hand.
 */
export async function scanBeforeOpening(form: FormStore, access: RecordAccess) {
  const page = topPage.value
  for (const field of form.fields) {
    if (!field.scanBeforeOpenFormFlag || !['TEXT', 'REFERENCE_RECORD'].includes(field.type)) continue
    if (!form.flagsOf(field.id).editable) continue
    if (topPage.value !== page) return
    const text = await scanCode()
    if (!text) return
    const value =
      field.type === 'TEXT'
        ? text
        : await resolveScannedReference(field, text, {
            access,
            worksheetId: form.worksheetId,
            current: linksOf(form.values[field.id]),
          })
    if (value) form.setValue(field.id, value, 'scan')
  }
}
