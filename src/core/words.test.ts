/*
 * Pins what counts as the same text in a search, in a plain comparison and in the order of a list.
 */
import { expect, test } from 'vitest'
import { compareTexts, foldText, sameText } from './words.ts'

test.each([
  ['O’Brien', "o'brien"],
  ['Café ', 'CAFE'],
  ['Cafe\u0301', 'café'],
  ['ＡＢ１２', 'ab12'],
  ['訂單１', '訂單1'],
  ['が é', 'が e'],
  ['Đặng Łuk', 'dang luk'],
  ['الأحمد', 'الاحمد'],
  ['\u2068Grace\u2069', 'grace'],
  ['Ocean  &\u00a0 Sons\nLtd', 'ocean & sons ltd'],
])('whoever looks for %s finds %s', (one, other) => {
  expect(foldText(one)).toBe(foldText(other))
  // sameText keeps capitals and wide digits apart: "訂單１" has no capitals, yet still differs from
  // "訂單1".
  expect(sameText(one)).not.toBe(sameText(other.toUpperCase()))
})

test('texts are the same without blanks that nobody sees, and in a list Chinese ones go by their sound', () => {
  expect(sameText(' Studio  Nine\u3000')).toBe('Studio Nine')
  // Digits are compared as numbers: sign by sign, "No. 10" would come before "No. 9".
  const names = ['李小明', '黃志強', 'Zoe', '陳大文', 'No. 10', 'No. 9', 'émile']
  expect(names.sort(compareTexts)).toEqual(['émile', 'No. 9', 'No. 10', 'Zoe', '陳大文', '黃志強', '李小明'])
})
