/*
 * Puts a serial number together from the rules of its field, in their order, and keeps its
 * counters in the database. Asking for a number already uses it up, whether or not a record is
 * saved with it.
 */
import dayjs from 'dayjs'
import type { Component } from '../../src/core/fields/types.ts'
import type { Database } from '../base/database.ts'

/** The parts that a serial number is put together from. */
type SerialRule =
  | {
      type: 'COUNTER'
      resetType?: 'NONE' | 'DAY' | 'MONTH' | 'YEAR'
      start?: number
      digitLength?: number
      fixedLengthFlag?: boolean
    }
  | { type: 'TEXT'; text: string }
  | { type: 'DATE'; format: string }

const periods = { NONE: '', DAY: 'YYYY-MM-DD', MONTH: 'YYYY-MM', YEAR: 'YYYY' }

export function nextSerialNumber(db: Database, worksheetId: string, component: Component, now: Date): string {
  const rules = (component.extra?.rules ?? [{ type: 'COUNTER' }]) as SerialRule[]
  const parts = rules.map((rule) => {
    if (rule.type === 'TEXT') return rule.text
    if (rule.type === 'DATE') return dayjs(now).format(rule.format)
    const { resetType = 'NONE', start = 1, digitLength = 1, fixedLengthFlag } = rule
    // A counter that resets has one row for each period: in March 2024 MONTH gives "2024-03", and
    // the first number in April finds no row and begins at `start` again.
    const period = periods[resetType] && dayjs(now).format(periods[resetType])
    const number = count(db, worksheetId, component.id ?? '', period, start)
    // With a `digitLength` of 4, 7 becomes "0007", while 12345 stays whole.
    return fixedLengthFlag ? String(number).padStart(digitLength, '0') : String(number)
  })
  return parts.join('')
}

/** A number that was given once isn't given again, not even after its record has gone. */
function count(
  db: Database,
  worksheetId: string,
  componentId: string,
  period: string,
  start: number,
): number {
  // The first number is `start` itself, later ones add one: 100, 101, 102. Changing `start`
  // doesn't move a counter that has its row.
  return db.get<{ last: number }>(
    `INSERT INTO serialNumbers (worksheetId, componentId, period, last) VALUES (?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET last = last + 1 RETURNING last`,
    [worksheetId, componentId, period, start],
  )!.last
}
