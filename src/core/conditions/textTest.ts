/*
 * Folds the operand and the field's value in the same way, then compares them as texts or, for
 * phone fields, mostly with the matchers for phone numbers.
 */
import { hasValue } from '../fields/emptiness.ts'
import { phoneFrom, phoneWith, readPhone, samePhoneAs } from '../phones.ts'
import { foldText, sameText } from '../words.ts'
import { firstOf, getEntries } from './operands.ts'
import type { FilterType } from './types.ts'
import type { Comparison, ValueTest } from './valueTests.ts'

export function createTextTest({ filterType, operand, field, context }: Comparison): ValueTest | undefined {
  const isPhone = field.type === 'TELEPHONE'
  const foldWords = context.isSearch && filterType !== 'EQUAL' ? foldText : sameText
  const fold = (text: string) => (isPhone && readPhone(text)) || foldWords(text)
  const texts = getEntries(operand).map(({ text }) => fold(String(text ?? '')))
  const parts = texts.filter(Boolean)
  // CONTAIN looks for the entries one by one, but EQUAL and the tests of beginning and end take
  // them joined: 'a' and 'b' become 'a,b'.
  const whole = texts.join(',')
  const holds = parts.map(isPhone ? phoneWith : (part) => (text: string) => text.includes(part))
  const begins = isPhone ? phoneFrom(whole) : (text: string) => text.startsWith(whole)
  const tests: Partial<Record<FilterType, (text: string) => boolean>> = {
    EQUAL: isPhone ? samePhoneAs(whole) : (text) => text === whole,
    CONTAIN: (text) => holds.some((test) => test(text)),
    CONTAIN_ALL: (text) => holds.every((test) => test(text)),
    // Every text starts with '', so without this check a blank operand would let all filled-in
    // texts pass.
    BEGIN_WITH: (text) => whole !== '' && begins(text),
    END_WITH: (text) => whole !== '' && text.endsWith(whole),
  }
  const test = tests[filterType]
  return test && ((value) => hasValue(value) && test(fold(String(firstOf(value)))))
}
