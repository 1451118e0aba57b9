// @vitest-environment happy-dom
import { describe, expect, test } from 'vitest'
import { arrangeWheel } from './date/wheel'
import { readTypedNumber, roundTypedNumber, trimTypedNumber } from './digit/typedNumber'
import { countryOf, readTypedPhone } from './telephone/phoneNumber'

describe('a date wheel', () => {
  test.each([
    ['YYYY-MM-DD', '2024-02-31', {}, '2024-02-29'],
    ['YYYY-MM-DD HH', '1066-10-14 09', {}, '1900-10-14 09'],
    ['HH:mm', '08:10', { earliest: '09:30:00', latest: '18:00:00' }, '09:30'],
    ['HH:mm', '09:10', { earliest: '09:30' }, '09:30'],
    ['HH:mm:ss', '19:20:30', { latest: '18:00:15' }, '18:00:15'],
    ['HH:mm', '10:10', { earliest: '09:30', latest: '18:00' }, '10:10'],
    ['HH:mm', '23:10', { earliest: '22:00', latest: '06:00' }, '23:10'],
  ])('%s at %s within %o stands on %s', (pattern, wish, limits, text) => {
    // Parts are limited from left to right, and a limit binds the next part only while those
    // before it stand on it. 08:10 from 09:30 on first becomes hour 9, which is the limit, so
    // minute 10 rises to 30. From 22:00 to 06:00 the first limit is the later text, so neither
    // counts and 23:10 stays.
    expect(arrangeWheel(pattern, wish, limits).text).toBe(text)
  })

  test('offers what can be picked only', () => {
    // Hour 9 is the first one, so its minutes start at 57 and 40 moves there. It isn't the last
    // hour, so they run on to 59.
    const { columns } = arrangeWheel('HH:mm', '09:40', { earliest: '09:57', latest: '11:00' })
    expect(columns.map(({ values }) => values)).toEqual([
      ['09', '10', '11'],
      ['57', '58', '59'],
    ])
  })
})

test.each([
  ['12.5', 2, '12.50'],
  ['2.5', 0, '3'],
  ['-2.5', undefined, '-3'],
  ['1.005', 2, '1.00'],
  ['-0.4', 0, '0'],
  ['-', 2, '-'],
  ['', 2, ''],
  ['1.2.3', 1, '1.2.3'],
  ['9999999999999999', 0, '9999999999999999'],
])('%j with %s decimals is left as %j', (typed, decimals, text) => {
  // Missing decimals count as 0, so -2.5 becomes -3. -0.4 would round to "-0", which loses its
  // sign. What is no number, the empty text too, comes back untouched instead of as a zero.
  expect(roundTypedNumber(typed, decimals)).toBe(text)
})

test('numbers are read as number pads and other programs write them', () => {
  const typed = ['12,5', '25,000', '12.', '-'].map((text) => readTypedNumber(text, { type: 'DIGIT' }))
  expect(typed).toEqual(['12.5', '25000', '12.', '-'])
  expect(['12.50', '0012', '0', '-', ''].map(trimTypedNumber)).toEqual(['12.5', '12', '0', '-', ''])
})

test.each([
  [{ prefix: 'HK$', point: 2 }, 'HK$ 25,000.50', '25000.50'],
  [{}, '-US$5', '-5'],
  [{}, 'Rp 25,000', '25000'],
  [{ unit: 'kg' }, '12 kg', '12'],
  [{ showPercent: true }, '7.5%', '7.5'],
  [{ suffix: '%' }, '7.5%', '7.5'],
  [{}, '5 or 6', '5 or 6'],
])('in a field with %j, %s is %s', (extra, shown, number) => {
  // The field's own labels go first, then a currency. In "-US$5" the pattern also matches the
  // minus before "US$" and puts it back, so the number stays negative.
  expect(readTypedNumber(shown, { type: 'DIGIT', extra })).toBe(number)
})

test('a phone number belongs to the country with the longest dial code', () => {
  const numbers = ['+85291234567', '+12684641234', '+14165550100', '91234567']
  // +1268 begins with the US code 1 as well, but the longer code wins. Without a plus there is no
  // country, even though "US" is passed.
  expect(numbers.map((number) => countryOf(number, 'US'))).toEqual(['HK', 'AG', 'US', undefined])
  expect(readTypedPhone('(852) 9123-4567', true)).toBe('85291234567')
  // With `true` the extension is dropped; the landlines below, read with `false`, keep theirs
  // behind a hyphen.
  expect(readTypedPhone('0812 3456 789 ext. 12', true)).toBe('08123456789')
})

test.each([
  ['021-5550100-12', '021-5550100-12'],
  ['(852) 2123 4567 ext. 12', '85221234567-12'],
  ['21234567#12', '21234567-12'],
  ['030/1234567', '0301234567'],
  ['2123 4567 2123 4568', undefined],
])('the landline %s is %s', (text, number) => {
  // Two whole numbers in one text give undefined, rather than one long number.
  expect(readTypedPhone(text, false)).toBe(number)
})
