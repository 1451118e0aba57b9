import { onScopeDispose } from 'vue'
import { quietly, RequestFailure } from '@/api/client/requestFailure'
import type { WorksheetRecord } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import { t } from '@/locales'
import { appEvents, hideKeyboard, showLoading, toast } from '@/platform'
import { answerTo } from './answerTo'
import { createRecordOnce } from './createRecordOnce'
import { followOthers } from './followOthers'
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
  /** The worksheet of a form that was sent and came to nothing, as far as this phone knows. */
  let unsettled: string | undefined

  // The server may have taken it all the same. Whoever gives up finds in the list what is there.
  onScopeDispose(() => {
    if (unsettled) appEvents.emit('recordCreated', { worksheetId: unsettled })
  })

  /**
   * Gives the record as the server holds it then. Nothing, when something is missing or the server didn't take it: the user
   * knows why, and everything typed is still there.
   */
  async function submitForm(form: FormStore): Promise<WorksheetRecord | undefined> {
    const ring = showLoading()
    try {
      if (!(await isReady(form))) return undefined
      const record = await quietly(form.state === 'edit' ? save(form).catch(tellIfGone(form)) : create(form))
      unsettled = record ? undefined : form.worksheetId
      return record
    } finally {
      ring.end()
    }
  }

  /** The answer tells what the server has calculated, so nothing has to be loaded anew. */
  async function save(form: FormStore) {
    const { appId, worksheetId, recordId, viewId, worksheet } = form
    const findFields = async () => (await api.getRecordById(worksheetId, recordId, { viewId })).data.fields
    if (!(await followOthers(form, findFields))) return undefined
    const sent = { ...form.values }
    const fields = form.getSubmitValues()
    const { data } = await answerTo(form, fields, api.updateRecord(appId, worksheetId, recordId, { fields }))
    await followOptions(fields)
    form.acceptSaved(sent, roundRecordDigits(worksheet.components, data.fields))
    appEvents.emit('recordSaved', { worksheetId, recordId, record: data })
    toast(t('common.updateSuccessful'), { icon: 'success' })
    return data
  }

  /** What somebody else has deleted doesn't stay in the lists that lead to it. */
  const tellIfGone =
    ({ worksheetId, recordId }: FormStore) =>
    (error: unknown) => {
      const isGone = error instanceof RequestFailure && error.code === 404
      if (isGone) appEvents.emit('recordDeleted', { worksheetId, recordId })
      throw error
    }

  async function create(form: FormStore) {
    const record = await createRecord(form)
    await followOptions(form.getSubmitValues())
    appEvents.emit('recordCreated', { worksheetId: form.worksheetId })
    // The view may sort it out of sight.
    toast(t('common.createdSuccessfully'), { icon: 'success' })
    return record
  }

  return {
    submitForm,
    /** Whether the server may hold more than the form knows of. */
    isUnsettled: () => unsettled !== undefined,
  }
}
