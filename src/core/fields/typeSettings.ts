/*
 * Keeps the default settings of the field types and merges them with the settings in a field's
 * definition. There are two merges: completeSettings looks the defaults up by type and lets a null
 * in the definition win, while fillSettings takes its defaults from the caller and replaces null
 * by them. Both build new objects and leave the definition as it was.
 */
import { cloneDeep, isNil, omitBy } from 'es-toolkit'
import { countryDialCodeList } from './countryDialCodes.ts'
import type { SelectSettings, SettingsOf } from './settings.ts'
import type { Component, ComponentType } from './types.ts'

/**
 * Looking the mapped type up by ComponentType turns it into a union of pairs, so an entry of the
 * list is checked against the settings of its own type and not against those of another.
 */
type TypeSettings = { [Type in ComponentType]: { type: Type; extra: SettingsOf<Type> } }[ComponentType]

/**
 * Spread into both select types below, which copies only the top level: their entries hold the
 * very same options array.
 */
const selectSettings: SelectSettings = {
  options: [],
  colorful: false,
  optionSet: '',
  optionSetType: 'CUSTOMIZE',
  addOption: false,
}

/** The settings that a field has as long as its definition doesn't say otherwise. */
export const componentTypeList: readonly TypeSettings[] = [
  { type: 'TEXT', extra: { defaultValue: '', multiline: false } },
  { type: 'DIGIT', extra: { defaultValue: '', multiline: false, point: 0, options: [] } },
  { type: 'SINGLE_SELECT', extra: { ...selectSettings, present: 'DROPDOWN' } },
  { type: 'MULTIPLE_SELECT', extra: { ...selectSettings, present: 'LIST', defaultValue: [] } },
  { type: 'DATE', extra: { defaultValue: '', type: 'DATE', weekdayFlag: 0 } },
  { type: 'RATE', extra: { defaultValue: 0, star: 5, allowHalf: false } },
  { type: 'MEMBER', extra: { multiple: false } },
  { type: 'DEPARTMENT', extra: { multiple: false } },
  { type: 'IMAGE', extra: { multiple: true } },
  { type: 'FILE', extra: { multiple: true } },
  { type: 'SIGNATURE', extra: {} },
  {
    type: 'SERIAL_NUMBER',
    extra: {
      rules: [{ type: 'COUNTER', resetType: 'NONE', start: 1, digitLength: 2, fixedLengthFlag: false }],
    },
  },
  { type: 'SUBFORM', extra: { allowCreateRecord: true, allowEditRecord: true, allowDeleteRecord: true } },
  { type: 'REFERENCE_RECORD', extra: { present: 'CARD', searchSetting: null } },
  { type: 'REFERENCE_FIELD', extra: { type: 'SHOW' } },
  { type: 'DIVIDER', extra: {} },
  { type: 'AREA', extra: { multiple: false, type: 'PROVINCE_CITY_DISTRICT' } },
  { type: 'MAIL', extra: {} },
  {
    type: 'TELEPHONE',
    extra: {
      type: 'MOBILE',
      enableCountryFlag: false,
      allowCountries: countryDialCodeList.map((country) => country.country_code).sort(),
      defaultCountry: ['CN'],
      commonCountries: [],
    },
  },
  {
    type: 'LOCATION',
    extra: {
      defaultValue: false,
      type: 'MAP',
      distance: 100,
      showMap: false,
      showLongitudeLatitude: false,
      restricted: false,
    },
  },
  {
    type: 'FORMULA',
    extra: {
      dataType: 'DIGIT',
      computeType: 'SUM',
      digitValue: {},
      startValue: {},
      endValue: {},
      calculateValue: {},
      format: 'DATE',
      point: 2,
      prefix: '',
      suffix: '',
      unit: 'MINUTE',
      weekdays: [1],
      showMinus: true,
      computeSort: 'DATE_NOW_MINUS_TARGET',
      showCommas: true,
      showPercent: false,
      zeroFlag: true,
    },
  },
  {
    type: 'SUMMARY',
    extra: {
      type: 'COUNT_NON_NULL',
      selectRecordFilters: [],
      showCommas: true,
      showPercent: false,
      unit: '',
      point: 0,
    },
  },
  {
    type: 'DATETIME',
    extra: {
      minuteInterval: 0,
      type: 'MINUTES',
      startTime: {},
      endTime: {},
      enableIntervalFlag: false,
      enableStartTime: false,
      enableEndTime: false,
    },
  },
  { type: 'ROLE', extra: { multiple: true, type: 'MEMBER' } },
]

/**
 * A type without an entry in the list gives undefined here, which completeSettings spreads as
 * nothing, so such a field has just its own settings.
 */
const defaultsByType = new Map<ComponentType, object>(
  componentTypeList.map(({ type, extra }) => [type, extra]),
)

/** A field's own settings over those of its type. A setting that the definition names counts, even as null. */
export function completeSettings({ type, extra }: { type: ComponentType; extra?: object }): object {
  // The deep copy keeps nested defaults, such as options or rules, from being shared between
  // fields: a change to one result can't reach the defaults. The own settings are spread as they
  // are and still belong to the definition.
  return { ...cloneDeep(defaultsByType.get(type)), ...extra }
}

/** The definition with settings for which null means the same as leaving them out. */
export function fillSettings(definition: Component, defaults: SettingsOf): Component {
  // The defaults aren't copied deeply, so a nested object in them is shared with the result.
  return { ...definition, extra: fill(definition.extra, defaults) }
}

function fill<Settings extends object>(own: Settings | undefined, defaults: Settings): Settings {
  // The last spread puts the own settings that aren't null or undefined back over the defaults.
  // The first one keeps null settings that have no default: own { a: null, b: 1, c: null } with
  // defaults { a: 5, b: 2 } gives { a: 5, b: 1, c: null }.
  return { ...own, ...defaults, ...omitBy({ ...own }, isNil) }
}
