import { isEqual } from 'es-toolkit'
import type { RecordForm, WorksheetRecord } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import { generateKey } from '@/core/fields/keys'
import { t } from '@/locales'
import { appEvents, hideLoading, showLoading, toast } from '@/platform'
import type { FormStore } from './formStore'

/** Whether a form can go out as it stands. If not, the user is told why. */
export async function isReady(form: FormStore): Promise<boolean> {
  if (!(await form.validate())) return false
  if (form.isBusy) toast(t('uniApp.worksheetForm.uploadingFile'), { duration: 2000 })
  return !form.isBusy
}

/** Saves what a form holds, one submit at a time. */
export function useSubmitForm() {
  const api = WorksheetApi.getInstance()
  let isRunning = false
  /** A record that was sent without an answer may exist already. Sent again unchanged, it is still one record. */
  let creation: { body: RecordForm; key: string } | undefined

  /**
   * Gives the record as the server holds it then. Nothing, when something is missing or the server didn't take it: the user
   * knows why, and everything typed is still there.
   */
  async function submitForm(form: FormStore): Promise<WorksheetRecord | undefined> {
    if (isRunning) return undefined
    isRunning = true
    try {
      if (!(await isReady(form))) return undefined
      showLoading()
      return await (form.state === 'edit' ? save(form) : create(form))
    } catch {
      return undefined
    } finally {
      hideLoading()
      isRunning = false
    }
  }

  async function save({ appId, worksheetId, recordId, getSubmitValues, acceptChanges }: FormStore) {
    const { data } = await api.updateRecord(appId, worksheetId, recordId, { fields: getSubmitValues() })
    acceptChanges()
    appEvents.emit('recordSaved', { worksheetId, recordId })
    toast(t('common.updateSuccessful'), { icon: 'success' })
    return data
  }

  async function create({ appId, worksheetId, viewId, getSubmitValues }: FormStore) {
    const body = { fields: getSubmitValues(), viewId }
    if (!creation || !isEqual(creation.body, body)) creation = { body, key: generateKey() }
    const { data } = await api.createRecord(appId, worksheetId, body, creation.key)
    creation = undefined
    appEvents.emit('recordCreated', { worksheetId, recordId: data.id })
    return data
  }

  return { submitForm }
}
