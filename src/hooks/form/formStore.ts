import { shallowRef } from 'vue'
import { quietly } from '@/api/client/requestFailure'
import { withoutSystemColumns } from '@/api/systemColumns'
import { fitValue, type Pending } from '@/core/defaults'
import {
  hasValue,
  WorksheetModel,
  type ComponentModel,
  type FieldValue,
  type FieldValues,
  type LinkedRecord,
} from '@/core/fields'
import { generateKey } from '@/core/fields/keys'
import { keptBack, NotHere } from '@/core/fields/notHere'
import { isSame, saysSame } from '@/core/fields/sameness'
import { combineFlags, type FieldFlags, type RuleEffects } from '@/core/rules'
import { coreContext, t } from '@/locales'
import { phrase } from '@/utils/phrase'
import { createCalculatedFields } from './calculatedFields'
import { carryChanges } from './carryChanges'
import { checkedOnSubmit, checkField } from './fieldCheck'
import { getFieldPermissions, isPartial, noPermission } from './fieldPermissions'
import { createFormChanges } from './formChanges'
import { createFormRules } from './formRules'
import { createValues, filledIds, isMissing, leftIds } from './formValues'
import { hasTab, rowsAround, startEditing, startValues, type FieldWork, type FormSetup } from './formSetup'
import { comesApart, createSavedRows, linksOf } from './savedRows'
import { keepReplacedRows, mergeLate, takeChange } from './sharedLists'
import { createSubmitShapes } from './submitShapes'
import { createUniqueCheck } from './uniqueCheck'

/**
 * Why a value comes in. "initial": the record starts with it, so it is no change. "user", "scan": the fields that are
 * calculated from it follow. "default": it is such a follower. "restore": a change is taken back.
 */
export type ChangeCause = 'initial' | 'user' | 'scan' | 'default' | 'restore'

export type FormStore = ReturnType<typeof createFormStore>

/**
 * All that one open form holds. What is typed or calculated comes in through `setValue`. What follows from the values (what
 * has changed, what is shown, what is wrong) is worked out when it is read.
 */
