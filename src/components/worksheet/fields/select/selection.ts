import {
  optionColorList,
  readOtherText,
  writeOtherText,
  type ComponentModel,
  type FieldValue,
  type SelectOption,
} from '@/core/fields'
import { optionSource } from './choices'

/** What a select's value says. Words that the user added stand among the keys until the record is saved. */
export interface Selection {
  keys: string[]
  /** The user's own words for the "other" option. */
  otherText: string
}

/** The options to choose from, with those that only the value knows. */
export function listOptions(field: ComponentModel, { keys }: Selection): SelectOption[] {
  const options: SelectOption[] = optionSource(field).extra?.options ?? []
  const added = field.extra.addOption
    ? keys.filter((key) => options.every((option) => option.key !== key))
    : []
  return [
    ...options.filter(({ key, deletedFlag }) => !deletedFlag || keys.includes(key)),
    ...added.map((word) => ({ key: word, value: word, color: optionColorList[0] })),
  ]
}

export function findOther(field: ComponentModel): SelectOption | undefined {
  const options: SelectOption[] = optionSource(field).extra?.options ?? []
  return options.find((option) => option.customOtherFlag)
}

export function readSelection(value: FieldValue, other?: SelectOption): Selection {
  const entries = [value].flat().filter((entry) => entry !== null && entry !== undefined && entry !== '')
  const words = other && entries.map(readOtherText).find((text) => text !== undefined)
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
  return options.flatMap((option) => (wanted.has(option.key) ? option.key : []))
}
