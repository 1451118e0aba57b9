/*
 * Pins down how date values are read, stored and shown, with a fixed clock so that results don't
 * depend on the day or zone of the machine. Parsed values are compared through their formatted
 * text. The New York cases take a stored text to its moment and then format that moment again,
 * where the clocks change.
 */
import { expect, test } from 'vitest'
import {
  formatByDateGranularity,
  getGranularityPattern,
  parseDate,
  parseDateValue,
  toMoment,
} from './index.ts'

const clock = { now: () => new Date('2024-03-15T20:00+08:00'), timeZone: 'Asia/Hong_Kong' }

// Texts without a zone keep their digits; those with "Z" or an offset move to Hong Kong. 16:00 at
// -05:30 is 21:30 UTC, so it reads 05:30 on the next day.
test.each([
  ['2024', '2024-01-01 00:00:00.000'],
  ['2024-03', '2024-03-01 00:00:00.000'],
  ['2024-02-29', '2024-02-29 00:00:00.000'],
  ['2024-03-15 10', '2024-03-15 10:00:00.000'],
  ['2024-3-5', '2024-03-05 00:00:00.000'],
  ['2024/03/15 10:20:30', '2024-03-15 10:20:30.000'],
  ['2024-03-15T10:20:30.1234', '2024-03-15 10:20:30.123'],
  ['2024-01-02T16:00:00.000Z', '2024-01-03 00:00:00.000'],
  ['2024-01-02T16:00:00.000+0000', '2024-01-03 00:00:00.000'],
  ['2024-01-02T16:00:00-05:30', '2024-01-03 05:30:00.000'],
  ['10:30', '2024-03-15 10:30:00.000'],
  ['23:59:58', '2024-03-15 23:59:58.000'],
  [new Date('2024-01-01T05:00+08:00'), '2024-01-01 05:00:00.000'],
  [Date.parse('2024-01-01T00:00+08:00'), '2024-01-01 00:00:00.000'],
])('%s is a date', (value, expected) => {
  expect(parseDateValue(value, clock)?.format('YYYY-MM-DD HH:mm:ss.SSS')).toBe(expected)
})

// "2023-02-29" has the right shape but fails the calendar check, "2024-03/15" mixes its
// separators, and 9e15 lies beyond the last moment that a Date can hold.
test.each([
  '',
  null,
  undefined,
  'room 5',
  '5',
  '31/12/2024',
  '2023-02-29',
  '2024-13-01',
  '2024-03/15',
  '9:05',
  '24:00',
  NaN,
  9e15,
  new Date(NaN),
  {},
])('%s is no date', (value) => {
  expect(parseDateValue(value, clock)).toBeNull()
})

test('a pattern of the caller is tried first', () => {
  expect(parseDateValue('31/12/2024', clock, 'DD/MM/YYYY')?.format('YYYY-MM-DD')).toBe('2024-12-31')
})

test.each([
  ['YEAR', '2024'],
  ['MONTH', '2024-03'],
  ['DAY', '2024-03-15'],
  ['HOUR', '2024-03-15 10'],
  ['MINUTE', '2024-03-15 10:20'],
  ['MINUTES', '2024-03-15 10:20'],
  ['SECONDS', '2024-03-15 10:20:30'],
  ['WEEK', '2024-03-15'],
  [undefined, '2024-03-15'],
])('granularity %s stores %s', (granularity, expected) => {
  expect(formatByDateGranularity('2024-03-15 10:20:30', granularity, clock)).toBe(expected)
  expect(formatByDateGranularity('tomorrow', granularity, clock)).toBe('')
})

// In New York the clocks leave out the hour from 2 to 3 on 10 March, and the one from 1 to 2 comes twice on 3 November.
test.each([
  ['2024-03-10 02:30', '2024-03-10T07:30:00.000Z', '2024-03-10 03:30'],
  ['2024-03-10 01:59', '2024-03-10T06:59:00.000Z', '2024-03-10 01:59'],
  ['2024-11-03 01:30', '2024-11-03T05:30:00.000Z', '2024-11-03 01:30'],
  ['2024-11-03 02:00', '2024-11-03T07:00:00.000Z', '2024-11-03 02:00'],
])('%s stays as it is stored, and is the moment %s', (stored, moment, shown) => {
  const newYork = { ...clock, timeZone: 'America/New_York' }
  expect(formatByDateGranularity(stored, 'MINUTE', newYork)).toBe(stored)
  // 02:30 doesn't exist on 10 March, so it counts with the offset from before the change: five
  // hours on is 07:30 UTC, which the clock shows as 03:30. Of the two 01:30 on 3 November, the
  // first is meant.
  expect(toMoment(parseDate(stored, newYork)!, newYork).toISOString()).toBe(moment)
  expect(formatByDateGranularity(moment, 'MINUTE', newYork)).toBe(shown)
})

test('the plural granularities are shown by day', () => {
  expect(getGranularityPattern('MINUTE')).toBe('YYYY-MM-DD HH:mm')
  expect(getGranularityPattern('MINUTES')).toBe('YYYY-MM-DD')
})
