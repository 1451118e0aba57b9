import { quietly } from '@/api/client/requestFailure'
import type { WorksheetRecord } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import { t } from '@/locales'
import { appEvents, hideKeyboard, hideLoading, showLoading, toast } from '@/platform'
import { createRecordOnce } from './createRecordOnce'
import type { FormStore } from '../form/formStore'
import { roundRecordDigits } from '../form/roundRecordDigits'
import { useNewOptions } from './useNewOptions'

/** Whether a form can go out as it stands. If not, the user is told why. */
export async function isReady(form: FormStore): Promise<boolean> {
  // Some fields tidy up what was typed when they are left.
  hideKeyboard()
  if (!form.waitingFor) return form.validate()
  toast(form.waitingFor, { duration: 2000 })
  return false
}

/** Saves what a form holds. */
export function useSubmitForm() {
  const api = WorksheetApi.getInstance()
  const createRecord = createRecordOnce()
  const followOptions = useNewOptions()

  /**
   * Gives the record as the server holds it then. Nothing, when something is missing or the server didn't take it: the user
   * knows why, and everything typed is still there.
   */
  async function submitForm(form: FormStore): Promise<WorksheetRecord | undefined> {
    showLoading()
    try {
      if (!(await isReady(form))) return undefined
      return await quietly(form.state === 'edit' ? save(form) : create(form))
    } finally {
      hideLoading()
    }
  }

  /** The answer tells what the server has calculated, so nothing has to be loaded anew. */
  async function save({ appId, worksheetId, recordId, worksheet, values, ...form }: FormStore) {
    const sent = { ...values }
    const fields = form.getSubmitValues()
    const { data } = await api.updateRecord(appId, worksheetId, recordId, { fields })
    await followOptions(fields)
    form.acceptSaved(sent, roundRecordDigits(worksheet.components, data.fields))
    appEvents.emit('recordSaved', { worksheetId, recordId, record: data })
    toast(t('common.updateSuccessful'), { icon: 'success' })
    return data
  }

  async function create(form: FormStore) {
    const record = await createRecord(form)
    await followOptions(form.getSubmitValues())
    appEvents.emit('recordCreated', { worksheetId: form.worksheetId, recordId: record.id })
    return record
  }

  return { submitForm }
}
