import { hasValue } from '../fields/emptiness.ts'
import { foldText, sameText } from '../words.ts'
import { firstOf, getEntries } from './operands.ts'
import type { FilterType } from './types.ts'
import type { Comparison, ValueTest } from './valueTests.ts'

export function createTextTest({ filterType, operand, context }: Comparison): ValueTest | undefined {
  const fold = context.isSearch && filterType !== 'EQUAL' ? foldText : sameText
  const texts = getEntries(operand).map(({ text }) => fold(String(text ?? '')))
  const parts = texts.filter(Boolean)
  const whole = texts.join(',')
  const tests: Partial<Record<FilterType, (text: string) => boolean>> = {
    EQUAL: (text) => text === whole,
    CONTAIN: (text) => parts.some((part) => text.includes(part)),
    CONTAIN_ALL: (text) => parts.every((part) => text.includes(part)),
    BEGIN_WITH: (text) => whole !== '' && text.startsWith(whole),
    END_WITH: (text) => whole !== '' && text.endsWith(whole),
  }
  const test = tests[filterType]
  return test && ((value) => hasValue(value) && test(fold(String(firstOf(value)))))
}
