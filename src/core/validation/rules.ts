/*
 * Builds the table that turns a rule's name into a check of one field. Most entries wrap a
 * predicate so that empty values pass, which leaves the question of whether a field must be filled
 * to the `required` family. A rule gets what it needs through its input: the value, the arguments
 * as text, a reader for other fields and the field's complete rule list. That list matters because
 * `nullable`, `numeric`, `integer`, `file` and `image` change how other rules treat the value.
 * Nothing is kept between calls.
 */
import { dateLimitRules } from './dateLimits.ts'
import { validationPredicates as is } from './predicates.ts'
import type { ParsedRule } from './ruleParser.ts'

/**
 * Arguments arrive as the texts between the commas of the rule string, so rules that compare
 * numbers have to convert them first.
 */
interface RuleInput {
  value: unknown
  args: readonly string[]
  /** Where the value stands in the data. */
  path: string
  /** Reads another value of the data. */
  read(path: string): unknown
  /** All rules of the field: some change what the others mean. */
  fieldRules: readonly ParsedRule[]
}

/** True when the value passes, or when the rule doesn't apply to it. An error fails the rule. */
export type ValidationRule = (input: RuleInput) => boolean

function hasFieldRule(fieldRules: readonly ParsedRule[], ...names: string[]) {
  return fieldRules.some((rule) => names.includes(rule.name))
}

/** Only `required` and its kin judge an empty value. Null counts as one when the field is `nullable`. */
function isSkippable(value: unknown, nullable: boolean) {
  // Narrower than `is.empty`: blanks, an empty list and an empty object are still checked. An
  // empty list therefore fails `min:1` even without `required`.
  return value === '' || value === undefined || (value === null && nullable)
}

/**
 * The value is looked at before the check runs, so a rule with missing or odd arguments still
 * passes an empty field: "min:" accepts "" but refuses "abc".
 */
function unlessEmpty(check: ValidationRule): ValidationRule {
  return (input) => isSkippable(input.value, hasFieldRule(input.fieldRules, 'nullable')) || check(input)
}

const test = (predicate: (value: unknown) => boolean) => unlessEmpty(({ value }) => predicate(value))

/**
 * A rule written without its argument fails for a filled field instead of comparing with
 * undefined. Only the first argument is used.
 */
const testWith = (predicate: (value: unknown, operand: string) => boolean) =>
  unlessEmpty(({ value, args }) => args[0] !== undefined && predicate(value, args[0]))

/** What the bounds of a field are about: its number, its count of elements, its file's kilobytes or its count of characters. */
function valueSize({ value, fieldRules }: RuleInput) {
  // With `numeric` beside it, "10" has the size 10; alone it has the size 2, its count of
  // characters. A text that is no number falls through to the cases below, even in a numeric
  // field.
  if (hasFieldRule(fieldRules, 'numeric', 'integer') && is.numeric(value)) return Number(value)
  if (Array.isArray(value)) return value.length
  // A size of 1536 bytes becomes 1.5. Rounding to two decimals happens before the bounds are
  // compared.
  if (hasFieldRule(fieldRules, 'file', 'image') && isStoredFile(value))
    return Math.round((value.size / 1024) * 100) / 100
  return String(value).length
}

const isStoredFile = (value: unknown): value is { size: number } =>
  is.object(value) && typeof (value as { size?: unknown }).size === 'number'

/**
 * Not wrapped in `unlessEmpty`, since the empty value is just what it has to catch. Zero and false
 * count as filled.
 */
const required: ValidationRule = ({ value }) => !is.empty(value)

/**
 * While the condition doesn't hold, the field passes whatever it contains. "requiredIf:kind,A"
 * demands a value only if `kind` is exactly the text "A"; a number never equals an argument.
 */
const requiredWhen = (condition: (input: RuleInput) => boolean): ValidationRule => {
  return (input) => !condition(input) || required(input)
}

/** Null is present: somebody emptied the field. */
const isPresent = (value: unknown) => value !== undefined && value !== ''

/**
 * A missing bound becomes NaN, and no size is at least NaN, so filled values fail.
 */
const min = unlessEmpty((input) => valueSize(input) >= Number(input.args[0]))
const max = unlessEmpty((input) => valueSize(input) <= Number(input.args[0]))

const range: ValidationRule = (input) => {
  const [low, high] = input.args
  // Stands outside `unlessEmpty`, so a range without both bounds throws for an empty field too.
  // The bounds are still texts here, which is why "0" isn't taken for a missing one.
  if (!low || !high) throw new Error('min and max values are required for range validation')
  return unlessEmpty(() => is.between(valueSize(input), Number(low), Number(high)))(input)
}

