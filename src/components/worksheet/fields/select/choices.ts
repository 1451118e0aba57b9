import { chosenOptions, settingsOf, type FieldValue } from '@/core/fields'
import { findOther, optionSource, readSelection, type SelectField } from './selection'

export interface Choice {
  key: string
  label: string
  color?: string
}

/** The chosen options in the order of the field's options. The "other" option is labelled with the user's own words. */
export function readChoices(field: SelectField, value: FieldValue): Choice[] {
  const source = optionSource(field)
  const other = findOther(field)
  const colorful = settingsOf(source, 'SINGLE_SELECT', 'MULTIPLE_SELECT')?.colorful
  const { keys, otherText } = readSelection(value, other)
  return chosenOptions(source, keys).map((option) => ({
    key: option.key,
    label: (option === other && otherText) || option.value,
    color: colorful ? option.color : undefined,
  }))
}
