import { isEqual, omit, pick, pickBy } from 'es-toolkit'
import { quietly } from '@/api/client/requestFailure'
import type { Worksheet, WorksheetRecord } from '@/api/types/worksheets'
import { WorksheetApi } from '@/api/WorksheetApi'
import type { ActionWriteRule, WorksheetAction } from '@/core/actions'
import { withSystemFields } from '@/core/defaults/calculation'
import { hasValue, type FieldValues } from '@/core/fields'
import { NotHere } from '@/core/fields/notHere'
import { coreContext } from '@/locales'
import { appEvents } from '@/platform'
import type { RecordAccess } from '../access/recordAccess'
import { createRecordOnce } from '../record/createRecordOnce'
import { followLinks } from '../record/followLinks'
import { linkToMain } from '../record/linkToMain'
import { findLimits, mayWrite } from '../form/fieldPermissions'
import type { FormSetup, MainRecord } from '../form/formSetup'
import { useKeptTyping } from '../form/keptTyping'
import { createFormStore, type FormStore } from '../form/formStore'
import { withPermissions } from '../record/useOpenRecord'
import { useSaveChanges } from '../record/useSaveChanges'
import { useSubmitForm } from '../record/useSubmitForm'
import { useLoader } from '../useLoader'
import type { ActionTarget } from './actionTarget'
import { withRules } from './assignedFields'
import { takeFromPage } from './takeFromPage'

/**
 * The worksheet may belong to another application than the page, where the user has another role. Its limits come with it, and
 * count as those of a role of its own.
 */
const role = 'CUSTOM'

