import { camelCase } from 'es-toolkit'
import { get } from 'es-toolkit/compat'
import type { AppLocale } from '../context.ts'
import { makeMessage } from './messages.ts'
import { expandFieldExpression, parseRules, type ParsedRule, type RuleString } from './ruleParser.ts'
import { validationRules } from './rules.ts'

type Data = Record<string, unknown>

/** A broken rule. A rule that doesn't exist is reported by its message alone. */
export interface ValidationFailure {
  message: string
  field?: string
  /** The rule's name, as written. */
  validation?: string
  args?: readonly string[]
}

/**
 * The text to show under a field whose value breaks a rule, or "" for a valid one.
 * A field that isn't required may be empty, and null is how a form writes that.
 */
export function validateValue(
  value: unknown,
  rules: RuleString,
  { field, locale }: { field: string; locale: AppLocale },
): string {
  const failure = findFailures({ value: value ?? undefined }, 'value', parseRules(rules)).find(isBrokenRule)
  return failure ? makeMessage(field, failure.validation, failure.args, locale) : ''
}

/** The first failure of a record, or null. `rules` go by field; "contacts.*.phone" is the phone of every contact. */
export function validate(data: Data, rules: Record<string, RuleString>, locale: AppLocale) {
  const failures = validateAll(data, rules, locale)
  return failures.find(isBrokenRule) ?? failures[0] ?? null
}

/** Every failure of a record, in the order of its fields and of their rules. */
export function validateAll(data: Data, rules: Record<string, RuleString>, locale: AppLocale) {
  const rulesByField = new Map<string, ParsedRule[]>()
  for (const [expression, ruleString] of Object.entries(rules)) {
    for (const field of expandFieldExpression(data, expression)) {
      rulesByField.set(field, [...(rulesByField.get(field) ?? []), ...parseRules(ruleString)])
    }
  }
  return [...rulesByField]
    .flatMap(([field, fieldRules]) => findFailures(data, field, fieldRules))
    .map((failure) =>
      isBrokenRule(failure)
        ? {
            ...failure,
            message: failure.message || makeMessage(failure.field, failure.validation, failure.args, locale),
          }
        : failure,
    )
}

function isBrokenRule(failure: ValidationFailure): failure is Required<ValidationFailure> {
  return failure.validation !== undefined
}

function findFailures(data: Data, field: string, fieldRules: ParsedRule[]) {
  const read = (path: string): unknown => get(data, path)
  const input = { value: read(field), path: field, read, fieldRules }
  const failures: ValidationFailure[] = []
  for (const { name, args } of fieldRules) {
    const rule = validationRules[camelCase(name)]
    if (!rule) {
      failures.push({ message: `${name} is not defined as a validation` })
      continue
    }
    try {
      if (!rule({ ...input, args })) failures.push({ field, validation: name, args, message: '' })
    } catch (error) {
      failures.push({ field, validation: name, args, message: String((error as Error).message) })
    }
  }
  return failures
}
