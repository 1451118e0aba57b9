import { onScopeDispose } from 'vue'
import { quietly, RequestFailure } from '@/api/client/requestFailure'
import { WorksheetApi } from '@/api/WorksheetApi'
import { t } from '@/locales'
import { appEvents, hideKeyboard, showLoading, toast } from '@/platform'
import { createRecordOnce } from './createRecordOnce'
import type { FormStore } from '../form/formStore'
import { useSaveChanges } from './useSaveChanges'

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
  const sendNew = createRecordOnce()
  const saveChanges = useSaveChanges()
  /** The worksheet of a form that was sent and came to nothing, as far as this phone knows. */
  let unsettled: string | undefined

  // The server may have taken it all the same: lists are told to look.
  onScopeDispose(() => {
    if (unsettled) appEvents.emit('recordCreated', { worksheetId: unsettled })
  })

  /**
   * Sends a form. Gives nothing when something is missing or the server didn't take it: the user knows why, and everything
   * typed is still there.
   */
  async function submit<Saved>(form: FormStore, work: () => Promise<Saved>) {
    const ring = showLoading()
    try {
      if (!(await isReady(form))) return undefined
      const saved = await quietly(work())
      unsettled = saved ? undefined : form.worksheetId
      return saved
    } finally {
      ring.end()
    }
  }

  /** What has become of the record, only the server knows. It has to be loaded anew. */
  async function save(form: FormStore): Promise<boolean> {
    const { appId, worksheetId, recordId, viewId } = form
    const isSaved = await saveChanges(form, {
      findFields: async () => (await api.getRecordById(worksheetId, recordId, { viewId })).data.fields,
      save: (fields) => api.updateRecord(appId, worksheetId, recordId, { fields }),
    })
    if (!isSaved) return false
    appEvents.emit('recordSaved', { worksheetId, recordId })
    toast(t('common.updateSuccessful'), { icon: 'success' })
    return true
  }

  /** What somebody else has deleted doesn't stay in the lists that lead to it. */
  const tellIfGone =
    ({ worksheetId, recordId }: FormStore) =>
    (error: unknown) => {
      const isGone = error instanceof RequestFailure && error.status === 404
      if (isGone) appEvents.emit('recordDeleted', { worksheetId, recordId })
      throw error
    }

  async function create(form: FormStore) {
    const record = await sendNew(form)
    appEvents.emit('recordCreated', { worksheetId: form.worksheetId })
    // The view may sort it out of sight.
    toast(t('common.createdSuccessfully'), { icon: 'success' })
    return record
  }

  return {
    submit,
    /** True when the server has taken the changes. */
    saveRecord: (form: FormStore) => submit(form, () => save(form).catch(tellIfGone(form))),
    /** Gives the new record. */
    createRecord: (form: FormStore) => submit(form, () => create(form)),
    /** Whether the server may hold more than the form knows of. */
    isUnsettled: () => unsettled !== undefined,
  }
}
