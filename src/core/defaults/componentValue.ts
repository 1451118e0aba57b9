/*
 * Works out the value that a field gets by itself. Formulas, summaries, linked fields and barcodes
 * are computed from the field's type; other types go by the kind of their default value, and that
 * result is then fitted to the field. Other fields are read through the `calculation` that is
 * handed from function to function.
 */
import { figureFormat, settingsOf, type ComponentModel, type FieldValue } from '../fields/index.ts'
import { textToDepartment } from '../fields/models/people.ts'
import { calcFormulaDefaultValue } from '../formulas/formulaDefault.ts'
import { calcFormulaComponentValue } from '../formulas/formulaField.ts'
import { asShown } from '../formulas/values.ts'
import { calcSummaryValue } from '../summaries/index.ts'
import { toFormulaContext, type Calculation } from './calculation.ts'
import { calcCustomDefaultValue } from './customDefault.ts'
import { calcDynamicDefaultValue } from './dynamicDefault.ts'
import { findField, openEntries, readField, readValues } from './reading.ts'
import { fitValue } from './shape.ts'
import { calcStaticDefaultValue } from './staticDefault.ts'

/** The calculated value of a field; undefined when the field isn't calculated. */
export async function calcComponentValue(
  field: ComponentModel,
  calculation: Calculation,
): Promise<FieldValue> {
  switch (field.type) {
    case 'FORMULA':
      return calcFormulaField(field, calculation)
    case 'SUMMARY':
      return calcSummary(field, calculation)
    case 'REFERENCE_FIELD': {
      const [linked] = openEntries(calculation, field.referenceRecordId ?? '')
      // Null, not undefined: without a linked record the field is still calculated, and its value
      // is empty.
      return linked ? readField(linked, field.referenceComponentId ?? '') : null
    }
    case 'DATA_BARCODE':
      return readField(calculation, field.referenceComponentId ?? '') ?? null
    default: {
      const value = await calcDefault(field, calculation)
      // Undefined has to go round `fitValue`, so that a field without a default stays apart from
      // one whose default came out empty.
      return value === undefined ? undefined : fitValue(value, field)
    }
  }
}

async function calcSummary(field: ComponentModel, calculation: Calculation) {
  const { source, context, registry } = calculation
  const settings = settingsOf(field, 'SUMMARY') ?? {}
  // Only filters need the department tree, so a summary without them doesn't wait for it.
  const hasFilters = Boolean(settings.selectRecordFilters?.length)
  const rows = openEntries(calculation, field.referenceRecordId ?? '')
  // The rows go in twice: first read without the record around them, then with it.
  const figure = calcSummaryValue(
    field,
    rows.map((row) => readValues({ ...row, mainRecord: undefined })),
    {
      components: [...registry.values()],
      ...context,
      currentUser: source.currentUser,
      departments: hasFilters ? await source.getDepartmentTree() : null,
    },
    rows.map(readValues),
  )
  // A sum has the digits of its column, also where it is shown in round figures. A division may have endless ones.
  const isDivided = settings.type === 'AVG' || settings.summaryShowType === 'PERCENT'
  // Only null and undefined give way to `defaultFormValue`; a sum of 0 stays.
  return (isDivided ? asShown(figure, figureFormat(settings)) : figure) ?? field.defaultFormValue
}

function calcDefault(field: ComponentModel, calculation: Calculation): FieldValue | Promise<FieldValue> {
  const { type, value, custom, formula, dynamic } = field.defaultValue
  // A kind counts only when its content is filled in. The text '0' passes, since it isn't an empty
  // string.
  if (type === 'STATIC' && value?.[0]?.text) return calcStaticDefaultValue(field, calculation)
  // An empty `extra` list is truthy too, so the template is filled in; only without `extra` is the
  // text taken as it stands.
  if (type === 'CUSTOM' && custom)
    return field.defaultValue.extra ? calcCustomDefaultValue(field, calculation) : custom
  if (type === 'FORMULA' && formula) return calcFormula(field, calculation)
  if (type === 'DYNAMIC' && dynamic) return calcDynamicDefaultValue(field, calculation)
  return undefined
}

function calcFormulaField(field: ComponentModel, calculation: Calculation) {
  return calcFormulaComponentValue(
    field,
    (reference) => findField(calculation, reference),
    toFormulaContext(calculation),
  )
}

async function calcFormula(field: ComponentModel, calculation: Calculation) {
  const result = await calcFormulaDefaultValue(
    field.defaultValue,
    (reference) => findField(calculation, reference),
    toFormulaContext(calculation),
    calculation.runProgram,
  )
  // For departments the formula gives names, which still have to be looked up.
  return field.type === 'DEPARTMENT' && typeof result === 'string'
    ? findDepartments(result, calculation)
    : result
}

async function findDepartments(names: string, { source }: Calculation) {
  const tree = names ? await source.getDepartmentTree() : null
  // An unknown name becomes an empty list, which `flatMap` drops: "Sales,Gone" gives Sales alone.
  return names.split(/[,、]/).flatMap((name) => textToDepartment(name.trim(), tree) ?? [])
}
