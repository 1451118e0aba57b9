import type { RecordAccess } from '../access/recordAccess'
import type { FormStore } from '../form/formStore'
import { scanBeforeOpening } from './scanBeforeOpening'

/** A new record begins with its default values. What is scanned then takes their place. */
export async function fillNewRecord(form: FormStore, access: RecordAccess) {
  await form.fillDefaults()
  await scanBeforeOpening(form, access)
}
