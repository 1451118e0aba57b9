import { getGranularityPattern, parseDate } from '../../time/index.ts'
import { ComponentModel, type FieldState } from './model.ts'
import type { FieldValue } from '../types.ts'

/** A time of day; also what dates and times have in common. */
export class DateTimeComponentModel<
  Type extends 'DATE' | 'DATETIME' = 'DATETIME',
> extends ComponentModel<Type> {
  /** The form works the limits out, since they may stand in other fields; the field says which of them count. */
  protected override rules(state: FieldState) {
    const start = this.extra.enableStartTime && state.startTime
    const end = this.extra.enableEndTime && state.endTime
    if (start && end) return [...super.rules(state), `rangeDate:${start}~${end}`]
    return [
      ...super.rules(state),
      ...(start ? [`beforeDate:${start}`] : []),
      ...(end ? [`afterDate:${end}`] : []),
    ]
  }
}

export class DateComponentModel extends DateTimeComponentModel<'DATE'> {
  /** The form of calculated dates. */
  get FORMAT(): string {
    return this.extra.type === 'DATETIME' ? 'YYYY-MM-DD HH:mm:ss' : 'YYYY-MM-DD'
  }

  override formatString(value: FieldValue) {
    // A bare number is no date.
    if (typeof value === 'number') return ''
    return parseDate(value, this.context)?.format(getDateFormatPattern(this.extra.dateFormatter)) ?? ''
  }
}

/** A date field without a known granularity is shown to the second. */
export function getDateFormatPattern(granularity?: string | null): string {
  const known = ['YEAR', 'MONTH', 'DAY', 'HOUR', 'MINUTE'].includes(granularity ?? '')
  return getGranularityPattern(known ? granularity : 'SECOND')
}
