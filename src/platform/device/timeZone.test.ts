/*
 * Fakes a clock's offset and a zone name that no calendar knows, so that findTimeZone must build a
 * zone from the offset: -480 minutes give Etc/GMT-8, eight hours ahead.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { readClock } from '@/core/time'
import { findTimeZone } from './timeZone'

afterEach(() => vi.restoreAllMocks())

test.each([
  [-480, '20:00'],
  [300, '07:00'],
  [0, '12:00'],
])('a phone that can’t name its zone, %i minutes from UTC, shows the hour of its clock', (offset, hour) => {
  // Each row's offset differs, so the zone remembered from the row before isn't reused.
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(offset)
  const options = Intl.DateTimeFormat().resolvedOptions()
  vi.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions').mockReturnValue({
    ...options,
    timeZone: 'Etc/Unknown',
  })
  const noon = new Date('2027-01-01T12:00Z')
  expect(readClock(noon, { timeZone: findTimeZone() }).format('HH:mm')).toBe(hour)
})