export function createFormStore(setup: FormSetup) {
  const { state, recordId = '', access, main, imposed = {}, former } = setup
  const worksheet = withoutSystemColumns(setup.worksheet)
  const { source } = access
  const model = new WorksheetModel(worksheet, coreContext)
  const permissions = getFieldPermissions(model.components, worksheet, setup)
  const formFields = model.components.filter((field) => state === 'create' || !hasTab(field, setup))

  const loaded = startValues(model, setup)
  const start = carryChanges(formFields, loaded, former)
  /** The record as it was before it was changed here. */
  const saved = createValues(start.saved)
  const values = createValues(start.values)
  const changes = createFormChanges(formFields, saved, values, setup)
  const { sent, decidedBy, isLeft, isEdited, markSent, changedIds, filledInIds } = changes
  for (const id of leftIds(formFields, setup.values)) decidedBy.set(id, 'server')
  const editing = former?.editing ?? startEditing()
  const { checked, busy } = editing
  /** Where the latest validation stopped. */
  const failure = shallowRef<{ fieldId: string }>()

  /** What a calculation or a rule is told of a field. */
  function read(id: string): FieldValue {
    if (!savedRows.isComplete(id)) return new NotHere(() => savedRows.arrive(id), rowsSoFar(id))
    return isLeft(id) ? keptBack : values[id]
  }
  /** Some links come with the record, and after a save, the rows are still here from before. */
  function rowsSoFar(id: string): unknown[] | undefined {
    const rows = values[id]
    return Array.isArray(rows) && (rows.length > 0 || former) ? rows : undefined
  }
  const isSaved = state === 'edit'
  const record = { registry: model.registry, form: { get: read }, isSaved, isPartial: isPartial(setup) }
  const rules = createFormRules(worksheet.businessRules ?? [], model.components, record, source)
  const unique = createUniqueCheck(worksheet.id, access, rowsAround(setup))
  const toShape = createSubmitShapes()
  const calculated = createCalculatedFields(record, source, main, {
    get: read,
    set(id, value) {
      const field = model.registry.get(id)!
      const isUnknown = value instanceof NotHere
      const isOwn = field.type === 'SUBFORM' && changedIds.value.includes(id)
      // What was done to saved rows stays, unless it is known here which others take their place.
      if (isUnknown && isSaved && isOwn) return
      const empty = isSaved && field.type !== 'REFERENCE_FIELD' ? saved[id] : fitValue('', field)
      const next = isUnknown ? empty : keepReplacedRows(field, saved[id], value)
      // In a new record, no default value is a change. Rows stay one when figures follow in them.
      setValue(id, next, isSaved || isOwn ? 'default' : 'initial')
      if (isUnknown) decidedBy.set(id, 'server')
    },
  })

  const savedRows = createSavedRows(access, { worksheetId: worksheet.id, recordId }, (id, stored) => {
    if (!stored) return void decidedBy.set(id, 'server')
    const [before, now] = [saved[id], values[id]]
    setValue(id, stored, 'initial')
    if (!Array.isArray(now) || now === before) return
    setValue(id, mergeLate(model.registry.get(id)!, before, now, stored, former?.sent), 'default')
  })
  for (const field of isSaved ? formFields : [])
    if (field.readable && comesApart(field, loaded[field.id]) && !setup.knownRows?.includes(field.id))
      void savedRows.load(field.id)
  if (former) void catchUp(former.pending)

  /** What is calculated follows values that have come from elsewhere. Where nothing is typed, the server has worked it out. */
  function catchUp(pending?: Pending) {
    if (!isEdited.value) for (const id of changedIds.value) values[id] = saved[id]
    return calculated.catchUp(filledInIds.value, undefined, pending)
  }

  /** The way in for every value, except where the server itself has changed it meanwhile. */
  function setValue(id: string, value: FieldValue, cause: ChangeCause) {
    const before = values[id]
    const known = isLeft(id) ? keptBack : before
    const isUsers = cause === 'user' || cause === 'scan'
    if (isUsers && (decidedBy.has(id) || id in calculated.pending)) decidedBy.set(id, 'user')
    else if (cause !== 'default' || isLeft(id)) decidedBy.delete(id)
    if (cause === 'initial') saved[id] = value
    values[id] = value
    if (cause === 'restore') return
    const field = model.registry.get(id)
    if (field) void askIfFree(field)
    if (!isUsers) return
    if (isSaved && field) values[id] = takeChange(field, before, value, saved, sent.value)
    if (field && !checkedOnSubmit.includes(field.type)) checked.add(id)
    if (!saysSame(field, known, values[id])) void calculated.follow(id, known)
  }

  /** Gives a new record its default values. The form can be used meanwhile. */
  const fillDefaults = () => calculated.fill([...filledIds(setup.values), ...decidedBy.keys()])

  /** What a new record finds out by itself, such as where the phone is, is no more a change than a default value. */
  function preset(id: string, value: FieldValue) {
    setValue(id, value, 'initial')
    void calculated.catchUp([id], [...filledIds(setup.values), ...filledInIds.value])
  }

  /** A linked record was changed or deleted elsewhere. That is no change of this one. */
  function renewLinks(id: string, renew: (links: LinkedRecord[]) => LinkedRecord[]) {
    for (const held of [saved, values]) held[id] = renew(linksOf(held[id]))
    void calculated.catchUp([id])
  }

  function restore() {
    calculated.abandon()
    for (const work of [...busy.values()]) work.cancel()
    // Where rows are still to come, an empty default value is no change, but would take their place.
    for (const { id } of formFields) if (values[id] !== saved[id]) setValue(id, saved[id], 'restore')
    sent.value = []
    decidedBy.clear()
    checked.clear()
  }

  /** The server has taken what the form held then. What was typed since is still a change. */
  function acceptSaved(held: Readonly<FieldValues>) {
    sent.value = []
    decidedBy.clear()
    Object.assign(saved, held)
  }

  /** A record that is saved, or may be, doesn't compete with itself. */
  function askIfFree(field: ComponentModel) {
    const { id } = field
    const value = values[id]
    if (!field.unique || !field.readable || !hasValue(value)) return undefined
    const isOwn =
      (state === 'edit' && saysSame(field, value, saved[id])) ||
      sent.value.some((all) => isSame(toShape(field, value), all[id]))
    return isOwn ? undefined : unique.ask(field, value)
  }

  const effectsOf = (id: string): RuleEffects => ({ ...imposed[id], ...rules.value.fields[id] })

  /** What the user may and must do with a field: the permission, less what the rules take away. */
  function flagsOf(id: string): FieldFlags {
    return combineFlags(permissions.get(id) ?? noPermission, effectsOf(id))
  }

  /** What is wrong with a field. Each kind of mistake is found by itself, so that none clears another. */
  function findError(field: ComponentModel): string {
    const value = values[field.id]
    const flags = flagsOf(field.id)
    if (!flags.readable || isLeft(field.id)) return ''
    if (unique.isTaken(field.id, value)) return phrase(field.name, t('uniApp.worksheetForm.cannotBeRepeated'))
    const mayStayEmpty = !flags.required && !hasValue(value)
    return (!mayStayEmpty && effectsOf(field.id).error) || checkField(field, values, flags)
  }

  /** The text to show under a field. What a rule or another record refuses is said at once. */
  function errorOf(field: ComponentModel): string {
    const { id } = field
    const isDue = checked.has(id) || effectsOf(id).error || unique.isTaken(id, values[id])
    return isDue ? findError(field) : ''
  }

  /** Whether the record can be saved. Waits for what is still being calculated or asked. */
  async function validate(): Promise<boolean> {
    if (!(await calculated.isComplete()) || !(await quietly(bringRows()))) return false
    await Promise.all(formFields.map(askIfFree))
    for (const { id } of formFields) checked.add(id)
    const failed = formFields.find(findError)
    failure.value = failed && { fieldId: failed.id }
    return !failed
  }

  /** What is about to be checked has to be here. Only beside all the saved rows it is plain which ones are new. */
  async function bringRows(): Promise<boolean> {
    const needed = formFields.filter(({ id }) => flagsOf(id).required || changedIds.value.includes(id))
    await Promise.all(needed.map(({ id }) => savedRows.arrive(id)))
    while (rules.value.awaited.length) await Promise.all(rules.value.awaited.map((arrive) => arrive()))
    // What sums up these rows follows, and has to be there, too.
    return calculated.isComplete()
  }

  /** What the server is to get. Of an existing record, that is only what has changed. */
  function getSubmitValues(): FieldValues {
    const isSent = ({ id }: ComponentModel) =>
      !isLeft(id) &&
      (state === 'create' || changedIds.value.includes(id)) &&
      (flagsOf(id).editable || !isMissing(values[id]))
    const entries = formFields.filter(isSent).map((field) => [field.id, toShape(field, values[field.id])])
    return Object.fromEntries(entries.filter(([, shape]) => shape !== undefined))
  }

  return {
    /** Whatever is sent under it creates one record. */
    key: former?.key ?? generateKey(),
    /** What was typed comes from before the phone dropped the page, or from when the row was added. */
    isResumed: setup.isResumed ?? (former !== undefined && !former.editing),
    editing,
    state,
    access,
    appId: setup.appId ?? '',
    worksheetId: worksheet.id,
    viewId: setup.viewId ?? '',
    role: setup.role,
    recordId,
    main,
    worksheet,
    model,
    fields: model.components,
    formFields,
    values: values as Readonly<FieldValues>,
    savedValues: saved as Readonly<FieldValues>,
    failure,

    /** What is on its way into a field is a change, too. */
    get isEdited() {
      return isEdited.value || busy.size > 0
    },
    get changedIds() {
      return changedIds.value
    },
    settled: calculated.settled,
    get pending(): Pending {
      // What was left to the server is asked for once more, and left again.
      const left = [...decidedBy.keys()].filter(isLeft)
      return { ...calculated.pending, ...Object.fromEntries(left.map((id) => [id, true])) }
    },
    get decidedIds() {
      return changes.decidedIds.value
    },
    followersOf: calculated.followersOf,
    isLeft,
    /** For those who calculate with the record from elsewhere, such as in one of its rows. */
    read: (id: string): FieldValue => calculated.awaited(id) ?? read(id),
    /** An upload or the like hasn't ended. */
    get isBusy() {
      return busy.size > 0
    },
    /** What a save waits for, in words. */
    get waitingFor() {
      return busy.values().next().value?.describe()
    },
    setBusy(fieldId: string, work?: FieldWork) {
      if (work) busy.set(fieldId, work)
      else busy.delete(fieldId)
    },
    /** Why the rows of a sub-form or the links aren't there, if they couldn't be loaded. */
    rowsFailureOf: savedRows.failureOf,
    hasAllRows: savedRows.isComplete,
    loadRows: savedRows.load,
    /** What the rules say about the columns of a sub-form or reference. */
    columnEffectsOf: (fieldId: string): Record<string, RuleEffects> => rules.value.columns[fieldId] ?? {},
    /** Whether a new record holds anything yet; default values count. */
    checkEmptyData: () => state === 'create' && formFields.some(({ id }) => !isMissing(values[id])),

    setValue,
    preset,
    renewLinks,
    fillDefaults,
    catchUp,
    restore,
    acceptSaved,
    get sent() {
      return sent.value
    },
    markSent,
    flagsOf,
    errorOf,
    validate,
    getSubmitValues,
  }
}
