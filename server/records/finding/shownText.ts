import { createComponentModel, hasValue } from '../../../src/core/fields/index.ts'
import type {
  Component,
  ComponentType,
  FieldValue,
  FieldValues,
  LocationValue,
} from '../../../src/core/fields/types.ts'
import { shownComponent } from '../../../src/core/formulas/fields.ts'
import type { RecordDesk } from '../desk.ts'
import { createReader } from './currentValue.ts'
import { createWording } from './words.ts'

type ToText = (value: FieldValue) => string

/** Numbers are shown with their separators and units. Whoever types them plainly means the same. */
const numbers: ComponentType[] = ['DIGIT', 'FORMULA', 'SUMMARY']

const withoutLetters: ComponentType[] = [...numbers, 'DATE', 'DATETIME']

/** What somebody who looks for `wanted` reads in a field of a record. Undefined for a field that can't show it. */
export function createShownText(desk: RecordDesk, component: Component, wanted: string) {
  const field = shownComponent(component)
  if (withoutLetters.includes(field.type) && !/\d/.test(wanted)) return undefined
  const toText = createText(desk, field)
  const read = createReader(desk.db, desk.worksheet, component)
  return toText && ((fields: FieldValues) => toText(read(fields)))
}

function createText(desk: RecordDesk, field: Component): ToText | undefined {
  if (numbers.includes(field.type)) {
    const model = createComponentModel(field, desk.context)
    return (value) => (hasValue(value) ? `${value} ${model.formatString(value)}` : '')
  }
  const words = textByType[field.type] ?? createWording(desk)(field.type)
  return words && ((value) => (hasValue(value) ? words(value, field) : ''))
}

const textByType: Partial<Record<ComponentType, ToText>> = {
  DATE: (date) => `${String(date)} ${String(date).replaceAll('-', '/')}`,
  DATETIME: String,
  LOCATION: (place) => {
    const { title, address } = place as LocationValue
    return [title, address].filter(Boolean).join(' ')
  },
}
