import type { AppLocale } from '../context.ts'
import { splitDateRange } from './dateLimits.ts'
import { validationMessages } from './validationMessages.ts'

/** Rules whose message has another name. */
const messageKeys: Record<string, string> = { minVal: 'less', maxVal: 'more', numeric: 'number' }

/** These rules have a message of their own; a failure of any other rule only says that the value is invalid. */
const rulesWithMessage = new Set([
  ...['required', 'min', 'max', 'less', 'more', 'string', 'integer', 'date', 'ip'],
  ...['email', 'phone', 'landline', 'beforeDate', 'afterDate', 'rangeDate'],
  ...['creditCard', 'hkCreditCard', 'passport', 'hkPassport', 'hkMacaoPass', 'taiwanPass'],
])

/** What a user reads under a field that breaks a rule. */
export function makeMessage(field: string, rule: string, args: readonly string[], locale: AppLocale) {
  const key = messageKeys[rule] ?? (rulesWithMessage.has(rule) ? rule : 'invalid')
  const values = [field, ...(rule === 'rangeDate' ? splitDateRange(args[0]) : args)]
  return fillPlaceholders(validationMessages[locale][key] ?? '', values)
}

/** A placeholder without a value stays as it is. */
function fillPlaceholders(template: string, values: readonly string[]) {
  return template.replace(/\{(\d+)\}/g, (placeholder, index) => values[Number(index)] ?? placeholder)
}
