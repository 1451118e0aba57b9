import type { CoreContext } from '../../context.ts'
import { formatDecimals, formatNumber, formatThousands, labelNumber, toPercent } from '../../numbers.ts'
import { summaryKind } from '../../summaries/kinds.ts'
import { hasValue } from '../emptiness.ts'
import { settingsOf } from '../isType.ts'
import { withReferencedModel } from './linked.ts'
import { ComponentModel, toText, type ComponentRegistry, type ModelScope } from './model.ts'
import type { NumberFormat, SettingsOf } from '../settings.ts'
import { valueOf } from '../shapes.ts'
import type { Component, FieldValue } from '../types.ts'

export class FormulaComponentModel extends ComponentModel<'FORMULA'> {
  override formatString(value: FieldValue) {
    return formatFormula(value, this)
  }
}

/** The text of a formula's value. Texts and calculated dates stand as they are. */
export function formatFormula(value: FieldValue, component: Component): string {
  const settings =
    settingsOf(component.referenceComponent, 'FORMULA') ?? settingsOf(component, 'FORMULA') ?? {}
  const isDate = settings.dataType === 'DATE' && settings.computeType === 'ADD_SUB'
  return isDate ? toText(value) : formatComputedNumber(value, settings)
}

function formatComputedNumber(given: FieldValue, settings: NumberFormat): string {
  const value = valueOf('FORMULA', given)
  const number = Number(value)
  if (value === null || value === undefined || Number.isNaN(number)) return String(value ?? '')
  if (hasValue(settings.point)) return formatNumber(number, settings)

  const shown = settings.showPercent ? toPercent(number) : number
  const text = settings.showCommas ? formatThousands(String(Number(formatDecimals(shown, 3)))) : String(shown)
  return labelNumber(text, settings)
}

/** How a summary shows its figure: a share of all rows is a percentage. */
export const figureFormat = ({ summaryShowType, showPercent, ...format }: SettingsOf<'SUMMARY'>) => ({
  ...format,
  showPercent: showPercent || summaryShowType === 'PERCENT',
})

export class SummaryComponentModel extends ComponentModel<'SUMMARY'> {
  declare readonly referenceComponent: ComponentModel | null

  private readonly registry: ComponentRegistry

  constructor(definition: Component, context: CoreContext, scope: ModelScope) {
    super(withReferencedModel(definition, scope), context)
    this.registry = scope.registry
  }

  override get defaultFormValue(): FieldValue {
    return summaryKind(this)?.ofNothing ?? null
  }

  /** The first or last value of a column is shown as that column shows it. */
  override formatString(value: FieldValue) {
    if (summaryKind(this)?.gives === 'MOMENT') {
      return (
        (this.referenceComponent ?? findColumn(this, this.registry))?.formatString(value) ??
        String(value ?? '')
      )
    }
    return formatComputedNumber(value, figureFormat(this.extra))
  }
}

/** The column that a summary is about, found through the field that links to its worksheet. */
function findColumn(summary: Component, registry: ComponentRegistry): ComponentModel | undefined {
  const link = registry.get(summary.referenceRecordId ?? '')
  const columns = link?.referenceWorksheetComponents as ComponentModel[] | undefined
  return columns?.find(({ id }) => id === summary.referenceComponentId)
}
