/*
 * Pins how written numbers are read and how figures are written back. The tables run from
 * grouping, through whole-text parsing with and without a decimal sign, to finding a number inside
 * prose and to rounding. No state is shared, so cases can be added in any order.
 */
import { expect, test } from 'vitest'
import {
  formatDecimals,
  formatThousands,
  readNumber,
  toPercent,
  toPlainNumber,
  type DecimalSign,
} from './numbers.ts'

test.each([
  ['1234.56', '1,234.56'],
  ['-1234567', '-1,234,567'],
  ['1234.', '1,234'],
  ['123', '123'],
  ['', ''],
])('thousands of %o', (text, grouped) => {
  expect(formatThousands(text)).toBe(grouped)
})

// Without a decimal sign the point is tried first, so "1.234" keeps its point, while "1.250.000"
// fits only the comma writing and loses both.
test.each([
  ['25,000', '25000'],
  ['1.250.000', '1250000'],
  ['-1.250,5', '-1250.5'],
  ['1 250,5', '1250.5'],
  ['12,50', '12.50'],
  ['１２．５', '12.5'],
  ['1.234', '1.234'],
  ['.5', '.5'],
  ['1.2.3', undefined],
  ['7, 8', undefined],
  ['5 kg', undefined],
  ['-', undefined],
])('%s is the number %s', (written, plain) => {
  expect(toPlainNumber(written)).toBe(plain)
})

test.each<[text: string, decimalSign: DecimalSign, plain: string]>([
  ['1.250', '.', '1.250'],
  ['0,125', '.', '0.125'],
  ['1.234,5', '.', '1234.5'],
  ['-1,234', ',', '-1.234'],
  ['1.234', ',', '1234'],
  ['0.125', ',', '0.125'],
  ['1.2345', ',', '1.2345'],
])('%s, where decimals begin with %o, is %s', (text, decimalSign, plain) => {
  expect(toPlainNumber(text, decimalSign)).toBe(plain)
})

test('numbers are found in what people write, however long it is', () => {
  const written = ['1,234.5 m2', '-$5.50', 'No. 7', 'No.7', 'A-12', '7, 8 and 9', '-2e3', 0]
  // A minus counts unless a letter or digit stands right before it: "-$5.50" is negative, "A-12"
  // is 12.
  expect(written.map((text) => readNumber(text))).toEqual([1234.5, -5.5, 7, 7, 12, 7, -2000, 0])
  for (const nothing of ['none', '', null, {}, [5], '-'.repeat(100_000), 'a- '.repeat(100_000)]) {
    expect(readNumber(nothing)).toBeUndefined()
  }
}, 2000)

test('rounding leaves neither stray digits nor a minus before zero', () => {
  expect(toPercent(0.07)).toBe(7)
  expect(formatDecimals(-0.004, 2)).toBe('0.00')
  expect(formatDecimals(2.5, 400)).toMatch(/^2\.50*$/)
  // Rounding the size and restoring the sign afterwards takes the half away from zero.
  expect(formatDecimals(-1.005, 2)).toBe('-1.01')
  expect(formatDecimals(123456789012345, 2)).toBe('123456789012345.00')
})
