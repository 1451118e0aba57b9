/*
 * Holds the tests that judge one value, some against an operand, without knowing about fields,
 * empty values or messages. Most format tests share a few regular expressions through small
 * factories, and date tests go through the same parser as the rest of the system. The rule table
 * wraps these functions and decides when they apply. An answer is a boolean, but `regex` throws on
 * a pattern that can't be compiled.
 */
import { isPlainObject } from 'es-toolkit'
import dayjs from 'dayjs'
import { parseDate } from '../time/index.ts'
import { anyClock } from './dateLimits.ts'
import { documentFormats, formats } from './formats.ts'
import { isPhoneNumber } from './phone.ts'

/** Texts stand for themselves; the formats test the text form of every other value. */
const matches = (format: RegExp) => (value: unknown) => format.test(String(value))

/**
 * Hyphens are dropped before the test, so "110105-19491231002X" counts as its 18 characters. A
 * number is refused even when its digits would fit.
 */
const isDocument = (format: RegExp) => (value: unknown) =>
  typeof value === 'string' && format.test(value.replaceAll('-', ''))

const existy = (value: unknown) => value !== undefined && value !== null

/**
 * A value that can't be read becomes NaN, and with NaN all three comparisons are false. A shorter
 * text counts from its start: "2024-05" is the first moment of May.
 */
const compareInstants =
  (compare: (left: number, right: number) => boolean) => (value: unknown, other: unknown) =>
    compare(parseDate(value, anyClock)?.valueOf() ?? NaN, parseDate(other, anyClock)?.valueOf() ?? NaN)

const ipv4 = matches(formats.ipv4)

/** Up to eight groups, of which one run of zeros may be left out, though not at the start. */
function ipv6(value: unknown) {
  // "fe80::" gives one group and an empty tail, which passes. "::1" leaves an empty first group,
  // which fails, and "1::2::3" puts a third part into `more`.
  const [head = '', tail, ...more] = String(value).split('::')
  const groups = [...head.split(':'), ...(tail ? tail.split(':') : [])]
  return (
    more.length === 0 &&
    groups.every((group) => /^[\da-f]{1,4}$/i.test(group)) &&
    (tail === undefined ? groups.length === 8 : groups.length < 8)
  )
}

function json(value: unknown) {
  try {
    JSON.parse(String(value))
    return true
  } catch {
    return false
  }
}

/** Plain tests of a value. */
export const validationPredicates = {
  existy,
  truthy: (value: unknown) => existy(value) && value !== '' && value !== false && value !== 0,
  /** Numbers, booleans and dates are never empty. */
  empty(value: unknown) {
    if (!existy(value)) return true
    if (typeof value === 'string') return value.trim() === ''
    if (Array.isArray(value)) return value.length === 0
    // Only plain objects can be empty here; a Date has no keys of its own either, but isn't plain.
    return isPlainObject(value) && Object.keys(value).length === 0
  },
  string: (value: unknown) => typeof value === 'string',
  boolean: (value: unknown) => [true, false, 0, 1, '0', '1'].includes(value as string),
  array: (value: unknown) => Array.isArray(value),
  object: (value: unknown) => typeof value === 'object' && value !== null && !Array.isArray(value),
  /** A text must be a number as a whole: "12abc" is none. */
  numeric: (value: unknown) => !Number.isNaN(parseFloat(String(value))) && Number.isFinite(Number(value)),
  json,

  regex: (value: unknown, pattern: string, flags?: string) => new RegExp(pattern, flags).test(String(value)),
  // The text form of null is "null", which consists of letters and would pass without this check.
  alpha: (value: unknown) => value !== null && matches(formats.alpha)(value),
  alphaNumeric: (value: unknown) => value !== null && matches(formats.alphaNumeric)(value),
  uuid: matches(formats.uuid),
  url: matches(formats.url),
  email: matches(formats.email),
  ipv4,
  ipv6,
  ip: (value: unknown) => ipv4(value) || ipv6(value),

  phone: isPhoneNumber,
  landline: matches(formats.landline),
  creditCard: isDocument(documentFormats.creditCard),
  hkCreditCard: isDocument(documentFormats.hkCreditCard),
  passport: isDocument(documentFormats.passport),
  hkPassport: isDocument(documentFormats.hkPassport),
  hkMacaoPass: isDocument(documentFormats.hkMacaoPass),
  taiwanPass: isDocument(documentFormats.taiwanPass),

  same: (value: unknown, other: unknown) => value === other,
  // Both ends are excluded: between 1 and 10, neither 1 nor 10 passes.
  between: (value: number, low: number, high: number) => value > low && value < high,
  inArray: (value: unknown, list: readonly string[]) => list.includes(String(value)),

  date: (value: unknown) => parseDate(value, anyClock) !== null,
  // The last argument makes dayjs strict, so "9:05" isn't "HH:mm". Formats need the
  // customParseFormat plugin, which the time module registers when it is imported.
  dateFormat: (value: unknown, format: string) => dayjs(String(value), format, 'en', true).isValid(),
  after: compareInstants((left, right) => left > right),
  before: compareInstants((left, right) => left < right),
  sameDate: compareInstants((left, right) => left === right),
}
