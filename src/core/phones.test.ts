/*
 * Checks that one phone number is recognised in its many writings: read, stored with a country
 * code, compared and searched for. Storing needs numbering plans, which are kept in module state,
 * while comparing and searching work on digits alone.
 */
import { expect, test } from 'vitest'
import { toStoredPhone } from './fields/index.ts'
import { registerNumberingPlans } from './numberingPlans.ts'
import { phoneFrom, phoneWith, readPhone, samePhoneAs } from './phones.ts'

// Must run before the cases below, since the parser stays undefined until it is registered.
registerNumberingPlans()

test.each([
  ['\u202d+852 6123-4501\u202c', '+85261234501'],
  ['0085261234501', '+85261234501'],
  ['６１２３ ４５０１', '61234501'],
  ['grace@harbour.example', undefined],
])('%s is read as %s', (text, number) => {
  expect(readPhone(text)).toBe(number)
})

test.each([
  ['08123456789', 'ID', '+628123456789'],
  ['+62 0812 3456 789', 'HK', '+628123456789'],
  ['06 698 12345', 'IT', '+390669812345'],
  ['6123', 'HK', '+8526123'],
  ['ask Ann', 'HK', 'ask Ann'],
])('%s in a field of %s is kept as %s', (text, country, number) => {
  expect(toStoredPhone(text, { type: 'MOBILE', defaultCountry: [country] })).toBe(number)
})

test('a number is the same with and without its country, but not in another one', () => {
  const writings = ['+852 6100 0000', '6100 0000', '+6561000000', '61000001', '']
  // "+6561000000" has the same national digits but country 65, so it fails; a number without a
  // country is compared by digits only.
  expect(writings.filter(samePhoneAs('+85261000000'))).toEqual(['+852 6100 0000', '6100 0000'])
  expect(['+628123456789', '+6208123456789'].filter(samePhoneAs('08123456789'))).toHaveLength(2)
})

test('a number is found by each part of it that people read or dial', () => {
  const parts = ['3456', '+62 812', '0812', '+62 0812 34', '03456', '+852', '-']
  // "-" holds no digits, so it is searched for literally instead of as an empty text, which every
  // number would contain.
  expect(parts.filter((part) => phoneWith(part)('+628123456789'))).toEqual(parts.slice(0, 4))
  expect(parts.filter((part) => phoneFrom(part)('+628123456789'))).toEqual(parts.slice(1, 4))
})
