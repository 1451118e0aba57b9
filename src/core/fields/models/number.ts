import { formatNumber, largestWholeNumber, readNumber, toPercent } from '../../numbers.ts'
import { hasValue } from '../emptiness.ts'
import { ComponentModel, type FieldState } from './model.ts'
import { valueOf } from '../shapes.ts'
import type { DigitSettings } from '../settings.ts'
import type { FieldValue } from '../types.ts'

export class DigitComponentModel extends ComponentModel<'DIGIT'> {
  override formatString(value: FieldValue) {
    return formatDigit(value, this.extra)
  }

  protected override rules(state: FieldState) {
    const [minimum, maximum] = [readBound(this.extra.minValue), readBound(this.extra.maxValue)]
    const { allowDigitRange = minimum !== undefined && maximum !== undefined } = this.extra
    return [
      ...super.rules(state),
      'numeric',
      ...(allowDigitRange && minimum !== undefined ? [`less:${minimum}`] : []),
      ...(allowDigitRange && maximum !== undefined ? [`more:${maximum}`] : []),
      `less:${-largestWholeNumber}`,
      `more:${largestWholeNumber}`,
    ]
  }

  /** Limits are written as the user sees the number: 50 % is kept as 0.5, and lies between 1 and 100. */
  protected override check(value: FieldValue, rules: string[]) {
    const isShare = this.extra.showPercent && hasValue(value)
    return super.check(isShare ? toPercent(Number(value)) : value, rules)
  }
}

function readBound(setting: unknown) {
  return setting === false ? undefined : readNumber(setting)
}

/** A number with the separators, decimals and unit of its field; "" for a text without digits. */
export function formatDigit(value: FieldValue, settings: DigitSettings): string {
  const number = readNumber(value)
  return number === undefined ? '' : formatNumber(number, withUnit(settings))
}

/** A field with a prefix or suffix, be it empty, has given up its unit. */
export function withUnit(settings: DigitSettings): DigitSettings {
  const { prefix, suffix, unit } = settings
  return prefix === undefined && suffix === undefined ? { ...settings, suffix: unit } : settings
}

export class RateComponentModel extends ComponentModel<'RATE'> {
  override get defaultFormValue(): FieldValue {
    const { type, value } = this.defaultValue
    return (type === 'STATIC' && value?.[0]?.text) || super.defaultFormValue
  }

  override formatString(value: FieldValue) {
    const stars = valueOf('RATE', value) ?? null
    return stars === null ? '' : `${stars} ${this.context.translate('common.star')}`
  }

  /** No star is no rating. */
  protected override check(value: FieldValue, rules: string[]) {
    return super.check(Number(value) === 0 ? null : value, rules)
  }
}
