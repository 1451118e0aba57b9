/*
 * Covers names with Latin letters, names without them by length, and the empty name.
 */
import { expect, test } from 'vitest'
import { lettersOf } from './letters'

test.each([
  ['Harbour Trading', 'HT'],
  ['one two three four', 'OTT'],
  ['维港 Trading', '维T'],
  ['王小明', '小明'],
  ['财务部门', '财务'],
  ['王', '王'],
  ['', ''],
])('%s stands as %s', (name, letters) => {
  expect(lettersOf(name)).toBe(letters)
})
