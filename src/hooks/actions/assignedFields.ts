import type { Worksheet } from '@/api/types/worksheets'
import type { ActionWriteRule } from '@/core/actions'
import type { FilterEntry, FilterValue } from '@/core/conditions/types'
import { isType, type Component, type DefaultValueSetting } from '@/core/fields'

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
  const defaultValue = value ? toDefaultValue(field, value) : field.defaultValue
  if (!isType(field, 'SINGLE_SELECT', 'MULTIPLE_SELECT')) return { ...field, ...flags, defaultValue }
  // Nothing is chosen to begin with but what the action says.
  const options = field.extra?.options?.map((option) => ({ ...option, defaultFlag: false }))
  return { ...field, ...flags, defaultValue, extra: { ...field.extra, options } }
}

function toDefaultValue(field: Component, value: FilterValue): DefaultValueSetting {
  const text = (value.value?.[0] as FilterEntry | undefined)?.text
  if (field.type === 'TEXT' && text) return { type: 'CUSTOM', custom: String(text) }
  // A template, whether or not it lists the fields that it names.
  const kind = value.custom ? { type: 'CUSTOM', extra: [] } : { type: 'STATIC' }
  return { ...kind, ...value } as DefaultValueSetting
}
