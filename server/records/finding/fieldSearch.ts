import { memoize } from 'es-toolkit'
import { createComponentModel, hasValue } from '../../../src/core/fields/index.ts'
import type { Component, ComponentType, FieldValue, LocationValue } from '../../../src/core/fields/types.ts'
import { shownComponent } from '../../../src/core/formulas/fields.ts'
import { toPlainNumber } from '../../../src/core/numbers.ts'
import { phoneWith } from '../../../src/core/phones.ts'
import { foldText } from '../../../src/core/words.ts'
import type { RecordDesk } from '../desk.ts'
import type { StoredRecord } from '../table.ts'
import { createReader } from './currentValue.ts'
import { createWording } from './words.ts'

type ValueTest = (value: FieldValue) => boolean

const numbers: ComponentType[] = ['DIGIT', 'FORMULA', 'SUMMARY']

const withoutLetters: ComponentType[] = [...numbers, 'DATE', 'DATETIME', 'TELEPHONE']

/** Whether people read `wanted`, a folded text, in a field of a record. Undefined for a field that can't show it. */
export function createFieldSearch(
  desk: RecordDesk,
  component: Component,
  wanted: string,
): ((record: StoredRecord) => boolean) | undefined {
  const field = shownComponent(component)
  if (withoutLetters.includes(field.type) && !/\d/.test(wanted)) return undefined
  const test = createTest(desk, field, wanted)
  const read = createReader(desk.db, desk.worksheet, component, desk.context)
  return (
    test &&
    ((record) => {
      const value = read(record)
      return hasValue(value) && test(value)
    })
  )
}

function createTest(desk: RecordDesk, field: Component, wanted: string): ValueTest | undefined {
  if (numbers.includes(field.type)) return createNumberTest(desk, field, wanted)
  if (field.type === 'DATE') {
    const stored = wanted.replaceAll('/', '-')
    return (date) => String(date).includes(stored)
  }
  if (field.type === 'TELEPHONE') {
    const isWanted = phoneWith(wanted)
    return (number) => isWanted(String(number))
  }
  const toText = textByType[field.type] ?? createWording(desk)(field.type)
  if (!toText) return undefined
  const test: ValueTest = (value) => foldText(toText(value, field)).includes(wanted)
  // Options, people and linked records: tens of thousands of records name a few of them.
  const testList = memoize(test, { getCacheKey: String })
  return (value) => (Array.isArray(value) ? testList(value) : test(value))
}

const textByType: Partial<Record<ComponentType, (value: FieldValue) => string>> = {
  DATETIME: String,
  LOCATION: (place) => {
    const { title, address } = place as LocationValue
    return [title, address].filter(Boolean).join(' ')
  },
}

/**
 * Numbers are shown with their separators and units, and whoever types them plainly means the same. Writing them so takes
 * long for tens of thousands. Most have other digits than those that are wanted, which shows at once.
 */
function createNumberTest({ context }: RecordDesk, field: Component, wanted: string): ValueTest {
  const model = createComponentModel(field, context)
  const zero = foldText(model.formatString(0))
  const isForeign = [...wanted.replace(/[\d\s.,%-]/g, '')].some((sign) => !zero.includes(sign))
  // The unit may have digits too, as in "m2".
  const mayHold = /[1-9]/.test(zero) ? () => true : createDigitTest(wanted.replace(/\D/g, ''), zero)
  // "HK$12,000" stands there as "HK$ 12,000", and what a phone in Jakarta writes "1.250,5" as "1,250.5".
  const written = withoutBlanks(wanted)
  const plain = toPlainNumber(wanted, context.decimalSign) ?? written
  return (value) =>
    (typeof value !== 'number' || (!isForeign && mayHold(value))) &&
    (String(value).includes(plain) || withoutBlanks(foldText(model.formatString(value))).includes(written))
}

const withoutBlanks = (text: string) => text.replace(/\s/g, '')

/** Whether a number may have these digits in a row, where a field shows `zero` for nothing. */
function createDigitTest(digits: string, zero: string): (number: number) => boolean {
  const decimals = (/\.(0+)/.exec(zero)?.[1]?.length ?? 0) + (zero.includes('%') ? 2 : 0)
  const scale = 10 ** decimals
  const row = Number(digits)
  const size = 10 ** digits.length
  return (number) => {
    const scaled = Math.abs(number) * scale
    let rest = Math.round(scaled)
    const isRounded = Math.abs(scaled - rest) > 0.001
    if (!row || isRounded || rest > Number.MAX_SAFE_INTEGER) return true
    while (rest >= row && rest % size !== row) rest = Math.floor(rest / 10)
    return rest >= row
  }
}
