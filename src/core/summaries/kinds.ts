import { sum } from 'es-toolkit'
import { hasValue, isNotEmpty } from '../fields/emptiness.ts'
import { settingsOf } from '../fields/isType.ts'
import type { SummarySettings } from '../fields/settings.ts'
import type { Component } from '../fields/types.ts'
import { withoutNoise } from '../numbers.ts'
import { formatByDateGranularity, parseDate, parseTimeOfDay, readNow, type Clock } from '../time/index.ts'

interface SummaryKind {
  gives: 'COUNT' | 'AMOUNT' | 'MOMENT'
  /** No records are 0 of them, and 0 together. But they have no average, and none of them is the first. */
  ofNothing: 0 | null
  /** Null when there is nothing to sum up, "" when it can't be worked out. */
  of(values: unknown[], column: Component | undefined, clock: Clock): number | string | null
}

const kinds: Record<NonNullable<SummarySettings['type']>, SummaryKind> = {
  // A count of filled-in rows leaves out those that hold 0.
  COUNT_NON_NULL: count(isNotEmpty),
  COUNT_IS_NULL: count((value) => !isNotEmpty(value)),
  SUM: amount(sum, 0),
  AVG: amount((numbers) => sum(numbers) / numbers.length),
  MAX: amount((numbers) => numbers.reduce((max, number) => Math.max(max, number))),
  MIN: amount((numbers) => numbers.reduce((min, number) => Math.min(min, number))),
  EARLY: moment((time, best) => time < best),
  LAST: moment((time, best) => time > best),
}

/** Undefined for a summary that only counts records. */
export function summaryKind(summary: Component): SummaryKind | undefined {
  const { type } = settingsOf(summary, 'SUMMARY') ?? {}
  return type && kinds[type]
}

function count(isCounted: (value: unknown) => boolean): SummaryKind {
  return { gives: 'COUNT', ofNothing: 0, of: (values) => values.filter(isCounted).length }
}

/** Empty fields take no part in a calculation; one text that is no number spoils it. */
function amount(combine: (numbers: number[]) => number, ofNothing: 0 | null = null): SummaryKind {
  return {
    gives: 'AMOUNT',
    ofNothing,
    of(values) {
      const numbers = values.filter(hasValue).map(Number)
      if (!numbers.length) return null
      const result = combine(numbers)
      return Number.isNaN(result) ? '' : withoutNoise(result)
    },
  }
}

/** One of the dates or times of day, in the form of its column. */
function moment(isBetter: (time: number, best: number) => boolean): SummaryKind {
  return {
    gives: 'MOMENT',
    ofNothing: null,
    of(values, column, clock) {
      const today = readNow(clock)
      const isTime = column?.type === 'DATETIME'
      const moments = values.flatMap((value) => {
        const date = isTime ? parseTimeOfDay(value, today) : parseDate(value, clock)
        return date ? { value, time: date.valueOf() } : []
      })
      if (moments.length === 0) return null
      const { value } = moments.reduce((best, next) => (isBetter(next.time, best.time) ? next : best))
      if (isTime) return String(value)
      return formatByDateGranularity(value, settingsOf(column, 'DATE')?.dateFormatter, clock)
    },
  }
}
