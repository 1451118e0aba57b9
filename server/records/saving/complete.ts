import { isEqual, memoize, omit } from 'es-toolkit'
import {
  computedTypes,
  WorksheetFormDefaultValue,
  type Calculation,
  type RecordView,
} from '../../../src/core/defaults/index.ts'
import {
  settingsOf,
  WorksheetModel,
  type Component,
  type FieldValues,
} from '../../../src/core/fields/index.ts'
import type { Clock } from '../../../src/core/time/index.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { Counters } from '../counters.ts'
import type { RecordDesk } from '../desk.ts'
import type { Draft } from './draft.ts'
import { createProgramRunner } from './programs.ts'
import { nextSerialNumber } from './serialNumbers.ts'
import { createDefaultValueSource } from './source.ts'
import { toStoredValue } from './submitted.ts'

/** Works out what nobody fills in: serial numbers, withheld defaults, formulas, sums, combined texts and titles. */
export async function completeDraft(
  callersDesk: RecordDesk,
  counters: Counters,
  draft: Draft,
): Promise<void> {
  const desk = callersDesk.withoutLimits()
  const { context, catalogue, presenter } = desk
  const source = createDefaultValueSource(desk)
  const runProgram = createProgramRunner(context)
  const modelOf = memoize(
    (worksheet: StoredWorksheet) =>
      new WorksheetModel({ components: catalogue.fieldsOf(worksheet) }, context),
  )

  giveNumbers(counters, context, draft)
  const form = show(draft)
  const calculation = calculationOf(draft, form)
  await fillDefaults(draft, form, calculation)
  await new WorksheetFormDefaultValue(calculation).calcComputedFields()
  takeResults(draft, form)

  /** A draft as an open form holds it. */
  function show(draft: Draft): FieldValues {
    const { worksheet, record, subForms } = draft
    const shownRows = subForms.map(({ component, rows }) => [component.id, rows.map(show)])
    const { rowId } = record
    const shown = omit(presenter.showAllFields(worksheet, record), takenFromFormerLinks(draft))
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

  async function fillDefaults({ before, defaulted, subForms }: Draft, values: FieldValues, own: Calculation) {
    if (defaulted.length) {
      for (const id of before ? [] : defaulted) values[id] = own.registry.get(id)?.defaultFormValue
      const others = [...own.registry.keys()].filter((id) => !defaulted.includes(id))
      await new WorksheetFormDefaultValue(own).runAllDefaultValues(others)
    }
    for (const [row, rowValues] of rowsWithValues(subForms, values)) {
      await fillDefaults(row, rowValues, calculationOf(row, rowValues, own))
    }
  }

  function takeResults({ worksheet, record, defaulted, subForms }: Draft, values: FieldValues) {
    for (const component of catalogue.fieldsOf(worksheet)) {
      const { id = '', type } = component
      if (computedTypes.includes(type) || defaulted.includes(id)) {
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

/** Fields that keep what a linked record was, while their record has linked another one. */
function takenFromFormerLinks({ worksheet, record, before }: Draft): string[] {
  const isStored = (field: Component) => settingsOf(field, 'REFERENCE_FIELD')?.type === 'STORAGE'
  return worksheet.components.flatMap((field) => {
    const { id = '', referenceRecordId = '' } = field
    if (!isStored(field)) return []
    return isEqual(before?.fields[referenceRecordId], record.fields[referenceRecordId]) ? [] : id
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
