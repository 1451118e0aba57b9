import { sum } from 'es-toolkit'
import { hasValue } from './emptiness.ts'
import { generateKey } from './keys.ts'
import { settingsOf } from './isType.ts'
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
  const keys = new Set(typeof value === 'string' ? value.split(',') : Array.isArray(value) ? value : [value])
  return options.filter(({ key }) => keys.has(key))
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
export function readOtherText(entry: unknown): string | undefined {
  return typeof entry === 'string' && entry.startsWith(otherPrefix)
    ? entry.slice(otherPrefix.length)
    : undefined
}

export function writeOtherText(text: string): string {
  return otherPrefix + text
}

/** True when somebody has added an option since the field's definition was loaded. */
export function namesNewOption(field: Component, value: FieldValue): boolean {
  if (!isSelect(field) || !Array.isArray(value)) return false
  const known = new Set(optionsOf(field).map(({ key }) => key))
  return value.some((entry) => entry && !known.has(entry) && readOtherText(entry) === undefined)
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

  return value.map((entry) => {
    if (other?.otherValue && entry === other.key) return writeOtherText(other.otherValue)
    if (typeof entry !== 'string' || !entry || options.some(({ key }) => key === entry)) return entry
    if (!takesNewOptions || (other && readOtherText(entry) !== undefined)) return entry
    const option = createOption(entry, options)
    options.push(option)
    return option
  })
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