/** The fields that an action asks for, in a form of their own, and what becomes of them. */
export function useActionForm(
  access: RecordAccess,
  shown: Pick<FormStore, 'appId' | 'worksheetId' | 'recordId' | 'fields' | 'savedValues'>,
  { id: actionId, writeComponents }: WorksheetAction,
  target: ActionTarget,
) {
  const { appId } = shown
  const api = WorksheetApi.getInstance()
  const createRecord = createRecordOnce()
  const saveChanges = useSaveChanges()
  const { submit: submitForm, isUnsettled } = useSubmitForm()

  const {
    data: form,
    failure,
    load,
  } = useLoader<[], FormStore>(async () => {
    const { worksheetId, recordId } = target
    const [{ worksheet: definition }, record] = await Promise.all([
      access.findWorksheet(worksheetId),
      recordId ? access.findRecord(worksheetId, recordId) : undefined,
    ])
    await form.value?.settled()
    const worksheet = withPermissions(definition, record?.componentPermissions)
    const rules = withinLimits(worksheet, record ? 'edit' : 'create')
    // The other fields stay there unseen, since some may be calculated from them.
    const shownIds = rules.map(({ componentId }) => componentId)
    const setup = { access, appId, role, worksheet: withRules(worksheet, rules), shownIds }
    const begun = rules.filter(({ value }) => value).map(({ componentId }) => componentId)
    return record ? openSaved(setup, record, begun) : openNew(setup, begun)
  })

  const takeTyping = useKeptTyping(() => form.value, `${actionId} ${shown.recordId} `)

  // A new record is nowhere but here: its fields follow by themselves.
  followLinks(
    () => form.value,
    () => target.recordId && load(),
  )

  /** What the action itself has filled in is nothing that the user could lose. */
  let begunValues: FieldValues = {}

  /** The user saves the fields as themselves: what they may not change, the action only shows. */
  function withinLimits({ worksheetPermission }: Worksheet, state: 'create' | 'edit'): ActionWriteRule[] {
    const limits = findLimits(worksheetPermission, { role, state })
    return (writeComponents ?? []).map((rule) =>
      mayWrite(limits.get(rule.componentId), state) ? rule : { ...rule, type: 'READABLE', value: null },
    )
  }

  /** The record on the page, as the one that is filled in may take something over from it. */
  function readPage(): MainRecord {
    const { worksheetId, savedValues } = shown
    const own = new Map(shown.fields.map((field) => [field.id, field]))
    const fields = [...withSystemFields({ registry: own, context: coreContext }).values()]
    return { worksheetId, linkedBy: target.linkedBy, fields, values: savedValues }
  }

  async function openNew(setup: Omit<FormSetup, 'state'>, begun: readonly string[]) {
    const main = readPage()
    const former = takeTyping()
    const values = former?.savedValues ?? {
      ...(target.linkedBy && linkToMain(setup.worksheet, main)),
      ...(await takeFromPage(setup, main, begun)),
    }
    const created = createFormStore({ ...setup, state: 'create', values, main, former })
    if (!former) void created.fillDefaults()
    return created
  }

  /** The action may begin its fields anew. That is a change like one of the user's. */
  async function openSaved(
    setup: Omit<FormSetup, 'state'>,
    { id: recordId, rowId, fields }: WorksheetRecord,
    begun: readonly string[],
  ) {
    const former = form.value ?? takeTyping(recordId)
    const saved = createFormStore({ ...setup, state: 'edit', recordId, values: { ...fields, rowId }, former })
    if (former) return saved
    if (begun.length) {
      // They may be calculated from rows, which come after the record.
      const held = saved.formFields.map(({ id }) => saved.read(id))
      await Promise.all(held.map((value) => value instanceof NotHere && value.arrive?.()))
      const isOnPage = recordId === shown.recordId
      const main = isOnPage ? undefined : readPage()
      const taken = main && (await takeFromPage(setup, main, begun))
      // What is hidden isn't empty: nothing, not even null, stands in its place.
      const hidden = saved.fields.filter(({ id, readable }) => !readable && !hasValue(saved.values[id]))
      const unknown = Object.fromEntries(hidden.map(({ id }) => [id, undefined]))
      const values = { ...omit(saved.values, ['id', ...begun]), ...unknown, ...taken }
      const blank = createFormStore({ ...setup, state: 'create', values, main })
      await blank.fillDefaults()
      // What the action has no value for stays as it is.
      const filled = pickBy(pick(blank.values, begun), hasValue)
      for (const [id, value] of Object.entries(filled)) saved.setValue(id, value, 'user')
      await saved.settled()
      begunValues = { ...saved.values }
    }
    return saved
  }

  async function create(filled: FormStore) {
    const { worksheetId, linkedBy } = target
    const { rowId } = await createRecord(filled)
    appEvents.emit('recordCreated', { worksheetId })
    if (!linkedBy) return true
    await api.updateReferenceRecords(shown.worksheetId, linkedBy, {
      componentId: linkedBy,
      recordId: shown.recordId,
      newReferenceRecordIds: [rowId],
      deleteReferenceRecordIds: [],
    })
    return true
  }

  async function save(filled: FormStore) {
    const { worksheetId, recordId } = filled
    if (!Object.keys(filled.getSubmitValues()).length) return true
    const isSaved = await saveChanges(filled, {
      findFields: async () => (await access.findRecord(worksheetId, recordId)).fields,
      save: (fields) => api.updateRecord(appId, worksheetId, recordId, { fields }),
    })
    if (!isSaved) return false
    appEvents.emit('recordSaved', { worksheetId, recordId })
    // The page behind loads its own record anew. Lists that show another one follow as well.
    if (recordId !== shown.recordId) {
      const reading = access.findRecord(worksheetId, recordId, undefined, { ownWords: true })
      const record = await quietly(reading)
      if (record) appEvents.emit('recordRead', { worksheetId, recordId, record })
    }
    return true
  }

  /** True when everything is where it belongs. If not, the user knows why. */
  async function submit(): Promise<boolean> {
    const filled = form.value
    if (!filled) return false
    return (await submitForm(filled, () => (target.recordId ? save(filled) : create(filled)))) === true
  }

  function hasChanges() {
    const { values, isEdited, isBusy, changedIds = [] } = form.value ?? {}
    return isBusy || (isEdited && changedIds.some((id) => !isEqual(values![id], begunValues[id])))
  }

  return { form, failure, load, hasChanges, submit, isUnsettled }
}
