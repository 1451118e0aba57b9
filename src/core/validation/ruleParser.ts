export interface ParsedRule {
  /** As written in the rule string. */
  name: string
  args: string[]
}

/** Rules joined by "|", or a list of them, which alone can carry an argument that contains "|". */
export type RuleString = string | readonly string[]

/** Reads "required|min:2|range:1,10". */
export function parseRules(rules: RuleString): ParsedRule[] {
  return (typeof rules === 'string' ? rules.split('|') : rules).map(parseRule)
}

function parseRule(text: string): ParsedRule {
  const colon = text.indexOf(':')
  if (colon < 0 || colon === text.length - 1) return { name: text, args: [] }
  return { name: text.slice(0, colon), args: text.slice(colon + 1).split(',') }
}

const wildcard = /(\w[^.*]+)\.\*\.?/

/** The fields that an expression names: "contacts.*.phone" is the phone of every contact. */
export function expandFieldExpression(data: Record<string, unknown>, expression: string) {
  const match = wildcard.exec(expression)
  if (!match) return [expression]
  const [found, list = ''] = match
  const rest = expression.slice(match.index + found.length)
  const elements = data[list]
  const keys =
    typeof elements === 'string' || (typeof elements === 'object' && elements) ? Object.keys(elements) : []
  return keys.map((key) => [list, key, rest].filter(Boolean).join('.'))
}
