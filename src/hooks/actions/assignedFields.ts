import type { Worksheet } from '@/api/types/worksheets'
import type { ActionWriteRule } from '@/core/actions'
import { isType, type Component } from '@/core/fields'

/** A worksheet as an action shows it: each field that it names as the action says, whatever the view hides. */
export function withRules(worksheet: Worksheet, rules: readonly ActionWriteRule[]): Worksheet {
  const ruleOf = new Map(rules.map((rule) => [rule.componentId, rule]))
  return {
    ...worksheet,
    views: [],
    components: worksheet.components.map((field) => {
      const rule = ruleOf.get(field.id ?? '')
      return rule ? applyRule(field, rule) : field
    }),
  }
}

function applyRule(field: Component, { type, value }: ActionWriteRule): Component {
  const flags = {
    readable: true,
    createReadable: false,
    editable: type !== 'READABLE',
    required: type === 'REQUIRED',
  }
  const texts = (value?.value ?? []).map((entry) => ('text' in entry ? entry.text : undefined))
  if (isType(field, 'SINGLE_SELECT', 'MULTIPLE_SELECT')) {
    const options = field.extra?.options?.map((option) => ({
      ...option,
      defaultFlag: texts.includes(option.key),
    }))
    return { ...field, ...flags, extra: { ...field.extra, options } }
  }
  if (!value) return { ...field, ...flags }
  const isText = field.type === 'TEXT' && texts.length > 0
  const defaultValue = isText ? { type: 'CUSTOM', custom: String(texts[0]) } : value
  return { ...field, ...flags, defaultValue: defaultValue as Component['defaultValue'] }
}
