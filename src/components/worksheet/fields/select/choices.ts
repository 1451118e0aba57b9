import { chosenOptions, type Component, type FieldValue } from '@/core/fields'
import { findOther, optionSource, readSelection } from './selection'

export interface Choice {
  key: string
  label: string
  color?: string
}

/** The chosen options in the order of the field's options. The "other" option is labelled with the user's own words. */
export function readChoices(field: Component, value: FieldValue): Choice[] {
  const source = optionSource(field)
  const other = findOther(field)
  const { keys, otherText } = readSelection(value, other)
  return chosenOptions(source, keys).map((option) => ({
    key: option.key,
    label: (option === other && otherText) || option.value,
    color: source.extra?.colorful ? option.color : undefined,
  }))
}
