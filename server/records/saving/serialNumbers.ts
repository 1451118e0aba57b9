/*
 * Builds a serial number by turning each rule of the field into text, in order, and joining the
 * parts. Without rules it is a bare counter.
 */
import { settingsOf } from '../../../src/core/fields/isType.ts'
import type { SerialNumberRule } from '../../../src/core/fields/settings.ts'
import type { Component } from '../../../src/core/fields/types.ts'
import { readNow, type Clock } from '../../../src/core/time/index.ts'
import type { Counters } from '../counters.ts'

const periods = { NONE: '', DAY: 'YYYY-MM-DD', MONTH: 'YYYY-MM', YEAR: 'YYYY' }

export function nextSerialNumber(
  counters: Counters,
  worksheetId: string,
  component: Component,
  clock: Clock,
): string {
  const now = readNow(clock)
  const rules: SerialNumberRule[] = settingsOf(component, 'SERIAL_NUMBER')?.rules ?? [{ type: 'COUNTER' }]
  const parts = rules.map((rule) => {
    if (rule.type === 'TEXT') return rule.text
    if (rule.type === 'DATE') return now.format(rule.format)
    const { resetType = 'NONE', start = 1, digitLength = 1, fixedLengthFlag } = rule
    // With NONE the period stays empty, so the count never starts over. With MONTH it is like
    // "2026-07", and a new month counts separately.
    const period = periods[resetType] && now.format(periods[resetType])
    const number = counters.next({ worksheetId, componentId: component.id ?? '', period }, start)
    // Padding only lengthens: with four digits 7 becomes "0007", while 12345 stays whole.
    return fixedLengthFlag ? String(number).padStart(digitLength, '0') : String(number)
  })
  return parts.join('')
}
