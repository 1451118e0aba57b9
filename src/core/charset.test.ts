/*
 * Checks that a sample's charset is found by trying each decoder in turn, even with an incomplete
 * last character.
 */
import { expect, test } from 'vitest'
import { charsetOf } from './charset.ts'

test.each([
  ['utf-8', [0xe4, 0xbd, 0xa0, 0xe5, 0xa5]],
  ['gb18030', [0xc4, 0xe3, 0xba, 0xc3, 0x0a]],
  ['windows-1252', [0x63, 0x61, 0x66, 0xe9, 0x0a]],
])('a text in %s is read as such, also when it is cut off', (charset, bytes) => {
  expect(charsetOf(Uint8Array.from(bytes))).toBe(charset)
})
