import dayjs from 'dayjs'
import { settingsOf } from '../../../src/core/fields/isType.ts'
import type { SerialNumberRule } from '../../../src/core/fields/settings.ts'
import type { Component } from '../../../src/core/fields/types.ts'
import type { Database } from '../../base/database.ts'

const periods = { NONE: '', DAY: 'YYYY-MM-DD', MONTH: 'YYYY-MM', YEAR: 'YYYY' }

export function nextSerialNumber(db: Database, worksheetId: string, component: Component, now: Date): string {
  const rules: SerialNumberRule[] = settingsOf(component, 'SERIAL_NUMBER')?.rules ?? [{ type: 'COUNTER' }]
  const parts = rules.map((rule) => {
    if (rule.type === 'TEXT') return rule.text
    if (rule.type === 'DATE') return dayjs(now).format(rule.format)
    const { resetType = 'NONE', start = 1, digitLength = 1, fixedLengthFlag } = rule
    const period = periods[resetType] && dayjs(now).format(periods[resetType])
    const number = count(db, worksheetId, component.id ?? '', period, start)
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
  return db.get<{ last: number }>(
    `INSERT INTO serialNumbers (worksheetId, componentId, period, last) VALUES (?, ?, ?, ?)
     ON CONFLICT DO UPDATE SET last = last + 1 RETURNING last`,
    [worksheetId, componentId, period, start],
  )!.last
}
