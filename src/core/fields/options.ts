import { sum } from 'es-toolkit'
import { hasValue } from './emptiness.ts'
import { generateKey } from './keys.ts'
import { settingsOf } from './isType.ts'
import { readValue } from './records.ts'
import type { SelectSettings } from './settings.ts'
import type { Component, FieldValue, SelectOption } from './types.ts'

export const optionColorList = [
  '#FA6F32',
  '#FAB302',
  '#6FD102',
  '#00D99A',
  '#00C5FB',
  '#656565',
  '#268BFB',
  '#6468FB',
  '#8464FB',
  '#D164FB',
  '#FB4B51',
  '#B3B3B3',
]

/** The user's own words for the "other" option stand in the value behind this prefix. */
const otherPrefix = 'other:'

/** Words that are to become an option stand behind this one until they are saved. No option's key begins like this. */
const newPrefix = 'new:'

export const isSelect = ({ type }: Component) => type === 'SINGLE_SELECT' || type === 'MULTIPLE_SELECT'

/** The settings of a select; undefined for other fields. */
const selectSettingsOf = (field: Component) => settingsOf(field, 'SINGLE_SELECT', 'MULTIPLE_SELECT')

export function optionsOf(select: Component): SelectOption[] {
  return selectSettingsOf(select)?.options ?? []
}

/** The options that a select's value names, in the order of the options. */
export function chosenOptions(select: Component, value: FieldValue): SelectOption[] {
  return pickOptions(optionsOf(select), value)
}

function pickOptions(options: SelectOption[], value: FieldValue) {
  const entries: unknown[] = typeof value === 'string' ? value.split(',') : [value].flat()
  const keys = new Set(entries)
  return [...options.filter(({ key }) => keys.has(key)), ...newOptions(entries)]
}

/** The options that newly typed words will become. */
export function newOptions(entries: readonly unknown[]): SelectOption[] {
  return entries.flatMap((entry) => {
    const value = readNewWords(entry)
    return value === undefined ? [] : { key: String(entry), value, color: optionColorList[0] }
  })
}

export function optionValuesText(keys: FieldValue, { options = [] }: SelectSettings): string {
  return pickOptions(options, keys)
    .map((option) => option.value)
    .join(',')
}

/** The scores of the chosen options; options without a score are left out. */
export function chosenScores(select: Component, value: FieldValue): number[] {
  return chosenOptions(select, value).flatMap(({ score }) => (hasValue(score) ? [Number(score)] : []))
}

export function sumOptionScores(select: Component, value: FieldValue): number {
  return sum(chosenScores(select, value))
}

/** What the user wrote for the "other" option; undefined when the entry names another option. */
export const readOtherText = (entry: unknown) => readBehind(otherPrefix, entry)

export const writeOtherText = (text: string) => otherPrefix + text

/** The chosen options in words, with what the user wrote in place of the "other" option. */
export function chosenWords(select: Component, value: FieldValue): string[] {
  const own = [value].flat().flatMap((entry) => readOtherText(entry) ?? [])
  return [...chosenOptions(select, value).map((option) => option.value), ...own]
}

/** What the user typed to make an option of it; undefined when the entry names an option. */
const readNewWords = (entry: unknown) => readBehind(newPrefix, entry)

export const writeNewWords = (words: string) => newPrefix + words

function readBehind(prefix: string, entry: unknown): string | undefined {
  return typeof entry === 'string' && entry.startsWith(prefix) ? entry.slice(prefix.length) : undefined
}

/** Whether a value, or a row or record in it, names an option that was added after the field's definition was loaded. */
export function namesNewOption(field: Component, value: FieldValue): boolean {
  if (!Array.isArray(value)) return false
  if (!isSelect(field)) {
    const columns = field.referenceWorksheetComponents ?? []
    return value.some((row) => columns.some((column) => namesNewOption(column, readValue(row, column.id!))))
  }
  const known = new Set(optionsOf(field).map(({ key }) => key))
  const isNamed = (entry: unknown) => readOtherText(entry) ?? readNewWords(entry)
  return value.some((entry) => entry && !known.has(entry) && isNamed(entry) === undefined)
}

/** The first colour that no option has yet. */
export function pickOptionColor(options: readonly SelectOption[]): string {
  const free = optionColorList.find((color) => options.every((option) => option.color !== color))
  return free ?? optionColorList[Math.floor(Math.random() * optionColorList.length)]!
}

/**
 * A select's value as the server takes it. Words typed into a dropdown that accepts new options become options there,
 * and the "other" option carries its text.
 */
export function submitChoice(value: FieldValue, select: Component): FieldValue {
  if (!Array.isArray(value)) return value
  const options = [...optionsOf(select)]
  const other = options.find((option) => option.customOtherFlag)
  const settings = selectSettingsOf(select)
  const takesNewOptions = settings?.present === 'DROPDOWN' && settings.addOption

  return value.flatMap((entry) => {
    if (other?.otherValue && entry === other.key) return writeOtherText(other.otherValue)
    const words = readNewWords(entry)
    if (words === undefined) return entry
    if (!takesNewOptions) return []
    const option = findOption(options, words) ?? createOption(words, options)
    if (options.includes(option)) return option.key
    options.push(option)
    return option
  })
}

/** The option that has these words already. */
export function findOption(options: readonly SelectOption[], words: string): SelectOption | undefined {
  return options.find(({ value, deletedFlag }) => value === words && !deletedFlag)
}

function createOption(value: string, options: readonly SelectOption[]): SelectOption {
  return {
    key: generateKey(),
    value,
    position: Math.max(0, ...options.map(({ position }) => position ?? 0)) + 1,
    color: pickOptionColor(options),
    defaultFlag: false,
    deletedFlag: false,
  }
}
