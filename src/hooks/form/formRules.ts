import { computed, shallowRef } from 'vue'
import type { DefaultValueSource } from '@/core/defaults'
import type { ComponentModel, DepartmentNode, FieldValues } from '@/core/fields'
import { doBizRules, type BusinessRule } from '@/core/rules'
import { coreContext } from '@/locales'

/** What the worksheet's rules say about the values that a form holds right now. Reading them tells what isn't here. */
export function createFormRules(
  rules: readonly BusinessRule[],
  components: readonly ComponentModel[],
  values: Readonly<FieldValues>,
  source: DefaultValueSource,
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
    return doBizRules(rules, values, { ...context, departments: departments.value })
  })
}

function asksForBranches({ conditions }: BusinessRule) {
  return conditions?.some(({ filterType }) => /BELONG|CHILDREN/.test(filterType))
}
