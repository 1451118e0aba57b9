import { memoize } from 'es-toolkit'
import {
  computedTypes,
  WorksheetFormDefaultValue,
  type Calculation,
  type RecordView,
} from '../../../src/core/defaults/index.ts'
import { WorksheetModel, type FieldValues } from '../../../src/core/fields/index.ts'
import type { StoredWorksheet } from '../../worksheets/stored.ts'
import type { RecordDesk } from '../desk.ts'
import type { Draft } from './draft.ts'
import { runProgram } from './programs.ts'
import { nextSerialNumber } from './serialNumbers.ts'
import { createDefaultValueSource } from './source.ts'
import { toStoredValue } from './submitted.ts'

/** Works out what nobody fills in: serial numbers, withheld defaults, formulas, sums, combined texts and titles. */
export async function completeDraft(callersDesk: RecordDesk, draft: Draft): Promise<void> {
  const desk = callersDesk.withoutLimits()
  const { context, catalogue, presenter } = desk
  const source = createDefaultValueSource(desk)
  const modelOf = memoize(
    (worksheet: StoredWorksheet) =>
      new WorksheetModel({ components: catalogue.fieldsOf(worksheet) }, context),
  )

  giveNumbers(desk, draft)
  const form = show(draft)
  const calculation = calculationOf(draft, form)
  await fillDefaults(draft, form, calculation)
  await new WorksheetFormDefaultValue(calculation).calcComputedFields()
  takeResults(draft, form)

  /** A draft as an open form holds it. */
  function show({ worksheet, record, subForms }: Draft): FieldValues {
    const rowsOf = subForms.map(({ component, rows }) => [component.id, rows.map(show)])
    const { rowId } = record
    return { ...presenter.showAllFields(worksheet, record), rowId, ...Object.fromEntries(rowsOf) }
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
        record.fields[id] = toStoredValue(values[id], component)
      }
    }
    record.title = modelOf(worksheet).getRecordTitleValue(values)
    for (const [row, rowValues] of rowsWithValues(subForms, values)) takeResults(row, rowValues)
    for (const { component, rows } of subForms) {
      record.fields[component.id ?? ''] = rows.map((row) => row.record.rowId)
    }
  }
}

function giveNumbers(desk: RecordDesk, { worksheet, record, before, subForms }: Draft): void {
  const { db, platform } = desk
  const numbered = before ? [] : worksheet.components.filter(({ type }) => type === 'SERIAL_NUMBER')
  for (const component of numbered) {
    record.fields[component.id ?? ''] = nextSerialNumber(db, worksheet.id, component, platform.now())
  }
  for (const row of subForms.flatMap(({ rows }) => rows)) giveNumbers(desk, row)
}

function rowsWithValues(subForms: Draft['subForms'], values: FieldValues): [Draft, FieldValues][] {
  return subForms.flatMap(({ component, rows }) => {
    const shown = values[component.id ?? ''] as FieldValues[]
    return rows.map((row, index): [Draft, FieldValues] => [row, shown[index]!])
  })
}
