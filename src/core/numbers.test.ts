import { expect, test } from 'vitest'
import { formatDecimals, formatThousands, readNumber, toPercent } from './numbers.ts'

test.each([
  ['1234.56', '1,234.56'],
  ['-1234567', '-1,234,567'],
  ['1234.', '1,234'],
  ['123', '123'],
  ['', ''],
])('thousands of %o', (text, grouped) => {
  expect(formatThousands(text)).toBe(grouped)
})

test('numbers are read as people write them', () => {
  const written = ['1,234.5 m2', '-$5.50', 'No. 7', '1 000', '-2e3', 0]
  expect(written.map(readNumber)).toEqual([1234.5, -5.5, 7, 1000, -2000, 0])
  for (const nothing of ['none', '', null]) expect(readNumber(nothing)).toBeUndefined()
})

test('rounding leaves neither stray digits nor a minus before zero', () => {
  expect(toPercent(0.07)).toBe(7)
  expect(formatDecimals(-0.004, 2)).toBe('0.00')
  expect(formatDecimals(2.5, 400)).toMatch(/^2\.50*$/)
  expect(formatDecimals(-1.005, 2)).toBe('-1.01')
  expect(formatDecimals(123456789012345, 2)).toBe('123456789012345.00')
})
