import {
  newOptions,
  optionsOf,
  readOtherText,
  writeOtherText,
  type Component,
  type FieldValue,
  type SelectOption,
} from '@/core/fields'

/** What a select's value says. Words that the user added stand among the keys until the record is saved. */
export interface Selection {
  keys: string[]
  /** The user's own words for the "other" option. */
  otherText: string
}

export type SelectField = Component<'SINGLE_SELECT' | 'MULTIPLE_SELECT'>

/** Some fields offer the options of another one. */
export function optionSource(field: SelectField): Component {
  return (field.extra?.type === 'STORAGE' && field.referenceComponent) || field
}

/** The options to choose from, with those that only the value knows. */
export function listOptions(field: SelectField, { keys }: Selection): SelectOption[] {
  const options = optionsOf(optionSource(field))
  return [
    ...options.filter(({ key, deletedFlag }) => !deletedFlag || keys.includes(key)),
    ...newOptions(keys),
  ]
}

/** The option that the user explains in their own words. */
export function findOther(field: SelectField): SelectOption | undefined {
  return optionsOf(optionSource(field)).find((option) => option.customOtherFlag)
}

export function readSelection(value: FieldValue, other?: SelectOption): Selection {
  const entries = [value].flat().filter((entry) => entry !== null && entry !== undefined && entry !== '')
  const words = other && entries.map(readOtherText).findLast((text) => text !== undefined)
  return {
    keys: entries.map((entry) => (other && readOtherText(entry) !== undefined ? other.key : String(entry))),
    otherText: words ?? '',
  }
}

export function writeSelection({ keys, otherText }: Selection, other?: SelectOption): string[] {
  return keys.map((key) => (key === other?.key && otherText ? writeOtherText(otherText) : key))
}

/** In the order of the options, whatever the order of the taps: the same choice is the same value. */
export function toggleKey(keys: readonly string[], key: string, options: readonly SelectOption[]): string[] {
  const wanted = new Set(keys)
  if (!wanted.delete(key)) wanted.add(key)
  const ordered = options.flatMap((option) => (wanted.delete(option.key) ? option.key : []))
  // Somebody else may have added an option that isn't known here yet.
  return [...ordered, ...wanted]
}
