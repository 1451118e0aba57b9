import { computed, shallowRef } from 'vue'
import { findAskedFields, type FilterCondition } from '@/core/conditions'
import type { DefaultValueSource } from '@/core/defaults'
import type { ComponentModel, DepartmentNode, FieldValues } from '@/core/fields'
import { doBizRules, type BusinessRule } from '@/core/rules'
import { coreContext } from '@/locales'

/** What the worksheet's rules say about the values that a form holds right now. */
export function createFormRules(
  rules: readonly BusinessRule[],
  components: readonly ComponentModel[],
  values: Readonly<FieldValues>,
  source: DefaultValueSource,
  /** Whether a field is kept back from the user, and may hold anything. */
  isUnseen: (id: string) => boolean,
) {
  /** Only rules about branches of the organization need them. */
  const departments = shallowRef<DepartmentNode | null>(null)
  if (rules.some(asksForBranches)) {
    source.getDepartmentTree().then(
      (tree) => (departments.value = tree),
      () => {},
    )
  }

  return computed(() => {
    const context = { ...coreContext, components, currentUser: source.currentUser }
    const known = rules.map((rule) => ({ ...rule, conditions: withoutUnseen(rule.conditions ?? []) }))
    return doBizRules(known, values, { ...context, departments: departments.value })
  })

  /** What nobody here can tell doesn't hold: a rule must not refuse a record for being empty where it isn't. */
  function withoutUnseen(conditions: FilterCondition[]): FilterCondition[] {
    const seen = conditions.filter((condition) => !findAskedFields(condition).some(isUnseen))
    const [first] = conditions
    if (first?.spliceType !== 'OR') return seen.length < conditions.length ? [] : conditions
    return seen.map((condition) => ({ ...condition, spliceType: 'OR' }))
  }
}

function asksForBranches({ conditions }: BusinessRule) {
  return conditions?.some(({ filterType }) => /BELONG|CHILDREN/.test(filterType))
}