/**
 * The first argument is the path of the other field. While that field is empty, zero or false
 * there is nothing to compare with, and the rule passes: "same:second" accepts "a2" when `second`
 * is "".
 */
const comparedWithField = (check: (value: unknown, other: unknown) => boolean): ValidationRule => {
  return (input) => {
    const other = input.read(input.args[0] ?? '')
    return !other || unlessEmpty(({ value }) => check(value, other))(input)
  }
}

/**
 * For names that check nothing themselves. `nullable` and `image` still have an effect, because
 * other rules look for them in `fieldRules`.
 */
const always: ValidationRule = () => true

/** The rules that a rule string can name. */
export const validationRules: Record<string, ValidationRule> = {
  required,
  requiredIf: requiredWhen(({ read, args: [field = '', value] }) => read(field) === value),
  requiredUnless: requiredWhen(({ read, args: [field = '', value] }) => read(field) !== value),
  requiredWith: requiredWhen(({ read, args }) => args.some((field) => isPresent(read(field)))),
  requiredWithAll: requiredWhen(({ read, args }) => args.every((field) => isPresent(read(field)))),
  requiredWithout: requiredWhen(({ read, args }) => args.some((field) => !isPresent(read(field)))),
  requiredWithoutAll: requiredWhen(({ read, args }) => args.every((field) => !isPresent(read(field)))),
  // Looser than `isPresent`: an empty text counts as present here, and only undefined fails.
  present: ({ value }) => value !== undefined,
  accepted: test(is.truthy),
  nullable: always,

  min,
  less: min,
  max,
  more: max,
  minVal: unlessEmpty(({ value, args }) => Number(value) >= Number(args[0])),
  maxVal: unlessEmpty(({ value, args }) => Number(value) <= Number(args[0])),
  range,
  between: range,
  size: unlessEmpty((input) => valueSize(input) === Number(input.args[0])),

  string: test(is.string),
  numeric: test(is.numeric),
  integer: test(Number.isInteger),
  boolean: test(is.boolean),
  array: test(is.array),
  object: test(is.object),
  json: test(is.json),

  alpha: test(is.alpha),
  alphaNumeric: test(is.alphaNumeric),
  lowercase: test((value) => String(value) === String(value).toLowerCase()),
  uppercase: test((value) => String(value) === String(value).toUpperCase()),
  includes: testWith((value, part) => String(value).includes(part)),
  startsWith: testWith((value, start) => String(value).startsWith(start)),
  endsWith: testWith((value, end) => String(value).endsWith(end)),
  regex: unlessEmpty(({ value, args: [pattern = '', flags] }) => is.regex(value, pattern, flags)),
  in: unlessEmpty(({ value, args }) => is.inArray(value, args)),
  notIn: unlessEmpty(({ value, args }) => !is.inArray(value, args)),

  email: test(is.email),
  url: test(is.url),
  uuid: test(is.uuid),
  ip: test(is.ip),
  ipv4: test(is.ipv4),
  ipv6: test(is.ipv6),
  /** Its argument is the country of numbers that are written without "+". */
  phone: unlessEmpty(({ value, args }) => is.phone(value, args[0])),
  landline: test(is.landline),
  creditCard: test(is.creditCard),
  hkCreditCard: test(is.hkCreditCard),
  passport: test(is.passport),
  hkPassport: test(is.hkPassport),
  hkMacaoPass: test(is.hkMacaoPass),
  taiwanPass: test(is.taiwanPass),

  confirmed: unlessEmpty(({ value, path, read }) => is.same(value, read(`${path}_confirmation`))),
  same: comparedWithField(is.same),
  different: comparedWithField((value, other) => !is.same(value, other)),

  date: test(is.date),
  dateFormat: testWith(is.dateFormat),
  time: test((value) => ['HH:mm:ss', 'HH:mm', 'HH:mm a'].some((format) => is.dateFormat(value, format))),
  after: testWith(is.after),
  afterOrEqual: testWith((value, date) => is.after(value, date) || is.sameDate(value, date)),
  before: testWith(is.before),
  beforeOrEqual: testWith((value, date) => is.before(value, date) || is.sameDate(value, date)),
  beforeDate: unlessEmpty(dateLimitRules.beforeDate),
  afterDate: unlessEmpty(dateLimitRules.afterDate),
  rangeDate: unlessEmpty(dateLimitRules.rangeDate),

  file: test(isStoredFile),
  mimetypes: testWith((value, type) => (value as { mimetype?: unknown } | null)?.mimetype === type),
  image: always,
  dimensions: always,
}
