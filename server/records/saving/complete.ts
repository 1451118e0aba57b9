import { isEqual, memoize, omit } from 'es-toolkit'
import {
  computedTypes,
  WorksheetFormDefaultValue,
  type Calculation,
  type RecordView,
} from '../../../src/core/defaults/index.ts'
import { WorksheetModel, type FieldValues, type SubFormRow } from '../../../src/core/fields/index.ts'
import { keepsLinkedValue } from '../../../src/core/fields/isType.ts'
import { readValue, rowsOf } from '../../../src/core/fields/records.ts'
import type { Clock } from '../../../src/core/time/index.ts'
import { Refusal } from '../../base/refusal.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { Counters } from '../counters.ts'
import type { RecordDesk } from '../desk.ts'
import { draftNewRow, type Draft, type SubFormDraft } from './draft.ts'
import { createProgramRunner } from './programs.ts'
import { nextSerialNumber } from './serialNumbers.ts'
import { createDefaultValueSource } from './source.ts'
import { neverSent, toStoredValue } from './submitted.ts'

/** Works out what nobody fills in: serial numbers, withheld defaults, formulas, sums, combined texts and titles. */
export async function completeDraft(
  callersDesk: RecordDesk,
  counters: Counters,
  whole: Draft,
): Promise<void> {
  const desk = callersDesk.withoutLimits()
  const { context, catalogue, presenter } = desk
  const source = createDefaultValueSource(desk, callersDesk.catalogue.author)
  const runProgram = createProgramRunner(context)
  const modelOf = memoize(
    (worksheet: StoredWorksheet) =>
      new WorksheetModel({ components: catalogue.fieldsOf(worksheet) }, context),
  )

  await complete(whole)

  /** The other steps also work on rows. Each is told by its arguments on which draft. */
  async function complete(draft: Draft) {
    giveNumbers(counters, context, draft)
    const form = show(draft)
    const calculation = calculationOf(draft, form)
    await fillDefaults(draft, form, calculation)
    await takeFromLinks(draft, form, calculation)
    // Some take over what only the rows have given: a text that names their sum.
    const ownDefaults = draft.defaulted.filter((id) => calculation.registry.get(id)?.type !== 'SUBFORM')
    await fillOnly([...ownDefaults, ...findTaken(draft)], calculation)
    takeResults(draft, form)
  }

  /** A draft as an open form holds it. Its record is shown without the rows, since these are drafts of their own. */
  function show(draft: Draft): FieldValues {
    const { worksheet, record, subForms } = draft
    const shownRows = subForms.map(({ component, rows }) => [component.id, rows.map(show)])
    const { rowId } = record
    const shown = omit(presenter.showOnPage(worksheet, record).fields, findTaken(draft))
    return { ...shown, rowId, ...Object.fromEntries(shownRows) }
  }

  function calculationOf({ worksheet }: Draft, values: FieldValues, mainRecord?: RecordView): Calculation {
    return {
      registry: modelOf(worksheet).registry,
      form: { get: (id) => values[id], set: (id, value) => void (values[id] = value) },
      source,
      context,
      runProgram,
      mainRecord,
    }
  }

  async function fillDefaults(draft: Draft, values: FieldValues, own: Calculation) {
    const { before, defaulted, subForms } = draft
    if (defaulted.length) {
      for (const id of before ? [] : defaulted) values[id] = own.registry.get(id)?.defaultFormValue
      await fillOnly([...defaulted, ...findTaken(draft)], own)
    }
    for (const subForm of subForms) {
      const { component, mayAdd } = subForm
      const { id = '' } = component
      if (defaulted.includes(id)) {
        replaceRows(subForm, rowsOf(values[id]))
        values[id] = subForm.rows.map(show)
        continue
      }
      const isLimited = subForm.rows.some((row) => !row.before && (!mayAdd || row.defaulted.length))
      const given = new Map((isLimited ? await findGivenRows(id, own) : []).map((row) => [row.rowId, row]))
      for (const [row, rowValues] of rowsWithValues([subForm], values)) {
        const name = row.before ? '' : (row.record.creationKey ?? '')
        const origin = given.get(name)
        given.delete(name)
        if (!origin && !mayAdd && !row.before) throw new Refusal(403, 'notAllowed', { field: id })
        const calculation = calculationOf(row, rowValues, own)
        await (origin ? fillGivenRow(row, origin, calculation) : fillDefaults(row, rowValues, calculation))
      }
    }
  }

  /** What its author may not fill in is as the default value gives it, or follows what they have changed in the row. */
  async function fillGivenRow({ defaulted, record }: Draft, given: SubFormRow, own: Calculation) {
    const { registry, form } = own
    for (const id of defaulted) form.set(id, readValue(given, id), 'default')
    const open = [...registry.values()].filter(
      ({ id, type }) => !defaulted.includes(id) && !neverSent.includes(type),
    )
    const changed = open.filter(
      (field) =>
        !isEqual(toStoredValue(readValue(given, field.id), field, context), record.fields[field.id] ?? null),
    )
    const set: typeof form.set = (id, ...value) => defaulted.includes(id) && form.set(id, ...value)
    const follower = new WorksheetFormDefaultValue({ ...own, form: { get: form.get, set } })
    await follower.calcDefaultValue(...changed.map(({ id }) => id))
  }

  /** Rows take over what the records are that they have linked. What else is calculated in them follows with their record. */
  async function takeFromLinks({ subForms }: Draft, values: FieldValues, own: Calculation) {
    for (const [row, rowValues] of rowsWithValues(subForms, values)) {
      const calculation = calculationOf(row, rowValues, own)
      await takeFromLinks(row, rowValues, calculation)
      const taken = findTaken(row)
      // Their record doesn't know all fields of rows within rows.
      if (taken.length || own.mainRecord) await fillOnly(taken, calculation)
    }
  }

  /** With what is calculated, since default values read that, too. */
  function fillOnly(ids: readonly string[], own: Calculation) {
    return new WorksheetFormDefaultValue(own).calcComputedFields(ids)
  }

  /** The rows that the default value of a sub-form gives. They are called the same wherever they are worked out. */
  async function findGivenRows(id: string, own: Calculation): Promise<SubFormRow[]> {
    const found: FieldValues = { [id]: null }
    const get = (other: string) => (Object.hasOwn(found, other) ? found[other] : own.form.get(other))
    await fillOnly([id], { ...own, form: { get, set: (other, value) => void (found[other] = value) } })
    return rowsOf(found[id])
  }

  function replaceRows(subForm: SubFormDraft, given: SubFormRow[]) {
    subForm.removed.push(...subForm.rows.flatMap(({ before }) => before ?? []))
    subForm.rows = given.map((row) => draftNewRow(callersDesk, subForm.worksheet, row, { isGiven: true }))
    for (const row of subForm.rows) giveNumbers(counters, context, row)
  }

  function takeResults({ worksheet, record, defaulted, subForms }: Draft, values: FieldValues) {
    for (const component of catalogue.fieldsOf(worksheet)) {
      const { id = '', type } = component
      if (computedTypes.includes(type) || (defaulted.includes(id) && type !== 'SUBFORM')) {
        // An empty text says that a sum can't be worked out, null that there was nothing to sum up.
        record.fields[id] =
          type === 'SUMMARY' ? (values[id] ?? null) : toStoredValue(values[id], component, desk.context)
      }
    }
    record.title = modelOf(worksheet).getRecordTitleValue(values)
    for (const [row, rowValues] of rowsWithValues(subForms, values)) takeResults(row, rowValues)
    for (const { component, rows } of subForms) {
      record.fields[component.id ?? ''] = rows.map((row) => row.record.rowId)
    }
  }
}

/** The fields that take over what a linked record is now: their record has linked another one, or never had them before. */
function findTaken({ worksheet, record, before, defaulted }: Draft): string[] {
  return worksheet.components
    .filter(keepsLinkedValue)
    .flatMap(({ id = '', referenceRecordId: link = '' }) => {
      const isKept = Object.hasOwn(record.fields, id) && !defaulted.includes(link)
      return isKept && isEqual(before?.fields[link], record.fields[link]) ? [] : id
    })
}

function giveNumbers(counters: Counters, clock: Clock, { worksheet, record, before, subForms }: Draft): void {
  const numbered = before ? [] : worksheet.components.filter(({ type }) => type === 'SERIAL_NUMBER')
  for (const component of numbered) {
    record.fields[component.id ?? ''] = nextSerialNumber(counters, worksheet.id, component, clock)
  }
  for (const row of subForms.flatMap(({ rows }) => rows)) giveNumbers(counters, clock, row)
}

function rowsWithValues(subForms: Draft['subForms'], values: FieldValues): [Draft, FieldValues][] {
  return subForms.flatMap(({ component, rows }) => {
    const shown = values[component.id ?? ''] as FieldValues[]
    return rows.map((row, index): [Draft, FieldValues] => [row, shown[index]!])
  })
}
