import { isPlainObject } from 'es-toolkit'
import { quietly } from '@/api/client/requestFailure'
import type { WorksheetRecord } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import type { FieldValues } from '@/core/fields'
import { t } from '@/locales'
import { appEvents, hideKeyboard, hideLoading, showLoading, toast } from '@/platform'
import { oneAtATime } from '@/utils/oneAtATime'
import { useDefinitions } from '../worksheet/definitions'
import { createRecordOnce } from './createRecordOnce'
import type { FormStore } from '../form/formStore'
import { roundRecordDigits } from '../form/roundRecordDigits'

/** Whether a form can go out as it stands. If not, the user is told why. */
export async function isReady(form: FormStore): Promise<boolean> {
  // Some fields tidy up what was typed when they are left.
  hideKeyboard()
  if (!form.waitingFor) return form.validate()
  toast(form.waitingFor, { duration: 2000 })
  return false
}

/** Saves what a form holds, one submit at a time. */
export function useSubmitForm() {
  const api = WorksheetApi.getInstance()
  const createRecord = createRecordOnce()
  const definitions = useDefinitions()

  /**
   * Gives the record as the server holds it then. Nothing, when something is missing or the server didn't take it: the user
   * knows why, and everything typed is still there.
   */
  const submitForm = oneAtATime(async (form: FormStore): Promise<WorksheetRecord | undefined> => {
    showLoading()
    try {
      if (!(await isReady(form))) return undefined
      const submitted = form.getSubmitValues()
      const record = await quietly(form.state === 'edit' ? save(form) : create(form))
      if (record && bringsOptions(submitted)) await quietly(definitions.renew(form.appId, form.worksheetId))
      return record
    } finally {
      hideLoading()
    }
  })

  /** The answer tells what the server has calculated, so nothing has to be loaded anew. */
  async function save({ appId, worksheetId, recordId, worksheet, values, ...form }: FormStore) {
    const sent = { ...values }
    const { data } = await api.updateRecord(appId, worksheetId, recordId, { fields: form.getSubmitValues() })
    form.acceptSaved(sent, roundRecordDigits(worksheet.components, data.fields))
    appEvents.emit('recordSaved', { worksheetId, recordId, record: data })
    toast(t('common.updateSuccessful'), { icon: 'success' })
    return data
  }

  async function create(form: FormStore) {
    const record = await createRecord(form)
    appEvents.emit('recordCreated', { worksheetId: form.worksheetId, recordId: record.id })
    return record
  }

  return { submitForm }
}

/** Words that were typed into a drop-down, also in a row, are options from now on. */
const bringsOptions = (values: FieldValues): boolean =>
  Object.values(values)
    .flat()
    .some((entry) => isPlainObject(entry) && ('defaultFlag' in entry || bringsOptions(entry)))
