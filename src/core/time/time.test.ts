import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { formatByDateGranularity, getGranularityPattern, parseDateValue } from './index.ts'

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2024, 2, 15, 20, 0) })
})
afterEach(() => {
  vi.useRealTimers()
})

// The tests run in Hong Kong's time, eight hours ahead of UTC.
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
  [new Date(2024, 0, 1, 5), '2024-01-01 05:00:00.000'],
  [new Date(2024, 0, 1).getTime(), '2024-01-01 00:00:00.000'],
])('%s is a date', (value, expected) => {
  expect(parseDateValue(value)?.format('YYYY-MM-DD HH:mm:ss.SSS')).toBe(expected)
})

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
  new Date(NaN),
  {},
])('%s is no date', (value) => {
  expect(parseDateValue(value)).toBeNull()
})

test('a pattern of the caller is tried first', () => {
  expect(parseDateValue('31/12/2024', 'DD/MM/YYYY')?.format('YYYY-MM-DD')).toBe('2024-12-31')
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
  expect(formatByDateGranularity('2024-03-15 10:20:30', granularity)).toBe(expected)
  expect(formatByDateGranularity('tomorrow', granularity)).toBe('')
})

test('a stored hour stays what it is where the clocks leave it out', () => {
  vi.stubEnv('TZ', 'America/New_York')
  expect(new Date(2024, 2, 10, 2, 30).getHours()).toBe(3)
  expect(formatByDateGranularity('2024-03-10 02:30', 'MINUTE')).toBe('2024-03-10 02:30')
  vi.unstubAllEnvs()
})

test('the plural granularities are shown by day', () => {
  expect(getGranularityPattern('MINUTE')).toBe('YYYY-MM-DD HH:mm')
  expect(getGranularityPattern('MINUTES')).toBe('YYYY-MM-DD')
})
